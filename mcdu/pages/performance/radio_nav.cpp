// RADIO NAV. What the pilot has tuned is large, what the unit has tuned by itself is small.
#include "mcdu/pages/performance/radio_nav.h"

#include <algorithm>
#include <array>
#include <string>
#include <string_view>

#include "mcdu/common/simulator/cdu_link.h"
#include "mcdu/common/simulator/offsets.h"
#include "mcdu/common/text/bytes.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/text/texts.h"
#include "mcdu/common/times.h"
#include "mcdu/common/unit.h"
#include "mcdu/flightplan/lookup.h"
#include "mcdu/guidance/cycle/radio_tuning.h"
#include "mcdu/labels/markup.h"
#include "mcdu/pages/builders.h"
#include "mcdu/pages/state.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/radios.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/stored.h"

namespace {

// Reads the radios, checks the pilot's entries against what is received, and writes the page.
// BuildRadioNav depends on that order: ReadRadios fills the idents and frequency texts in `pages`,
// CheckEntry then resets or gives up entries, and KeepManualFlag stores who tunes each VOR before
// the text is put together. An entry of "-" stands for none.
constexpr char kNoBeacon[] = "&db`   .]/`  ]";

// The link leaves them as they are while it is down.
std::array<double, 3> identFields{};
double com1Word = 0, transponderWord = 0;

std::string MegahertzText(double word) {
  // The coded word leaves out the leading 1 of the frequency: 0x1030 reads as 1030, and with 10000
  // added shows as 110.30.
  return FormatNum((10000 + FromBcd(Whole(word))) / 100.0, "000.00");
}

// A field without its closing code 0 is no ident.
void TakeIdent(std::string& ident, double field) {
  const std::string bytes = DoubleToBytes(field);
  // The bytes of the double are the characters of the ident, which ends at the first code 0.
  // Without one the former ident is kept.
  const size_t end = bytes.find('\0');
  if (end != std::string::npos) ident = TrimEnd(bytes.substr(0, end));
}

// Both ends of a runway can share a frequency, and the receiver may tell the ident of the other one: whoever is heard
// on the frequency of an ILS confirms it.
bool Confirms(std::string_view entry, std::string_view heard, double word) {
  // Silence confirms nothing, even if the frequency would match.
  if (heard.empty()) return false;
  if (heard == entry) return true;
  // Looks up the ILS records with the ident of the entry; one of them on the tuned frequency is
  // enough, whatever ident is heard.
  const List<NavaidRec> named = SearchNavs(entry, 0, "ILS", 0, aircraft.AcLat, aircraft.AcLon);
  return std::any_of(named.begin(), named.end(), [&](const NavaidRec& ils) { return FrequencyWord(ils.Freq) == word; });
}

// A station that the receiver does not confirm in time is given up. A frequency without a station stands until CLR.
void CheckEntry(std::string& entry, const std::string& received, double word) {
  constexpr double kPatience = 20;  // s
  // An entry that was cleared below becomes "-" at the next drawing.
  if (entry.empty() || entry == "CLR") entry = "-";
  // The wait counts from FreqKeyTime, which all three receivers share. The received ident is
  // trimmed first, since trailing blanks would spoil the comparison.
  if (entry != "-" && !IsNumber(entry) && Older(radios.FreqKeyTime, kPatience) &&
      !Confirms(entry, TrimEnd(received), word))
    entry.clear();
}

void KeepManualFlag(Flag& manual, const std::string& entry) {
  // The page is redrawn again and again, so the data is saved just when the flag really changes.
  if (static_cast<bool>(manual) == TunedByPilot(entry)) return;
  manual = TunedByPilot(entry);
  SaveType();
}

std::string Style(const std::string& entry) {
  return TunedByPilot(entry) ? "&bl" : "|sm&bl";
}

std::string Ident(const std::string& entry, const std::string& received) {
  // A station that the pilot named shows under that name even before it is received. With a
  // frequency as entry, or automatic tuning, the received ident is shown.
  return PlainText(std::string(TrimEnd(TunedByPilot(entry) && !IsNumber(entry) ? entry : received)));
}

std::string Course(bool entered, double degrees) {
  return "&bl" + (entered ? Format(degrees, "000") : "`  ]");
}

std::string Adf1() {
  if (radios.Adf1Entry.empty()) radios.Adf1Entry = "-";
  if (Val(pages.Adf1FreqText) <= 0 || radios.Adf1Entry == "CLR") return kNoBeacon;
  const std::string tuned = pages.TunedIdent3 + "/" + pages.Adf1FreqText;
  // The entry may be the ident or the frequency. Either is found in the joined text, as "350.0" is
  // in "ABC/350.0", and then the line is large.
  return (Contains(tuned, radios.Adf1Entry) ? "&bl" : "|sm&bl") + PlainText(tuned);
}

std::string Adf2() {
  if (radios.Adf2FreqTenths == 0) return kNoBeacon;
  const std::string tuned = Format(radios.Adf2FreqTenths / 10, ".0") + "/" + std::string(TrimEnd(radios.Adf2Ident));
  return (Contains(tuned, radios.Adf2Entry) ? "&bl" : "&bl|sm") + PlainText(tuned);
}

}  // namespace

