#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// A value read from a data file, with the line where it stands.
class Data {
 public:
  enum class Kind { None, Bool, Whole, Number, Text, List, Map };
  struct Member;

  Kind kind = Kind::None;
  bool truth = false;
  int64_t whole = 0;            // Whole
  double number = 0;            // Whole and Number
  std::string text;             // Text
  std::vector<Data> items;      // List
  std::vector<Member> members;  // Map, in the file's order
  int line = 0;
  bool loose = false;  // a cell of a table: its text may stand for a number or a truth

  const Data* Find(std::string_view key) const;  // of a map; nullptr when missing
  bool Is(Kind k) const { return kind == k; }
  std::string Describe() const;  // for errors: `the text "abc"`, `a list of 3`

  // Reads JSON with comments. On bad text the answer is none, and `error` says where and why.
  static std::unique_ptr<Data> Parse(std::string_view text, std::string& error);
  static std::unique_ptr<Data> Load(const std::string& path, std::string& error);
  static Data Of(std::string text);
  static Data Of(double number);
  static Data Of(bool value);
};

struct Data::Member {
  std::string key;
  Data value;
};
