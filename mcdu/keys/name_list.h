// The keys of the pages that offer names to choose from.
#pragma once

#include "mcdu/keys/handlers.h"
#include "mcdu/pages/name_list.h"

inline bool IsNameKey(int key) {
  return key >= L1 && key <= R5 && key != L6;
}

// The entry of the list beside such a key; it may lie beyond the list. Pages count from 0.
inline int EntryAtKey(int key, int page) {
  return page * kNamesOnPage + (key < L6 ? key : key - 1);
}
