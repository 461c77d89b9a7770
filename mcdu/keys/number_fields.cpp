/*
 * Checks a typed entry against the numbers that a line key takes, before a handler reads it.
 * IsSlip looks for the rows of kFields that match the page, the key and, on PERF, the shown phase
 * page. HasForm splits entry and form at "/", and HasShape compares one field with one shape. One
 * fitting row is enough, so the order of the rows does not matter. Nothing is stored here, and a
 * key without a row is no slip.
 */
#include "mcdu/keys/number_fields.h"

#include <cstddef>
#include <initializer_list>
#include <optional>
#include <string>

#include "mcdu/common/perf_page.h"
#include "mcdu/common/text/fields.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/keys/handlers.h"

namespace {

// A form has its fields between "/", and the shapes that a field may take between ",". In a shape "#" stands for a
// number, "%" for hexadecimal digits, "@" for an ident, and all else for itself.
constexpr char kOne[] = "#", kTwo[] = "#/#", kLevel[] = "#,FL#", kLevelAndTemperature[] = "#,FL#,CLR/#";
// The "/" divides first: "#,1+F" are the shapes of the flaps and the rest those of the trim.
// "1+F/UP1.5" therefore fits, and so does "2/1.5UP".
constexpr char kFlapsAndTrim[] = "#,1+F/#,#U,#UP,#D,#DN,UP#,DN#";

enum class Clr { taken, refused };  // as the whole entry; it is refused where there is nothing to delete

// Without a perfPage the row holds whatever PERF page is chosen. The views must point to text that
// outlives the table, as literals do.
struct NumberField {
  std::string_view page;
  unsigned keys;  // a bit for each
  std::string_view form;
  Clr clr = Clr::taken;
  std::optional<PerfPage> perfPage = {};
};

// The key's own value is the number of its bit, so it must be less than the bits of an unsigned.
constexpr unsigned Keys(std::initializer_list<Lsk> keys) {
  unsigned bits = 0;
  for (const Lsk key : keys) bits |= 1u << key;
  return bits;
}

// All PERF pages share one name, so the phase page has to tell their rows apart.
constexpr NumberField Perf(PerfPage page, unsigned keys, std::string_view form) {
  return {"PERF", keys, form, Clr::taken, page};
}

// A key with several rows takes the form of any of them. LEGS has none: what its keys mean depends on the row beside
// them, and flightplan/leg_text.h reads its constraints as a whole.
constexpr NumberField kFields[] = {
    {"INIT", Keys({L5, R6}), kOne},
    {"INIT", Keys({L6}), kLevelAndTemperature},
    {"PROG", Keys({L1}), kLevelAndTemperature},
    {"INITB", Keys({L1, R2, R6}), kOne},
    {"INITB", Keys({L3, L5, R1}), kTwo},
    {"PRED", Keys({R3}), kOne},
    {"PRED", Keys({L3, L4, L5, R4, R5}), kTwo},
    {"WIND", Keys({L1, L2, L3, L4, L5}), "#/#/#"},

    Perf(PerfPage::takeOff, Keys({L1, L2, L3, L4, R4, R5}), kOne),
    Perf(PerfPage::takeOff, Keys({L5}), kTwo),
    Perf(PerfPage::takeOff, Keys({R2}), "#,#M"),
    Perf(PerfPage::takeOff, Keys({R3}), kFlapsAndTrim),
    Perf(PerfPage::climb, Keys({L2, L4}), kOne),
    Perf(PerfPage::cruise, Keys({L2, L4}), kOne),
    Perf(PerfPage::descent, Keys({L2, L4}), kOne),
    Perf(PerfPage::approach, Keys({L1, L2, L4, L5, R2, R3}), kOne),
    Perf(PerfPage::approach, Keys({L3}), kTwo),
    Perf(PerfPage::goAround, Keys({L5}), kTwo),
    Perf(PerfPage::goAround, Keys({R5}), kOne),
    {"TAKEOFF", Keys({L2, L3, R1, R2, R3, R4}), kOne},
    {"TAKEOFF", Keys({L4}), kFlapsAndTrim},
    {"APPR", Keys({L1, L2, R1}), kOne},
    {"APPR", Keys({R4}), kTwo},
    {"N1", Keys({L2, L3, L4, L5, R1, R2, R3, R4, R5}), kOne},

    {"FREQ", Keys({L1, L3, L5, R1, R3, R5}), "#,@/@"},
    {"FREQ", Keys({L1, L3, L5, R1, R3, R5}), "@/#"},
    {"FREQ", Keys({L2, L4, L6, R2, R6}), kOne},

    {"VREV", Keys({L2}), "#/#,FL#"},
    {"VREV", Keys({L3}), kOne},
    {"VREV", Keys({R3}), kLevel},
    {"LRWPT", Keys({L2}), "#,#L,#R,L#,R#"},
    {"HOLD", Keys({L1}), kOne},
    {"HOLD", Keys({L3}), kTwo},
    {"DIRTO", Keys({R4, R5}), kOne, Clr::refused},

    {"POS", Keys({L5}), kOne},
    {"SETPOS", Keys({L4}), kLevel, Clr::refused},
    {"SETPOS", Keys({L5, R4}), kOne, Clr::refused},
    {"NAVDFXS", Keys({L3}), "N#,S#"},
    {"NAVDFXS", Keys({R3}), "E#,W#"},
    {"FUEL", Keys({L1, L2, L3, R1}), kOne},
    {"SETTING", Keys({L2, L3, L4}), kOne},
    {"AP", Keys({R2, R3, R4}), kOne},
    {"AT", Keys({L1, L2, L3, L4}), kOne},
    {"FLAPS", Keys({R1, R2, R3, R4, R5, R6}), kOne, Clr::refused},
    {"IPC", Keys({L1}), "%"},
    {"IPC", Keys({R2}), "#,0X%"},
};

// Only the first mark of a shape counts; what stands around it must match literally. "FL350" in
// "FL#" leaves "350" for the number test.
bool HasShape(std::string_view field, std::string_view shape) {
  const size_t mark = shape.find_first_of("#%@");
  if (mark == shape.npos) return field == shape;
  const std::string_view before = shape.substr(0, mark), behind = shape.substr(mark + 1);
  // The length test leaves at least one character for the mark, so "FL" alone fails and front()
  // below has something to read.
  if (field.size() < shape.size() || !field.starts_with(before) || !field.ends_with(behind)) return false;
  field.remove_prefix(before.size());
  field.remove_suffix(behind.size());
  if (shape[mark] == '%') return field.find_first_not_of("0123456789ABCDEF") == field.npos;
  // Only the first character of an ident is tested.
  if (shape[mark] == '@') return field.front() >= 'A' && field.front() <= 'Z';
  return IsNumber(field);
}

// Fields may be missing or empty but not too many: "/45" and "270" fit "#/#", "1/2/3" does not.
bool HasForm(std::string_view entry, std::string_view form) {
  if (FieldCount(entry, '/') > FieldCount(form, '/')) return false;
  for (int n = 1; n <= FieldCount(entry, '/'); ++n) {
    const std::string field = ExtractSlash(entry, n), shapes = ExtractSlash(form, n);
    bool fits = field.empty();
    for (int i = 1; i <= FieldCount(shapes, ','); ++i) fits = fits || HasShape(field, ExtractComma(shapes, i));
    if (!fits) return false;
  }
  return true;
}

}  // namespace

bool IsSlip(std::string_view page, int key, std::string_view entry) {
  // This comes before the shift below, which is undefined for a key beyond the bits of keys.
  if (!IsLineKey(key)) return false;
  bool takesNumbers = false;
  for (const NumberField& field : kFields) {
    if (field.page != page || !(field.keys >> key & 1)) continue;
    if (field.perfPage && field.perfPage != ShownPerfPage()) continue;
    // A bare CLR goes by the row's clr and not by its form; "CLR/5" is compared like any other
    // entry.
    if (entry == "CLR" ? field.clr == Clr::taken : HasForm(entry, field.form)) return false;
    takesNumbers = true;
  }
  // True only if rows were found and none fitted. At L1 of FREQ "ABC/110.5" fails the first row
  // and fits the second.
  return takesNumbers;
}
