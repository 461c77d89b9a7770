// The keys of the cockpit units. A link turns what its unit sends into a UnitKey; the panel, which stands above the
// links, knows what each key does.
#pragma once

struct UnitKey {
  // The keys that choose a page or turn within one.
  enum Page {
    dir,
    prog,
    perf,
    init,
    data,
    legs,
    radNav,
    fuelPred,
    secFpln,
    atcComm,
    menu,
    airport,
    next,
    prev,
    up,
    down
  };
  enum class Kind { none, page, scratchpad, lineSelect, keyboard };

  constexpr UnitKey() = default;  // a code that presses nothing
  constexpr UnitKey(Page page) : kind(Kind::page), number(page) {}
  static constexpr UnitKey Scratchpad(int index) { return {Kind::scratchpad, index, 0}; }  // as lett_Click takes it
  static constexpr UnitKey LineSelect(int index) { return {Kind::lineSelect, index, 0}; }  // as bl_Click takes it
  static constexpr UnitKey Keyboard(int code, int modifiers = 0) { return {Kind::keyboard, code, modifiers}; }
  bool operator==(const UnitKey&) const = default;

  Kind kind = Kind::none;
  int number = 0;
  int modifiers = 0;

 private:
  constexpr UnitKey(Kind kind, int number, int modifiers) : kind(kind), number(number), modifiers(modifiers) {}
};

// The key acts on the side that is in, and has done all its work when the call returns. Events may have run meanwhile.
void PressUnitKey(UnitKey key);

void OnUnitKey(void (*receiver)(UnitKey));  // who carries the keys out; nullptr: nobody
