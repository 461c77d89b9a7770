// The radios: what they receive, what the pilot has tuned, and the ILS of the arrival. Written by the polling, the
// automatic tuning and the keys of RADIO NAV; that ILS by whoever changes the approach.
#pragma once

#include <cstdint>
#include <string>

#include "mcdu/state/list.h"

struct RadiosState {
  double Nav1FreqBcd = 0, Nav2FreqBcd = 0, Adf1FreqBcd = 0;  // frequency words, BCD
  double Adf2FreqTenths = 0;                                 // 0.1 kHz
  std::string Adf2Ident;                                     // NDB found there
  int32_t Nav1Course = 0, Nav2Course = 0;                    // deg
  std::string Vor1AutoIdent;                                 // VOR chosen by the automatic tuning
  double Vor1FreqBcd = 0;                                    // VOR 1 frequency as tuned, BCD; default 0x1240
  double ArrIlsFreq = 0;                                     // MHz; ILS of the arrival runway; 0 = none
  double ArrIlsCourse = 0;                                   // deg magnetic
  bool ArrIlsTuned = false;                                  // it has been tuned
  std::string Vor1Entry;                                     // ident that the pilot tuned; "-" = none
  std::string Vor2Entry;                                     // same
  std::string IlsEntry;                                      // same
  std::string Adf1Entry;                                     // same
  std::string Adf2Entry;                                     // same
  double Vor1Course = 0;                                     // deg; as entered
  float FreqKeyTime = 0;                                     // s; last key on RADIO NAV
  List<std::string> DeselectedNavaids;                       // idents, from 1
};
extern RadiosState radios;
