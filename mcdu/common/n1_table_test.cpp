/*
 * Feeds N1FromTable small tables and checks the interpolation between rows and columns, the edges,
 * and the repeated entries that must be ignored.
 */
#include "mcdu/common/n1_table.h"

#include <gtest/gtest.h>

namespace {

List<std::string> Lines(std::initializer_list<const char*> lines) {
  List<std::string> list;
  for (const char* line : lines) list.Add(line);
  return list;
}

TEST(N1Table, BetweenTheRowsAndAtTheEdges) {
  const List<std::string> table =
      Lines({"C\t0\t10000\t20000\t", "20\t90.0\t92.0\t94.0\t", "10\t88.0\t90.0\t92.0", "end"});
  struct Case {
    double temperature, altitude, n1;
  };
  // At 15 degrees the columns give 89, 91 and 93: 5000 lies midway at 90, and 25000 carries the
  // last slope on to 94.
  for (const Case& test : {Case{15, 5000, 90}, Case{15, 25000, 94}, Case{10, 0, 88}, Case{35, 10000, 92},
                           Case{35, -500, 90}, Case{15, -500, 89}, Case{11, 1000, 88.4}})
    EXPECT_DOUBLE_EQ(N1FromTable(table, 1, test.temperature, test.altitude).value_or(0), test.n1)
        << test.temperature << " " << test.altitude;
  EXPECT_FALSE(N1FromTable(table, 1, 9.9, 0));  // colder than the table
  EXPECT_FALSE(N1FromTable(table, 2, 15, 0));   // no header
}

TEST(N1Table, OfEqualRowsAndColumnsTheFirstCounts) {
  const List<std::string> table =
      Lines({"c\t0\t10000\t10000\t20000", "20\t90\t92\t50\t94", "20\t1\t1\t1\t1", "10\t88\t90\t50\t92", "end"});
  EXPECT_DOUBLE_EQ(N1FromTable(table, 1, 15, 15000).value_or(0), 92);
}

}  // namespace
