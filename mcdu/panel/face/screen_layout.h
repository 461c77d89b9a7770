// Where the texts of the screen stand.
#pragma once

#include "mcdu/labels/screen_fields.h"

// Puts the labels on the screen's glass (twips) in their lines and columns and gives them the display font.
void LayOutScreen(ScreenFields& fields, const platform::Rect& glass);
