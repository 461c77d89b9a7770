// Reports on paper.
#pragma once

#include <string>
#include <vector>

// Writes the lines into "printed.txt", with the margin and width of the settings, and prints them when the printer of
// the settings is the one that this computer uses. They come out character for character; a line break within one
// begins a new line. false: the file or the printer has failed, which is traced. Nobody waits for the printer: when
// it refuses the job later, "NOT ALLOWED" is posted.
bool PrintPage(const std::vector<std::string>& lines);

// A line of a table: what stands behind "@" and two digits begins that many characters from the left. The code itself
// becomes three blanks, so it moves nothing back.
std::string InColumns(std::string line);
