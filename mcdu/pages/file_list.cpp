/*
 * Turns the files found for a pattern into names cut at their last point, then writes one page of
 * them through NameLines, behind the page mark.
 */
#include "mcdu/pages/file_list.h"

#include "platform/files.h"
#include "platform/text.h"

List<std::string> FileNames(const std::string& pattern) {
  List<std::string> names;
  for (const platform::Found& file : platform::List(pattern))
    names.Add(platform::Upper(file.name.substr(0, file.name.rfind('.'))));
  return names;
}

std::string FileLines(List<std::string> names, int16_t& page, const NamePrompts& prompts) {
  for (std::string& name : names) name = name.substr(0, name.find('.'));
  return (names.Last() > kNamesOnPage ? "[pag]}" : "[pag] ") + NameLines(names, page, prompts);
}