void ReadRadios() {
  pages.Vor1FreqText = MegahertzText(radios.Vor1FreqBcd);
  pages.Nav1FreqText = MegahertzText(radios.Nav1FreqBcd);
  pages.Nav2FreqText = MegahertzText(radios.Nav2FreqBcd);
  // This word counts in tenths and has no digit left out: 0x3500 shows as 350.0.
  pages.Adf1FreqText = Format(FromBcd(Whole(radios.Adf1FreqBcd)) / 10.0, "000.0");

  // The three fields belong to the ILS receiver, VOR2 and ADF1, in this order. They are passed in
  // with their last contents, so without a link the idents stay.
  fsNavIDs(identFields[0], identFields[1], identFields[2]);
  TakeIdent(pages.TunedIdent1, identFields[0]);
  TakeIdent(pages.TunedIdent2, identFields[1]);
  TakeIdent(pages.TunedIdent3, identFields[2]);

  fsComXpdr(com1Word, transponderWord);
  pages.Com1Text = MegahertzText(com1Word);
  pages.XpdrText = NumText(FromBcd(Whole(transponderWord)));
}

std::string Vor1Ident() {
  return Ident(radios.Vor1Entry, radios.Vor1AutoIdent);
}

void BuildRadioNav() {
  ReadRadios();
  CheckEntry(radios.Vor1Entry, radios.Vor1AutoIdent, radios.Vor1FreqBcd);
  // Ident and frequency must come from the same receiver, NAV1 for the ILS and NAV2 for VOR2. A
  // mixed pair would make the check give up a good station.
  CheckEntry(radios.IlsEntry, pages.TunedIdent1, radios.Nav1FreqBcd);
  CheckEntry(radios.Vor2Entry, pages.TunedIdent2, radios.Nav2FreqBcd);
  KeepManualFlag(CduData.Vor1Manual, radios.Vor1Entry);
  KeepManualFlag(CduData.Vor2Manual, radios.Vor2Entry);

  std::string& text = screen.PageText;
  text = "[clr][tit]&whRADIO NAV[pag] [sl1]&whVOR1/FREQ[sr1]&whFREQ/VOR2[sl2]&whCRS[sr2]&whCRS";
  text += "[sl3]&whILS/FREQ[sl4]&whCRS[sl5]&whADF1/FREQ[sr5]&whFREQ/ADF2";
  text += "[tr5]" + Adf2();
  text += "[tl1]" + Style(radios.Vor1Entry) + Vor1Ident() + "/" + pages.Vor1FreqText;
  text += "[tl2]" + Course(CduData.Vor1CourseSet, radios.Vor1Course);
  text += "[tl3]" + Style(radios.IlsEntry) + Ident(radios.IlsEntry, pages.TunedIdent1) + "/" + pages.Nav1FreqText;
  // The ILS course is shown as a number at all times, in small type, while the VOR courses stay
  // open fields until their flags are set.
  text += "[tl4]|sm" + Course(true, radios.Nav1Course);
  text += "[tr1]" + Style(radios.Vor2Entry) + pages.Nav2FreqText + "/" + Ident(radios.Vor2Entry, pages.TunedIdent2);
  text += "[tr2]" + Course(CduData.Vor2CourseSet, radios.Nav2Course);
  text += "[tl5]" + Adf1();
  if (settings.ShowComXpdr) text += "[sr6]XPDR[tr6]&bl" + pages.XpdrText + "[sl6]COM1[tl6]&bl" + pages.Com1Text;
}
