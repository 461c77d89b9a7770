/*
 * Turns a page description from session.UserPageLines into screen text and key bindings.
 * BuildUserPage empties the bindings, finds the block with the wanted name and passes its lines to
 * a Block, which appends to screen.PageText and fills side.LskActions.
 */
#include "mcdu/pages/user_pages.h"

#include <array>
#include <utility>

#include "mcdu/common/text/fields.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/session.h"
#include "mcdu/state/side.h"
#include "platform/text.h"

namespace {

// An unknown or empty word gives no code, and the text goes out without a colour.
std::string ColourCode(const std::string& word) {
  static constexpr std::array<std::pair<std::string_view, std::string_view>, 5> kCodes{
      {{"cyan", "&bl"}, {"yellow", "&ye"}, {"green", "&gr"}, {"amber", "&am"}, {"white", "&wh"}}};
  for (const auto& [name, code] : kCodes)
    if (word == name) return std::string(code);
  return "";
}

// One page block of the file, line by line.
class Block {
 public:
  explicit Block(std::string& colourWord) : colour(colourWord) {}

  void Interpret(const std::string& line) {
    const std::string key(TrimStart(platform::Lower(GetField(line, 1))));
    std::string value = platform::Upper(GetField(line, 2));
    if (const size_t comma = value.find(','); comma != std::string::npos) {
      // The colour must be read before the value is cut at the comma.
      colour = TrimStart(platform::Lower(ExtractComma(value, 2)));  // holds for the lines after this one too
      value.resize(comma);
    }
    if (key == "tlc") screen.PageText += "[tit]" + platform::Legible(value);
    // The first character of the key is the line number: "2ld" gives the tag [tl2].
    if (const std::string tag = Tag(key); !tag.empty())
      screen.PageText += tag + key[0] + "]" + ColourCode(colour) + platform::Legible(value);
    if (key.starts_with("lsk")) Bind(key, value);
  }

 private:
  static std::string Tag(const std::string& key) {
    static constexpr std::array<std::pair<std::string_view, std::string_view>, 4> kTags{
        {{"lb", "[sl"}, {"ld", "[tl"}, {"rb", "[sr"}, {"rd", "[tr"}}};
    for (const auto& [end, tag] : kTags)
      if (key.ends_with(end)) return std::string(tag);
    return "";
  }

  static void Bind(const std::string& key, const std::string& page) {
    const char digit = key.size() > 3 ? key[3] : '0';
    // Anything but a digit counts as 0.
    size_t number = digit >= '0' && digit <= '9' ? static_cast<size_t>(digit - '0') : 0;
    // The right-hand keys follow the six on the left: "lsk3r" becomes 9.
    if (key.size() > 4 && key[4] == 'r') number += 6;
    // A number beyond the array, as "lsk9r" with 15 may be, is dropped.
    if (number < side.LskActions.size()) side.LskActions[number] = page;
  }

  std::string& colour;
};

}  // namespace

void BuildUserPage(const std::string& name) {
  for (size_t key = 1; key < side.LskActions.size(); ++key) side.LskActions[key].clear();

  const std::string wanted = platform::Lower(name.empty() ? "MENU" : name);
  const List<std::string>& lines = session.UserPageLines;
  // Declared outside the loop because Block keeps only a reference to it.
  std::string colour;
  for (int i = 1; i <= lines.Last(); ++i) {
    if (platform::Lower(GetField(lines[i], 1)) != "page" || platform::Lower(GetField(lines[i], 2)) != wanted) continue;
    // Starts the text afresh, so of two blocks with the same name the later one supplies the text.
    screen.PageText = "[clr]";
    Block block(colour);
    while (i < lines.Last() && platform::Lower(lines[i]) != "endpage") block.Interpret(lines[++i]);
  }
}
