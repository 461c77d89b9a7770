// What a page's builder and its keys share, and nothing below them needs.
#pragma once

#include <cstdint>
#include <string>

#include "mcdu/state/list.h"
#include "mcdu/state/records.h"

struct PagesState {
  bool PageBusy = false;                              // a page is being built
  float AlignStartTime = 0;                           // s; of the IRS; 0 = not begun
  std::string PrevPage;                               // the page before the one on display
  std::string TunedIdent1, TunedIdent2, TunedIdent3;  // idents received by NAV 1 (ILS), NAV 2, ADF
  std::string Vor1FreqText, Nav1FreqText, Nav2FreqText, Adf1FreqText, Com1Text, XpdrText;  // texts of RADIO NAV

  int16_t LastKeyCode = 0;      // key test page
  int16_t LastKeyShift = 0;     // its modifiers
  int16_t LskPressCount = 0;    // key presses modulo 10
  int16_t EfisCommandBase = 0;  // 1000 x LskPressCount + 0 left, 100 right
  int16_t TcasMode = 5, TcasRange = 4, TcasFilter = 2;
  std::string QsetReturnPage;            // page that QSETPOS returns to
  std::string SetPosRunway, SetPosGate;  // SETPOS entries
  int32_t IpcOffset = 0;
  int16_t IpcSize = 0;                        // 1, 2, 4 bytes
  std::string MetarIcao;                      // station asked for
  std::string MetarText;                      // report last read
  List<std::string> ModelList;                // aircraft types, from 1
  double PushStartLat = 0, PushStartLon = 0;  // deg; start of the pushback
};
extern PagesState pages;
