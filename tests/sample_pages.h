// Pages as the builders write them, with every kind of field, size and colour: for tests and benchmarks of the screen.
// Each is shown with side.CurrentPage set to its name, since the OpenGL screen has its own columns on some pages.
#pragma once

#include <string>

#include "mcdu/common/unit.h"
#include "mcdu/state/side.h"

struct SamplePage {
  std::string name, markup, scratchpad;

  // Sets side before Display, because the columns can depend on the page shown. PerfPage is fixed
  // at 1, so that the result does not hang on what an earlier test or benchmark left there.
  void Show() const {
    side.CurrentPage = name;
    side.PerfPage = 1;
    side.ScratchText = scratchpad;
    Display(markup);
    ShowScratchpad();
  }
};

const SamplePage kMenuPage{
    "MENU",
    "[clr][tit]  MCDU MENU[pag] [tl1]&gr<FMGC[tl2]&bl<ACARS (SEL)[tl3]<AIDS[tl4]<CFDS[tl5]<CMS[sl6] FMC[tl6]<COMMAND"
    "[tr1]IDENT>[tr2]POS>[tr3]EXTRAS>[tr4]SETTINGS>[tr5]MAINT>[tr6]DISPLAY>",
    "SELECT DESIRED SYSTEM"};

// The eight \x08 are the boxes of a flight number not yet entered, and \xB0 is the degree sign in
// one byte. A hex escape takes in all hex digits that follow, so the text after it must go on with
// another character, here a bracket, or in a new literal.
const SamplePage kInitPage{
    "INIT",
    "[clr][tit]&whINIT[pag]&wh}[sl1] CO RTE[tl1]&blEDDFLSZH01[sr1]FROM/TO [tr1]&blEDDF/LSZH[sl2]ALTN/CO RTE"
    "[tl2]&lbLSGG/--------[sr2]&amINIT [tr2]&amREQUEST [sl3]FLT NBR[tl3]&am\x08\x08\x08\x08\x08\x08\x08\x08"
    "[tr3]IRS INIT>[sl5]COST INDEX[tl5]&bl35[tr5]WIND>[sl6]CRZ FL/TEMP[tl6]&blFL350/-54\xB0[sr6]TROPO"
    "[tr6]&bl|sm36090",
    "&amNOT ALLOWED"};

// Changes size and colour within a row, and its empty scratchpad covers the case without a text.
const SamplePage kLegsPage{
    "LEGS",
    "[clr][tit]FROM[pag]LH1184 }[udt]&wh^$"
    "[sc1]&whUTC[si1]&whSPD/ALT[tl1]&lgEDDF25C[tc1]&lg1012[tr1]&lg364"
    "[sl2]&wh C248[sc2]&whBRG248\xB0[sr2]&wh6 NM    [tl2]&whDF157[tr2]&ma*5000[ti2]|in&ma250/[tc2]|sm&wh1014"
    "[sl3]&wh TABU7F[sc3]&lgTRK190\xB0[sr3]&gr12      [tl3]&lgTABUM[tr3]&lg|smFL142[ti3]|in&lg|sm280/[tc3]|sm&lg1017"
    "[sl4]&wh UL612[sc4]&lgTRK164\xB0[sr4]&gr42      [tl4]&lgDKBy[tr4]&lg|smFL350[ti4]|in&lg|sm.78/[tc4]|sm&lg1023"
    "[sc5]&lgTRK164\xB0[sr5]&gr18      [tl5]&lg(T/D)[tr5]&lg|smFL350[ti5]|in&lg|sm.78/[tc5]|sm&lg1026"
    "[sl6]&wh DEST[sc6]&whUTC[si6]&whDIST[sr6]&whEFOB[tl6]&whLSZH14[tc6]&wh1047[ti6]&wh187[tr6]&wh12.3",
    ""};

// The label F= stands both in mr1, together with its number, and alone in tc1; S= and O= do the
// same in the rows below.
const SamplePage kPerfPage{
    "PERF",
    "[clr][tit]&whTAKE OFF[pag] [sl1]&wh V1[tl1]&bl142[sl2]&wh VR[tl2]&bl144[sl3]&wh V2[tl3]&bl149[sl4]&whTRANS ALT"
    "[tl4]&bl|sm5000[sl5]&whTHR RED/ACC[tl5]&bl|sm1864/3364[sc1]FLP RETR[sc2]SLT RETR[sc3]   CLEAN"
    "[mr1]&lg  F=141[tc1]  F=[mr2]&lg  S=178[tc2]  S=[mr3]&lg  O=204[tc3]  O=[sr1]RWY [tr1]&lg25C[sr2]TO SHIFT "
    "[tr2]M&lb`  ][sr3]FLAPS/THS[tr3]&bl1/UP0.5[sr4]FLEX TO TEMP[tr4]&bl45\xB0[sr5]ENG OUT ACC[tr5]&bl|sm1864"
    "[sr6]NEXT [tr6]PHASE>",
    "1500"};
