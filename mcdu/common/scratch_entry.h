// What a line-select key does with the scratchpad: it takes the entry, or answers it.
#pragma once

#include <string>
#include <string_view>

#include "mcdu/common/messages.h"

std::string TakeEntry();  // and empties the scratchpad
std::string TakeValue();  // the same; the CLR key gives an empty text
bool ClrKey();            // the pilot asks to delete the value at the key. The typed letters "CLR" ask for nothing

// The answer takes the place of the entry and goes with the next key. Keys that neither type nor take an entry begin
// with DropAnswer, on whatever unit; the others take any message away.
void Refuse(std::string_view answer = kNotAllowed);
void DropAnswer();

bool IsMessage(std::string_view scratchpad);  // no entry: these hold no blank and begin with no star

// Makes the text the standing message. The next data cycle shows it, in the scratchpad that the entry has left. The
// request to align the IRS, which stands there until it is done, waits its turn.
void Post(std::string_view message);

// For whoever watches a condition; nobody writes screen.MessageText itself. A standing message that is replaced or
// withdrawn also leaves the scratchpad of either side.
void Stand(std::string_view message);
void Withdraw(std::string_view message);  // any other one stays
