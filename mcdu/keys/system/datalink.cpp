// DATA LINK with its weather report, the AOC and print functions, and the reports that they print.
#include <cmath>
#include <string>
#include <vector>

#include "mcdu/common/files/record_files.h"
#include "mcdu/common/scratch_entry.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/unit.h"
#include "mcdu/common/version.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/keys/late_page.h"
#include "mcdu/links/printer.h"
#include "mcdu/pages/page_text.h"
#include "mcdu/pages/state.h"
#include "mcdu/state/session.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/stored.h"
#include "platform/clock.h"
#include "platform/loop.h"

namespace {

// Printed only by the test on DATA LINK, under a heading which says that the report is not valid.
constexpr char kSampleReport[] =
    "METAR LBBG 041600Z 12003MPS 310V290 1400 R04/P1500N R22/P1500U +SN BKN022 OVC050 M04/M07 Q1020 NOSIG 9949//91=";

// The family's weather program reads the request and answers in "metar.txt". false: it could not be written.
bool RequestReport() {
  const std::string station = TakeEntry();
  // An entry of any other length is used up without a request, and MetarIcao keeps the station
  // asked for before.
  if (station.size() != kIcaoLength) return true;
  // The folder and the name are simply joined, so DataDir must end in its own separator. The
  // station is stored only after the file is written, so a failed request leaves the old one in
  // place.
  if (!WriteBytes(settings.DataDir + "metarreq.txt", station + "\r\n")) return false;
  pages.MetarIcao = station;
  // Waiting events run here and may change the page, which is why MetarKeys redraws METAR only if
  // it is still on display.
  platform::RunPending();
  return true;
}

// Takes its own copy of the lines, because it adds the build number and then the time and date at
// the foot.
bool PrintSigned(std::vector<std::string> lines) {
  lines.push_back("QX FMC Build" + SignedText(kBuildNumber));
  lines.push_back(platform::TimeText() + " " + platform::DateText());
  return PrintPage(lines);
}

// A stored text in its full width, with blanks where it was never set.
template <size_t N>
std::string Printable(const Text<N>& text) {
  return FromPlainText(Plain(text));
}

bool PrintPostflightReport() {
  const platform::Date today = platform::Today();
  // The year is cut to two digits with a leading zero, so 2005 prints as 05.
  const std::string date = SignedText(today.day) + " " + session.MonthNames[static_cast<size_t>(today.month)] + " " +
                           Format(today.year % 100, "00");
  // Whole minutes since midnight, with the seconds dropped: 47130 s is 785.5, so 785, which prints
  // as 13:05.
  const int minutes = Whole(std::floor(platform::SecondsOfDay() / 60.0));
  return PrintPage({
      InColumns("FM POSTFLIGHT REPORT@50DATE:" + date),
      InColumns("    @50TIME: " + Format(minutes / 60, "00") + ":" + Format(minutes % 60, "00")),
      "A/C TYPE  : " + Printable(CduData.AircraftType),
      "ENG TYPE  : " + Printable(CduData.EngineType),
      "FLT NUMBER: " + Printable(SetData.FlightNumber),
      "CO RTE: " + Printable(SetData.CoRouteName),
      InColumns("WPT  @10TIME@20SPD/ALT@30FOB@40T.WIND@50TAS@60SAT"),
      "",
      "HISTORY VALUES",
      InColumns("WAYP  @1000:00"),
  });
}

}  // namespace

bool DataLinkKeys(int key) {
  if (key == L3) ShowPage("METAR");
  if (key != R5) return true;
  // The result is kept until DLINK has been drawn again, so the page returns even if printing
  // fails.
  const bool printed = PrintSigned({"TEST PAGE (metar text is not valid)", "", kSampleReport});
  ShowPage("DLINK");
  return printed;
}

bool MetarKeys(int key) {
  // Prints the report text held for the page; it does not ask for a new one.
  if (key == R6) return PrintSigned({"METAR Report", pages.MetarText});
  if (key != L1) return true;
  const bool requested = RequestReport();
  ShowIfStillOnDisplay("METAR");
  return requested;
}

bool AocKeys(int key) {
  if (key == L6) ShowPage("DATA");
  if (key == R6) ShowPage("PRINTF");
  return true;
}

bool PrintKeys(int key) {
  if (key == L6) ShowPage("DATA");
  if (key == R6) ShowPage("AOCF");
  return true;
}

bool Print2Keys(int key) {
  // Only R3 is special to this page; L6 and R6 behave as on the first print page because PrintKeys
  // handles them.
  return key == R3 ? PrintPostflightReport() : PrintKeys(key);
}
