/*
 * Checks the words of a procedure's legs and its runways, and answers with a message or with an
 * empty string when nothing is wrong. WrongWord goes through the words in order, sends each to the
 * check for attributes or the one for legs, and remembers whether an attribute may come next. The
 * site supplies what a word alone cannot tell: the elevation, the kind of procedure and which
 * places exist.
 */
#include "data/procedure_words.h"

#include <regex>

#include "mcdu/common/text/numbers.h"
#include "platform/text.h"

namespace {

// The first character decides. An empty word has none of these and counts as a leg.
bool IsAttribute(const std::string& word) {
  return std::string_view("&.+@-").find(word[0]) != std::string_view::npos;
}

// "5000A", "FL120"
double Feet(const std::ssub_match& level, const std::ssub_match& number) {
  // "FL120" gives 120 * 100 = 12000 and "5000A" gives 5000, as the letter behind is not part of
  // the number.
  return Val(number.str()) * (level.matched ? 100 : 1);
}

std::string WrongAttribute(const std::string& word, const ProcedureSite& site) {
  // A runway's end may lie that much lower than its airport, whose elevation is that of the highest end.
  constexpr double kSlope = 300;  // ft
  // Speed and altitude are both optional, so (?=.) refuses a bare "@". In "@210/500A" the parts
  // are "210/", no FL, and 500.
  static const std::regex kLimits(R"(@(?=.)(\d{1,3}/)?((FL)?(\d{1,5})[AB]?)?)"), kFlyOver("&&?O|@O"),
      kPath(R"((\.(CRS|RAD|HDG)([0-2]?\d?\d|3[0-5]\d|360)|\.DME\d+(\.\d+)?|\.LF|\.RT)+)");
  std::smatch parts;
  if (std::regex_match(word, parts, kLimits)) {
    const double feet = Feet(parts[3], parts[4]);
    // With an airport at 1500 ft, 1200 passes and 1199 does not. Zero is let through because "@0"
    // is a word of its own.
    return feet != 0 && feet < site.elevation - kSlope ? "below the airport: " + word : "";
  }
  // In a SID or STAR these two are unknown words.
  const bool ofApproach = site.approach && (word == "+" || word == ".HLD");
  return ofApproach || std::regex_match(word, kFlyOver) || std::regex_match(word, kPath) ? "" : "unknown word: " + word;
}

std::string WrongLeg(const std::string& word, const ProcedureSite& site) {
  static const std::regex kAltitude(R"(\((FL)?(\d{1,5})\))"), kPosition(R"([NS][\d.]+/[EW][\d.]+)");
  std::smatch parts;
  // Must come before the look-up of places, so that "RW7C" is refused for its digits and not as an
  // unknown place.
  if (NamesRunway(word)) return WrongRunway(word);
  // No slack here, unlike for attributes: an altitude equal to the elevation is refused too.
  if (std::regex_match(word, parts, kAltitude))
    return Feet(parts[1], parts[2]) <= site.elevation ? "below the airport: " + word : "";
  if (word == "(INTC)" || word == "(MANUAL)" || std::regex_match(word, kPosition)) return "";
  if (word[0] == '(') return "unknown word: " + word;
  // "TAUU/ARC" is looked up as TAUU. Without such a character the whole word is taken.
  const std::string place = word.substr(0, word.find_first_of("/.-"));
  // isPlace must be set, since calling an empty std::function throws.
  return site.isPlace(place) ? "" : "unknown place: " + place;
}

}  // namespace

// Looks no further than the first digit: "RW7C" names a runway, if a wrong one, while "RWABC" is
// taken for a place.
bool NamesRunway(const std::string& word) {
  return word.size() > 2 && word.starts_with("RW") && word[2] >= '0' && word[2] <= '9';
}

// "07r" becomes "RW07R", and "8" gives an empty string. "RW7C" comes back as it is, for
// WrongRunway to refuse.
std::string RunwayMeant(const std::string& word) {
  const std::string upper = platform::Upper(word);
  if (upper == "ALL" || NamesRunway(upper)) return upper;
  return WrongRunway("RW" + upper).empty() ? "RW" + upper : "";
}

// An ILS, or legs with a runway, must have " RW"; other approaches may use "+", "&&O", or "@0"
// together with ".HLD". "TAU @3000 MTR" has none of these. The blank added at the end lets a last
// word match too.
bool LeadsToRunway(const std::string& approach, const std::string& legs) {
  const auto has = [line = legs + " "](const char* text) { return line.find(text) != std::string::npos; };
  if (has(" RW") || approach.find("ILS") != std::string::npos) return has(" RW");
  return has(" +") || has(" &&O ") || (has(" @0") && has(" .HLD"));
}

std::string WrongRunway(const std::string& word) {
  static const std::regex kRunway(R"(RW\d\d[A-Z]?)");
  return std::regex_match(word, kRunway) ? "" : "two digits wanted: " + word;
}

// Returns the first fault. A wrong spelling is reported before a wrong position, so "TAU .RF" is
// an unknown word.
std::string WrongWord(const std::vector<std::string>& legs, const ProcedureSite& site) {
  // False at the start, as no leg precedes the first word. Attributes leave it alone, so several
  // may follow one leg. In a SID, "RW08R .HDG173" fails because the runway sets it to false.
  bool takesAttributes = false;
  for (const std::string& word : legs) {
    const std::string wrong = IsAttribute(word) ? WrongAttribute(word, site) : WrongLeg(word, site);
    if (!wrong.empty()) return wrong;
    if (IsAttribute(word) && !takesAttributes) return "no leg for " + word;
    // On "(MANUAL)" the pilot steers, and only an approach has a leg for its runway.
    if (!IsAttribute(word)) takesAttributes = word != "(MANUAL)" && (site.approach || !NamesRunway(word));
  }
  return "";
}
