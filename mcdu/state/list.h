// The lists of the program count their entries from 1; element 0 is the blank one (or holds what its owner says).
// An index outside reads a blank element and writes nowhere, so a plan that changed during a pause cannot crash
// whoever was reading it.
#pragma once

#include <algorithm>
#include <utility>
#include <vector>

template <class T>
class List {
 public:
  List() : items_(1) {}
  explicit List(int last) : items_(static_cast<size_t>(std::max(last, 0)) + 1) {}

  int Last() const { return static_cast<int>(items_.size()) - 1; }  // index of the last entry; 0: no entry
  bool Empty() const { return Last() == 0; }
  bool Has(int i) const { return i >= 1 && i <= Last(); }

  // The element, 0 included. Outside: a blank one, which the next access outside blanks again.
  T& operator[](int i) { return i >= 0 && i <= Last() ? items_[static_cast<size_t>(i)] : Outside(); }
  const T& operator[](int i) const { return i >= 0 && i <= Last() ? items_[static_cast<size_t>(i)] : Outside(); }

  void Resize(int last) { items_.resize(static_cast<size_t>(std::max(last, 0)) + 1); }  // keeps what fits
  void Clear() { items_.assign(1, T{}); }                                               // element 0 too
  int Add(T item) {                                                                     // the new entry's index
    items_.push_back(std::move(item));
    return Last();
  }
  // Inserts before entry i; i is limited to 1 to Last() + 1.
  void Insert(int i, T item) { items_.insert(items_.begin() + std::clamp(i, 1, Last() + 1), std::move(item)); }
  void Remove(int i) {  // an index that is no entry removes nothing
    if (Has(i)) items_.erase(items_.begin() + i);
  }

  // The entries from 1 on, for range loops and algorithms.
  auto begin() { return items_.begin() + 1; }
  auto end() { return items_.end(); }
  auto begin() const { return items_.begin() + 1; }
  auto end() const { return items_.end(); }

 private:
  static T& Outside() {
    static T blank;
    return blank = T{};
  }

  std::vector<T> items_;
};
