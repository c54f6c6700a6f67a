#include "engine/data/data.h"

#include <fstream>
#include <nlohmann/json.hpp>
#include <sstream>

#include "engine/base/numbers.h"

const Data* Data::Find(std::string_view key) const {
  for (const auto& [name, value] : members)
    if (name == key) return &value;
  return nullptr;
}

std::string Data::Describe() const {
  switch (kind) {
    case Kind::None:
      return "nothing";
    case Kind::Bool:
      return truth ? "true" : "false";
    case Kind::Whole:
      return Str(whole);
    case Kind::Number:
      return Str("the number ", Numbers::Short(number, 6));
    case Kind::Text:
      return Str("the text \"", text.substr(0, 60), "\"");
    case Kind::List:
      return Str("a list of ", items.size());
    case Kind::Map:
      return "a { ... }";
  }
  return "";
}

Data Data::Of(std::string text) {
  Data d;
  d.kind = Kind::Text;
  d.text = std::move(text);
  return d;
}
Data Data::Of(double number) {
  Data d;
  d.kind = Kind::Number;
  d.number = number;
  return d;
}
Data Data::Of(bool value) {
  Data d;
  d.kind = Kind::Bool;
  d.truth = value;
  return d;
}

namespace {
// Walks over a text and counts its lines, so that every value knows where it stands.
struct LineCounter {
  using difference_type = std::ptrdiff_t;
  using value_type = char;
  using pointer = const char*;
  using reference = const char&;
  using iterator_category = std::input_iterator_tag;
  const char* at = nullptr;
  int* line = nullptr;
  reference operator*() const { return *at; }
  LineCounter& operator++() {
    if (*at == '\n') ++*line;
    ++at;
    return *this;
  }
  LineCounter operator++(int) {
    LineCounter old = *this;
    ++*this;
    return old;
  }
  bool operator==(const LineCounter& o) const { return at == o.at; }
  bool operator!=(const LineCounter& o) const { return at != o.at; }
};

class Builder : public nlohmann::json_sax<nlohmann::json> {
 public:
  Builder(const int& line, std::string& error) : line_(line), error_(error) {}
  Data result;

  bool null() override { return add({}); }
  bool boolean(bool value) override { return add(Data::Of(value)); }
  bool number_integer(number_integer_t value) override { return addWhole(value); }
  bool number_unsigned(number_unsigned_t value) override { return addWhole(static_cast<int64_t>(value)); }
  bool number_float(number_float_t value, const string_t&) override { return add(Data::Of(value)); }
  bool string(string_t& value) override { return add(Data::Of(std::move(value))); }
  bool binary(binary_t&) override { return false; }
  bool start_object(std::size_t) override { return open(Data::Kind::Map); }
  bool start_array(std::size_t) override { return open(Data::Kind::List); }
  bool end_object() override { return close(); }
  bool end_array() override { return close(); }
  bool key(string_t& name) override {
    if (open_.back()->Find(name)) {
      error_ = Str("line ", line_, ": \"", name, "\" stands there twice");
      return false;
    }
    open_.back()->members.push_back({std::move(name), {}});
    return true;
  }
  bool parse_error(std::size_t, const std::string&, const nlohmann::detail::exception& e) override {
    std::string why = e.what();
    if (size_t at = why.find("syntax error"); at != why.npos) why = why.substr(at);
    error_ = Str("line ", line_, ": ", why, usualReason(why));
    return false;
  }

 private:
  static std::string_view usualReason(std::string_view why) {
    const auto says = [&](std::string_view words) { return why.find(words) != why.npos; };
    if (says("unexpected end of input") || says("array - unexpected '}'") || says("array - unexpected ':'") ||
        says("object - unexpected ']'") || says("key - unexpected '{'"))
      return ". A bracket that isn't closed?";
    if (says("expected end of input")) return ". A bracket too many?";
    if (says("key - unexpected") || says("value - unexpected ']'") || says("value - unexpected ','"))
      return ". A comma too many?";
    return says("object - unexpected") || says("array - unexpected") ? ". No comma before it?" : "";
  }

  bool addWhole(int64_t value) {
    Data d;
    d.kind = Data::Kind::Whole;
    d.whole = value;
    d.number = static_cast<double>(value);
    return add(std::move(d));
  }
  Data* put(Data&& d) {
    d.line = line_;
    if (open_.empty()) return &(result = std::move(d));
    Data& holder = *open_.back();
    if (holder.Is(Data::Kind::Map)) return &(holder.members.back().value = std::move(d));
    holder.items.push_back(std::move(d));
    return &holder.items.back();
  }
  bool add(Data&& d) {
    put(std::move(d));
    return true;
  }
  bool open(Data::Kind kind) {
    constexpr size_t kDeepest = 200;
    if (open_.size() >= kDeepest) {
      error_ = Str("line ", line_, ": nested more than ", kDeepest, " deep");
      return false;
    }
    Data d;
    d.kind = kind;
    open_.push_back(put(std::move(d)));
    return true;
  }
  bool close() {
    open_.back()->items.shrink_to_fit();  // templates and scenes are kept for the whole game
    open_.back()->members.shrink_to_fit();
    open_.pop_back();
    return true;
  }

  const int& line_;
  std::string& error_;
  std::vector<Data*> open_;  // a holder doesn't grow while something in it is open, so these stay good
};
}  // namespace

std::unique_ptr<Data> Data::Parse(std::string_view text, std::string& error) {
  int line = 1;
  error.clear();
  Builder builder(line, error);
  LineCounter begin{text.data(), &line}, end{text.data() + text.size(), &line};
  if (!nlohmann::json::sax_parse(begin, end, &builder, nlohmann::json::input_format_t::json, true, true)) {
    if (error.empty()) error = Str("line ", line, ": not readable");
    return nullptr;
  }
  return std::make_unique<Data>(std::move(builder.result));
}

std::unique_ptr<Data> Data::Load(const std::string& path, std::string& error) {
  std::ifstream file(path, std::ios::binary);
  if (!file) {
    error = "can't be opened";
    return nullptr;
  }
  std::stringstream text;
  text << file.rdbuf();
  return Parse(text.str(), error);
}
