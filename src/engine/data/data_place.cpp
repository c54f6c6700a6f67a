#include "engine/data/data_place.h"

#include "engine/base/numbers.h"
#include "engine/data/data_files.h"
#include "engine/data/template_store.h"

namespace {
// The first map, this one or one within it, that fits.
const Data* firstMap(const Data& data, const auto& fits) {
  if (data.Is(Data::Kind::Map) && fits(data)) return &data;
  for (const auto& [key, member] : data.members)
    if (const Data* found = firstMap(member, fits)) return found;
  for (const Data& item : data.items)
    if (const Data* found = firstMap(item, fits)) return found;
  return nullptr;
}

const Data* firstValue(const Data& data, std::string_view key) {
  const Data* map = firstMap(data, [&](const Data& one) { return one.Find(key); });
  return map ? map->Find(key) : nullptr;
}

const Data& thingNamed(const Data& top, std::string_view name) {
  const Data* found = firstMap(top, [&](const Data& one) {
    const Data *own = one.Find("name"), *from = one.Find("from");
    return own ? own->text == name : from && from->text.ends_with(Str('/', name));
  });
  return found ? *found : top;
}
}  // namespace

DataPlace DataPlace::OfTemplate(std::string_view path) {
  return {TemplateStore::Get().FileOf(path), TemplateStore::Get().Description(path)};
}

DataPlace DataPlace::Entry(std::string_view list, size_t index) const {
  const Data* entries = Description ? firstValue(*Description, list) : nullptr;
  return {File, entries && index < entries->items.size() ? &entries->items[index] : Description};
}

void DataPlace::Demand(bool holds, std::string_view name, std::string_view field, std::string_view rule) const {
  if (holds) return;
  const Data* thing = Description ? &thingNamed(*Description, name) : nullptr;
  const Data* value = thing ? firstValue(*thing, field.substr(field.rfind('.') + 1)) : nullptr;
  DataFiles::Mistake(File, value ? value->line : thing ? thing->line : 0, Str(name, ": ", field, ": ", rule));
}
