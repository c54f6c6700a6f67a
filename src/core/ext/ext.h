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

// --- searches
template <class T>
int FindIndex(const std::vector<T>& items, auto func) {  // -1 when there is none
  for (int i = 0; i < std::ssize(items); i++)
    if (Ask(func, items[static_cast<size_t>(i)], i)) return i;
  return -1;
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
Ref<T> NeedComponent(Object& gobj) {
  return gobj.Need<T>();
}
}  // namespace Ext
