// The keys that turn within a page. Every source of keys calls them, and the page keys of common/unit.h: the panel, the
// PC keyboard, macros and cockpit units.
#pragma once

#include <string>

#include "mcdu/common/unit.h"

void ShowAfresh(const std::string& page);  // on an emptied screen

// Presses EXEC in passing, unless that would confirm what the other side is still working on.
void ConfirmOwnModification();

void keyHOLD_Click();  // on keypads that have it

void keyNEXT_Click();
void keyPREV_Click();
void keyMOVEUP_Click();  // slew keys
void keyMOVEDOWN_Click();
void KeyEx1_Click();  // NEXT PAGE again, on keypads that have it
void KeyEx2_Click();  // the down slew key again
