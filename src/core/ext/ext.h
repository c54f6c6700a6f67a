#pragma once
#include <algorithm>
#include <functional>
#include <optional>
#include <ranges>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/numbers.h"
#include "engine/base/texts.h"
#include "engine/base/vec.h"
#include "engine/objects/object.h"

// Small operations on lists and texts that everybody needs. A missing list or text is an empty one.
namespace Ext {

// --- lists as the game saves them: "A,B,", where empty pieces don't count
std::vector<std::string> ReadList(std::string_view text, char separator = ',');
std::string WriteList(const std::vector<std::string>& list, char separator = ',');  // each piece followed by one
std::string WriteList(Vec3 place);  // "1.5,0,-2", which Quorvel.StrToPos reads

// --- lists that are kept
template <class T, class Value>
bool Has(const std::vector<T>& list, const Value& value) {
  return std::ranges::find(list, value) != list.end();
}
inline void AddOnce(std::vector<std::string>& list, std::string_view text) {
  if (!Has(list, text)) list.emplace_back(text);
}
inline void RemoveFirst(std::vector<std::string>& list, std::string_view text) {
  if (auto found = std::ranges::find(list, text); found != list.end()) list.erase(found);
}

// Where a function is asked about an item, it may take the item's position too.
template <class F, class T>
decltype(auto) Ask(F& func, T&& item, int index) {
  if constexpr (std::invocable<F&, T>)
    return std::invoke(func, item);
  else
    return std::invoke(func, item, index);
}

// --- changed copies
template <class T>
int FindIndex(const std::vector<T>& items, auto func) {  // -1 when there is none
  for (int i = 0; i < std::ssize(items); i++)
    if (Ask(func, items[static_cast<size_t>(i)], i)) return i;
  return -1;
}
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

// Of equals the earliest; of none the default.
template <class T>
T BestBy(const std::vector<T>& items, auto func, auto isBetter) {
  T best{};
  std::optional<std::decay_t<decltype(std::invoke(func, best))>> bestKey;
  for (const T& item : items)
    if (auto key = std::invoke(func, item); !bestKey || isBetter(key, *bestKey)) best = item, bestKey = key;
  return best;
}
template <class T>
T MinBy(const std::vector<T>& items, auto func) {
  return BestBy(items, func, std::less());
}
template <class T>
T MaxBy(const std::vector<T>& items, auto func) {
  return BestBy(items, func, std::greater());
}

// --- texts
inline bool IsNullOrEmpty(std::string_view text) { return text.empty(); }
using Numbers::ParseDouble, Numbers::ParseFloat, Numbers::ParseInt, Texts::Join;
inline std::optional<int64_t> ParseLong(std::string_view text) { return Numbers::ParseInt64(text); }

template <class T>
Ref<T> NeedComponent(Object& gobj) {
  return gobj.Need<T>();
}
}  // namespace Ext
