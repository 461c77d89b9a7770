// The queue of numbered scratchpad messages; AddMsg and RemoveMsg are in common/unit.h.
#pragma once

void ClearMsg(int number);  // the pilot clears the message: it leaves the scratchpad and stays listed
