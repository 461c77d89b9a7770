#include "mcdu/display/field_writers.h"

#include <algorithm>
#include <array>

#include "mcdu/common/text/fields.h"
#include "mcdu/labels/dimming.h"
#include "mcdu/labels/state.h"
#include "mcdu/state/fixed_text.h"
#include "mcdu/state/side.h"

namespace {

using Group = ScreenGroup;
using Single = ScreenField ScreenFields::*;

constexpr int kLastLine = 6;
constexpr size_t kLegsRightLength = 8;    // on LEGS more would run into the inner column
constexpr double kSmallShiftRight = 3.3;  // in place of kSmallShift, for the main window's right texts

int32_t White() {
  return setBrite(labels.ColWhite);
}
int32_t Green() {
  return setBrite(labels.ColGreen);
}

void SetColour(const ScreenField& field, int32_t colour) {
  if (field && colour) field->Colour(colour);
}

void SetText(const ScreenField& field, const std::string& text) {
  if (field) field->Text(text);
}

void SetSize(ScreenFields& window, Group group, const Segment& segment, double shift = kSmallShift) {
  const ScreenField& field = (window.*group)[segment.line];
  if (!field) return;
  field->Size(window.LScratch->Size() * segment.sizeFactor);
  field->Top(field.HomeTop + (segment.sizeFactor == 1 ? 0 : window.sl[1]->Height() / shift));
}

// Colour and text of a label, the same on the second window.
void Write(Drawing& drawing, Group group, const Segment& segment, const std::string& text) {
  ScreenField& field = (drawing.main.*group)[segment.line];
  if (!field) return;
  field.WrittenMark = true;
  SetColour(field, segment.colour);
  SetText(field, text);
  if (!drawing.mirror) return;
  SetColour((drawing.mirror->*group)[segment.line], segment.colour);
  SetText((drawing.mirror->*group)[segment.line], text);
}

void WriteLarge(Drawing& drawing, Group group, const Segment& segment) {
  SetSize(drawing.main, group, segment, group == &ScreenFields::tr ? kSmallShiftRight : kSmallShift);
  if (drawing.mirror) SetSize(*drawing.mirror, group, segment);
  Write(drawing, group, segment, segment.text);
}

void WriteSmall(Drawing& drawing, Group group, const Segment& segment) {
  const bool cut = group == &ScreenFields::sr && side.CurrentPage == "LEGS";
  Write(drawing, group, segment, cut ? segment.text.substr(0, kLegsRightLength) : segment.text);
}

void WriteInner(Drawing& drawing, const Segment& segment) {
  for (ScreenFields* window : {&drawing.main, drawing.mirror})
    if (window) window->ti[segment.line].FlushRight = segment.innerFlush;
  WriteLarge(drawing, &ScreenFields::ti, segment);
}

void WriteBoth(ScreenField& field, const ScreenField* mirror, const Segment& segment) {
  if (!field) return;
  field.WrittenMark = true;
  SetColour(field, segment.colour);
  SetText(field, segment.text);
  if (!mirror) return;
  SetColour(*mirror, segment.colour);
  SetText(*mirror, segment.text);
}

void WritePageNumber(Drawing& drawing, const Segment& segment) {
  const std::string text = std::string(TrimEnd(segment.text)) + " ";
  drawing.main.page.WrittenMark = true;
  for (ScreenFields* window : {&drawing.main, drawing.mirror}) {
    if (!window) continue;
    SetColour(window->page, segment.colour);
    SetText(window->page, text);
  }
}

void WriteTitle(Drawing& drawing, const Segment& segment) {
  ScreenFields& main = drawing.main;
  main.title.WrittenMark = true;
  main.title->Size(main.LScratch->Size() * segment.sizeFactor);
  SetColour(main.title, segment.colour);
  SetText(main.title, std::string(TrimStart(segment.text)));
  if (labels.SecondFields) SetColour(labels.SecondFields->title, segment.colour);
  if (drawing.mirror) SetText(drawing.mirror->title, main.title->Text());
}

void WriteSeparator(Drawing& drawing, const Segment& segment, const std::string& text, Group sizeOf) {
  ScreenField& field = drawing.main.sep[segment.line];
  if (!field) return;
  field.WrittenMark = true;
  for (ScreenFields* window : {&drawing.main, drawing.mirror}) {
    if (!window) continue;
    const ScreenField& separator = window->sep[segment.line];
    separator->Size((window->*sizeOf)[1]->Size());
    separator->Text(text);
    separator->Visible(true);
  }
}

std::string DashedRule() {
  constexpr int kDashes = 80;
  std::string rule = "-";
  for (int dash = 1; dash < kDashes; ++dash) rule += " -";
  return rule;
}

void ResetLine(Drawing& drawing, const Segment& segment) {
  for (Group group : {&ScreenFields::sr, &ScreenFields::sc, &ScreenFields::tl, &ScreenFields::tr, &ScreenFields::ti,
                      &ScreenFields::tc}) {
    ScreenField& field = (drawing.main.*group)[segment.line];
    field.WrittenMark = false;
    SetText(field, "0");
  }
}

void Clear(Drawing& drawing) {
  drawing.ClearRequested = true;
  const int32_t white = White();
  SetColour(drawing.main.sl[0], white);
  for (int line = 1; line <= kLastLine; ++line)
    for (Group group : kTextGroups) SetColour((drawing.main.*group)[line], white);
  SetColour(drawing.main.LScratch, white);
  if (!drawing.mirror) return;
  for (int line = 0; line <= kLastLine; ++line) {
    for (Group group : kTextGroups) SetColour((drawing.mirror->*group)[line], white);
    SetColour(drawing.mirror->sep[line], white);
    drawing.mirror->blocktext[line]->Colour(0);
  }
}

void Recolour(Drawing& drawing) {
  const int32_t white = White(), green = Green();
  ScreenFields& main = drawing.main;
  for (int line = 0; line <= kLastLine; ++line) {
    main.blocktext[line]->Colour(0);
    main.blocktext[line]->BackColour(line == 0 ? white : green);
    if (line == 0) continue;
    for (Group group : kTextGroups)
      if (group != &ScreenFields::tl) SetColour((main.*group)[line], white);
    SetColour(main.sep[line], white);
  }
  for (Single single : {&ScreenFields::title, &ScreenFields::page, &ScreenFields::LScratch}) {
    SetColour(main.*single, white);
    if (drawing.mirror) SetColour(drawing.mirror->*single, white);
  }
  if (!drawing.mirror) return;
  for (int line = 0; line <= kLastLine; ++line) {
    for (Group group : kTextGroups) SetColour((drawing.mirror->*group)[line], white);
    SetColour(drawing.mirror->sep[line], white);
    drawing.mirror->sep[line]->Visible(false);
  }
}

// An inverse left text of line 1 becomes a plain one as soon as a coloured text is written on that line.
void EndInverseText(Drawing& drawing, const Segment& segment) {
  const ScreenField& field = drawing.main.tl[1];
  if (!segment.hasColourCode || segment.line != 1 || !field->Opaque()) return;
  field->Opaque(false);
  field->BackColour(0);
  field->Colour(Green());
}

struct GroupWriter {
  const char* selector;
  Group group;
  void (*write)(Drawing&, Group, const Segment&);
};
constexpr std::array<GroupWriter, 7> kGroupWriters{{{"[tl", &ScreenFields::tl, WriteLarge},
                                                    {"[tc", &ScreenFields::tc, WriteLarge},
                                                    {"[tr", &ScreenFields::tr, WriteLarge},
                                                    {"[sl", &ScreenFields::sl, WriteSmall},
                                                    {"[sc", &ScreenFields::sc, WriteSmall},
                                                    {"[sr", &ScreenFields::sr, WriteSmall},
                                                    {"[si", &ScreenFields::si, WriteSmall}}};

}  // namespace

void WriteSegment(Drawing& drawing, const Segment& segment) {
  EndInverseText(drawing, segment);
  if (segment.line > kLastLine) return;
  for (const GroupWriter& writer : kGroupWriters)
    if (segment.selector == writer.selector) return writer.write(drawing, writer.group, segment);

  ScreenFields &main = drawing.main, *mirror = drawing.mirror;
  const std::string& selector = segment.selector;
  if (selector == "[ti") WriteInner(drawing, segment);
  if (selector == "[mr") WriteBoth(main.mr[segment.line], mirror ? &mirror->mr[segment.line] : nullptr, segment);
  if (selector == "[ud") WriteBoth(main.UpDownText, mirror ? &mirror->UpDownText : nullptr, segment);
  if (selector == "[pa") WritePageNumber(drawing, segment);
  if (selector == "[tt") WriteTitle(drawing, segment);
  if (selector == "[se") WriteSeparator(drawing, segment, DashedRule(), &ScreenFields::tl);
  if (selector == "[st") WriteSeparator(drawing, segment, segment.text, &ScreenFields::sl);
  if (selector == "[de") ResetLine(drawing, segment);
  if (selector == "[cl") Clear(drawing);
  if (selector == "[cr") Recolour(drawing);
}
