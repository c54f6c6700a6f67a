#include "engine/data/value.h"

#include <algorithm>

#include "engine/base/numbers.h"
#include "engine/base/texts.h"

// In tables every cell is a text; `loose` ones may stand for a number or a truth.
static const Data* loosened(const Data& d, Data& room) {
  if (!d.loose || !d.Is(Data::Kind::Text)) return &d;
  if (auto truth = Numbers::ParseBool(d.text)) {
    room = Data::Of(*truth);
  } else if (auto whole = Numbers::ParseInt64(d.text)) {
    room.kind = Data::Kind::Whole;
    room.whole = *whole;
    room.number = static_cast<double>(*whole);
  } else if (auto number = Numbers::ParseDouble(d.text)) {
    room = Data::Of(*number);
  } else {
    return &d;
  }
  return &room;
}

void ReadBool(bool& into, const Data& given, Reading& reading) {
  Data room;
  const Data& d = *loosened(given, room);
  if (d.Is(Data::Kind::Bool))
    into = d.truth;
  else if (given.loose && d.Is(Data::Kind::Whole) && (d.whole == 0 || d.whole == 1))
    into = d.whole == 1;
  else
    reading.Fail(given, "true or false");
}

void ReadWhole(int64_t& into, const Data& given, Reading& reading, int64_t least, int64_t most) {
  Data room;
  const Data& d = *loosened(given, room);
  if (!d.Is(Data::Kind::Whole))
    reading.Fail(given, "a whole number");
  else if (d.whole < least || d.whole > most)
    reading.Fail(given, Str("a whole number from ", least, " to ", most));
  else
    into = d.whole;
}

void ReadNumber(double& into, const Data& given, Reading& reading) {
  Data room;
  const Data& d = *loosened(given, room);
  if (d.Is(Data::Kind::Whole) || d.Is(Data::Kind::Number))
    into = d.number;
  else
    reading.Fail(given, "a number");
}

void ReadText(std::string& into, const Data& d, Reading& reading) {
  if (d.Is(Data::Kind::Text))
    into = d.text;
  else
    reading.Fail(d, "a text");
}

bool ReadNumbers(float* into, int least, int most, const Data& d, Reading& reading, const char* expected) {
  int count = static_cast<int>(d.items.size());
  bool fits =
      d.Is(Data::Kind::List) && count >= least && count <= most &&
      std::ranges::all_of(d.items, [](const Data& i) { return i.Is(Data::Kind::Whole) || i.Is(Data::Kind::Number); });
  if (!fits) {
    reading.Fail(d, expected);
    return false;
  }
  for (int i = 0; i < count; ++i) into[i] = static_cast<float>(d.items[static_cast<size_t>(i)].number);
  return true;
}

void ValueOf<Color>::read(Color& into, const Data& d, Reading& reading) {
  std::optional<Color> color = d.Is(Data::Kind::Text) ? Color::Parse(d.text) : std::nullopt;
  if (color)
    into = *color;
  else
    reading.Fail(d, "a colour: \"#rrggbb\", \"#rrggbbaa\" or a name");
}

void Adoption::Adopt(AnyRef& ref) const {
  if (auto found = copies.find(ref.Target()); found != copies.end()) ref = AnyRef(found->second);
}

void FieldList::Add(const char* name, size_t offset, const ValueKind& kind) {
  entries.push_back({name, offset, &kind});
}
const FieldEntry* FieldList::Find(std::string_view name) const {
  for (const FieldEntry& entry : entries)
    if (entry.name == name) return &entry;
  return nullptr;
}

void FieldList::Read(void* holder, const Data& map, Reading& reading) const {
  if (!map.Is(Data::Kind::Map)) return reading.Fail(map, Str("a { ... } with the fields of ", record));
  for (const auto& [name, value] : map.members) {
    const FieldEntry* field = Find(name);
    if (field)
      field->kind->read(field->In(holder), value, reading);
    else
      reading.Fail(value, Str("a field of ", record.empty() ? "a described record" : record, ", but there is no \"",
                              name, "\""));
  }
}

void FieldList::Adopt(void* holder, const Adoption& adoption) const {
  for (const FieldEntry& field : entries)
    if (field.kind->adopt) field.kind->adopt(field.In(holder), adoption);
}

static const int64_t* valueNamed(const EnumNames& names, std::string_view name) {
  for (const auto& [known, value] : names.names)
    if (known == name) return &value;
  return nullptr;
}

bool EnumNames::Read(const Data& d, int64_t& value) const {
  if (d.Is(Data::Kind::Whole)) {
    value = d.whole;
    return flags || !Name(d.whole).empty();
  }
  if (!d.Is(Data::Kind::Text)) return false;
  if (const int64_t* one = valueNamed(*this, d.text)) {
    value = *one;
    return true;
  }
  if (auto number = d.loose ? Numbers::ParseInt64(d.text) : std::nullopt) {
    value = *number;
    return flags || !Name(*number).empty();
  }
  if (!flags) return false;
  int64_t all = 0;
  for (const std::string& part : Texts::Split(d.text, '|')) {
    const int64_t* one = valueNamed(*this, Texts::Trim(part));
    if (!one) return false;
    all |= *one;
  }
  value = all;
  return true;
}
std::string EnumNames::List() const {
  std::string list;
  for (const auto& [name, value] : names) list += (list.empty() ? "" : ", ") + name;
  return list;
}
std::string EnumNames::Name(int64_t value) const {
  for (const auto& [name, known] : names)
    if (known == value) return name;
  return "";
}
