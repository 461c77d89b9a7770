// The aircraft type text file "cdutype.txt": keys with values, and keys that open a table. Everything arrives in lower
// case.
#pragma once

#include <array>
#include <string>
#include <string_view>

#include "platform/files.h"

class TypeFile {
 public:
  bool Open();  // false: missing or empty

  // The next line that is not empty, without its remark, divided at "=". Without "=" the value is empty. false: the
  // end.
  bool NextKey(std::string& key, std::string& value);

  bool NextLine(std::string& line);  // as it stands, for the inside of a table. false: the end
  bool NextRow(std::string& row);    // the same; false also at a line with "end", which closes the table

 private:
  platform::TextIn file;
};

// The numbers at the beginning of a table row, between blanks or tabs; 0 where there are fewer.
std::array<double, 4> RowNumbers(std::string_view row);
