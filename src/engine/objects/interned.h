#pragma once
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

// Short numbers for texts that are compared all the time: tags and the names of methods.
class Interned {
 public:
  Interned() { Number(""); }
  int Number(std::string_view text);      // a new one if need be; "" is 0
  int Find(std::string_view text) const;  // -1 when it was never used
  const std::string& Text(int number) const { return *texts_[static_cast<size_t>(number)]; }

 private:
  struct Hash {
    using is_transparent = void;
    size_t operator()(std::string_view text) const { return std::hash<std::string_view>{}(text); }
  };
  std::unordered_map<std::string, int, Hash, std::equal_to<>> numbers_;
  std::vector<const std::string*> texts_;
};
Interned& TagNames();
Interned& MethodNames();
