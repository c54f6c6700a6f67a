#include "engine/objects/interned.h"

int Interned::Number(std::string_view text) {
  if (auto found = numbers_.find(text); found != numbers_.end()) return found->second;
  auto added = numbers_.emplace(std::string(text), static_cast<int>(texts_.size())).first;
  texts_.push_back(&added->first);
  return added->second;
}
int Interned::Find(std::string_view text) const {
  auto found = numbers_.find(text);
  return found == numbers_.end() ? -1 : found->second;
}

Interned& TagNames() {
  static Interned names;
  return names;
}
Interned& MethodNames() {
  static Interned names;
  return names;
}
