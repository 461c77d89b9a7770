// Pages that the user describes in a text file.
#pragma once

#include <string>

// Builds the page of this name, without regard to case, and binds its line-select keys. No such page: the content stays
// as it is and no key is bound.
void BuildUserPage(const std::string& name);
