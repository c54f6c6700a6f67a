#pragma once
#include <iterator>

#include "core/ext/ext.h"

// More small operations on lists and texts, beside those of core/ext/ext.h.
namespace Ext {

// --- changed copies
template <class T>
[[nodiscard]] std::vector<T> AddNew(std::vector<T> items, T item = {}) {
  items.push_back(std::move(item));
  return items;
}
template <class T>
[[nodiscard]] std::vector<T> RemoveElementAt(std::vector<T> array, int index) {
  if (index >= 0 && index < std::ssize(array)) array.erase(array.begin() + index);
  return array;
}
template <class T>
[[nodiscard]] std::vector<T> RemoveFirstOf(const std::vector<T>& items, auto func) {
  return RemoveElementAt(items, FindIndex(items, func));
}

// --- walks
void ForEach(auto&& items, auto action) {
  int index = 0;
  for (auto&& item : items) Ask(action, item, index++);
}
void Execute(auto&& items, auto action) { ForEach(items, action); }
void Execute(auto&& items) {  // for a sequence that does its work while it is walked
  ForEach(items, [](auto&&) {});
}

// What NonNull gives: asks about each item as it is walked, and anew at each walk.
template <class T, class F>
class PresentResults {
 public:
  struct Walk {
    const PresentResults* of;
    size_t next = 0;
    std::decay_t<decltype(Ask(std::declval<F&>(), std::declval<const T&>(), 0))> result{};

    Walk& operator++() {
      for (result = {}; !result && next < of->items_.size(); next++)
        result = Ask(of->func_, of->items_[next], static_cast<int>(next));
      return *this;
    }
    auto operator*() const {
      if constexpr (requires { result.has_value(); })
        return *result;
      else
        return result;
    }
    bool operator==(std::default_sentinel_t) const { return !result; }
  };
  PresentResults(const std::vector<T>& items, F func) : items_(items), func_(std::move(func)) {}
  Walk begin() const { return ++Walk{this}; }
  std::default_sentinel_t end() const { return {}; }

 private:
  const std::vector<T>& items_;
  mutable F func_;
};
// The results of `func` that are there: references that are set, and the values of optionals.
template <class T, class F>
PresentResults<T, F> NonNull(const std::vector<T>& items, F func) {
  return {items, std::move(func)};
}

template <class T>
T MaxBy(const std::vector<T>& items, auto func) {
  return BestBy(items, func, std::greater());
}

// --- texts
inline bool IsNullOrEmpty(std::string_view text) { return text.empty(); }
using Numbers::ParseDouble, Numbers::ParseFloat, Numbers::ParseInt, Texts::Join;
inline std::optional<int64_t> ParseLong(std::string_view text) { return Numbers::ParseInt64(text); }
}  // namespace Ext
