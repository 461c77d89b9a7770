// Entries that change the type record.
#pragma once

#include "mcdu/common/scratch_entry.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/unit.h"

// Stores the value, takes the entry and keeps the record. false: the value does not fit, and nothing has changed.
template <class Field>
bool EnterTypeValue(Field& field, double value) {
  if (!Assign(field, value)) return false;
  TakeEntry();
  KeepTypeRecord();
  return true;
}
