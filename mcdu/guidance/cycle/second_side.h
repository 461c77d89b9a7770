// The unit can serve a second one, which has a page, a scratchpad and a place in every list of its own.
#pragma once

#include <functional>

// Puts the second side into the page variables, and the first one back. Keys, pages and builders work for the side that
// is in. Calls come in pairs.
void SwapInSecondSide();
void SwapBack();

// Does the work for the second side. The first one comes back even when it fails. No event and no timer runs meanwhile,
// so that the keys of the first side wait for it.
void ForSecondSide(const std::function<void()>& work);
