// What the pages SID and STAR have in common: lists that are scrolled by side.ProcScroll, both columns together.
#pragma once

#include <string>
#include <string_view>

#include "mcdu/state/records.h"

// The last entries of the lists.
constexpr char kNoStar[] = "NO STAR", kNoTransition[] = "NO TRANS", kNoVia[] = "NO VIA";

// Both set screen.ScrollMarks. The first leaves the end open; the second stops where the last entry is on row 3.
void LimitProcScroll();
void LimitProcScroll(int entries);

// A builder fixes which entries its rows show, once the scroll offset is settled. EntryOfRow, from 1, holds for
// the keys until the page is drawn again; the entry may lie outside the list.
void FixProcRows();
int EntryOfRow(int row);

// A name with its prompt, or with a blank in its place when it is the choice.
std::string LeftEntry(const std::string& name, bool chosen);
std::string RightEntry(const std::string& name, bool chosen);

// " 11400FT" or " 3500M" for an entry of routes.ProcRunways; empty for one that is no runway.
std::string RunwayLengthText(std::string_view entry);

std::string IlsCourseText(const NavaidRec& ils);   // "253", magnetic
std::string IlsStationText(const NavaidRec& ils);  // "IFR/109.10"

std::string ProcBottomLine();  // RETURN, or ERASE and INSERT
