// Puts the fields of a page on the labels.
#pragma once

#include "mcdu/labels/screen_fields.h"
#include "mcdu/labels/segment.h"

// The labels that a page is drawn on.
struct Drawing {
  ScreenFields& main;
  ScreenFields* mirror;         // the second window's while it is shown, else nullptr
  bool ClearRequested = false;  // the page replaces the screen: what it does not write is emptied after it
};

// Writes the labels that the segment names. An unknown selector and a label that a window does not have change nothing.
void WriteSegment(Drawing& drawing, const Segment& segment);
