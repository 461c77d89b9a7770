// The keys that take numbers, and what may be typed for each. Val reads "1O13" as 1 and letters as 0, so a slip must
// never reach a page's handler: bl_Click refuses it first, and the handlers read what is left with Val.
#pragma once

#include <string_view>

// The key of that page takes numbers, and the entry has more "/" fields than its line, or a field that is not a number
// as a whole, with the letters that belong there. Empty fields and ranges are the handler's business.
bool IsSlip(std::string_view page, int key, std::string_view entry);
