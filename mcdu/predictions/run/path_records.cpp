/*
 * Appends OutRec with only its ident changed, which then stays empty.
 */
#include "mcdu/predictions/run/path_records.h"

void PathRecords::AppendUnnamed() {
  OutRec.Ident = "";
  Append();
}

void PathRecords::AppendPair(std::string_view ident) {
  OutRec.Ident = ident;
  Append();
  AppendUnnamed();
}
