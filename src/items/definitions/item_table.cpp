#include <algorithm>
#include <optional>
#include <span>

#include "core/ext/record.h"
#include "engine/base/chance.h"
#include "engine/base/log.h"
#include "engine/base/texts.h"
#include "engine/net/web.h"
#include "engine/storage/save_store.h"
#include "items/definitions/item_data.h"
#include "items/item_manager.h"

// For developers: texts and values of items can be kept in a table on the maker's web service, and tried in the running
// game. Nothing of it is stored here.

void ItemManager::LoadItemAll() { Run(RequestItem(tableUrl())); }

std::string ItemManager::tableUrl() {
  const std::string host = Storage::Setting("webHost");
  return host.empty() ? "" : Str(host, "/quorvel/getitem.php?rand=", Chance::Whole(0, 1000));
}

Routine ItemManager::RequestItem(std::string url) {
  if (url.empty()) co_return;
  const WebAnswer answer = co_await Web::Get(url);
  applyTable(answer.body);
}

// Tells which items the table lacks.
Routine ItemManager::CheckData(std::string url) {
  if (url.empty()) co_return;
  const WebAnswer answer = co_await Web::Get(url);
  std::vector<CheckerStruct> known;
  for (const Record& record : Record::AllIn(answer.body, '&', '*', 5)) known.push_back({record.Text(4)});
  for (const Ref<ItemData>& item : Items)
    if (item && item->Type != EquipType::Skill &&
        std::ranges::count(known, item->ItemKey, &CheckerStruct::ItemKey) == 0)
      Log::Info("This item still no have ", item->Name, ":", item->ItemKey);
}

std::string ItemManager::convertText(const std::string& text) { return Texts::Replace(text, "<c>", "'"); }

namespace {
// The kinds that the table knows by name.
std::optional<EquipType> kindOf(const std::string& name) {
  if (name.empty()) return EquipType::Loot;
  for (int kind = 0; kind <= static_cast<int>(EquipType::Bike); ++kind)
    if (NameOf(static_cast<EquipType>(kind)) == name) return static_cast<EquipType>(kind);
  return std::nullopt;
}

void applyStats(ItemData& item, const Record& values) {
  if (values.Size() < 11) return;
  ItemEquipData& mod = item.Mod;
  mod.Damage = values.Int(0);
  mod.Defend = values.Int(1);
  item.Type = kindOf(values.Text(2)).value_or(item.Type);
  mod.HP = values.Int(3);
  mod.Energy = values.Float(4);
  mod.Food = values.Float(5);
  mod.Infected = values.Float(6);
  mod.STRRequired = values.Int(7);
  mod.AGIRequired = values.Int(8);
  mod.INTRequired = values.Int(9);
  mod.LevelRequired = values.Int(10);
  float* const more[] = {&mod.AtkSpeed, &mod.MoveSpeed, &mod.SickPrevent, &item.SpaceUsed, &mod.SpacePlus};
  for (size_t i = 0; i < std::size(more) && 11 + i < values.Size(); ++i) *more[i] = values.Float(11 + i);
}
}  // namespace

// A record:  - * names * descriptions * price * key * stats * meat * festival &
void ItemManager::applyTable(const std::string& table) {
  for (const Record& record : Record::AllIn(table, '&', '*', 8)) {
    const Ref<ItemData> item = GetItemDataByItemKey(record.Text(4));
    if (!item) continue;
    const std::vector<std::string> names = Texts::Split(record.Text(1), '^'),
                                   stories = Texts::Split(record.Text(2), '^');
    if (names.size() >= 2 && stories.size() >= 2) {
      item->Name = convertText(names[0]);
      item->NameENG = convertText(names[1]);
      item->Description = convertText(stories[0]);
      item->DescriptionENG = convertText(stories[1]);
      item->Price = record.Int(3);
    }
    applyStats(*item, Record(record.Text(5), '|'));
    item->IsMeat = record.Text(6) == "1";
    item->IsJay = record.Text(7) == "1";
  }
}

// The text from which the table is filled.
std::string ItemManager::UploadItem(int32_t start, int32_t stop) const {
  std::string text;
  for (size_t i = static_cast<size_t>(std::max(0, start)); i < Items.size() && static_cast<int32_t>(i) < stop; ++i) {
    const Ref<ItemData> item = Items[i];
    if (!item || item->Type == EquipType::Skill) continue;
    const ItemEquipData& mod = item->Mod;
    mod.ApplyIDToObject(item->ItemKey);
    text += Str(item->ItemKey, '*', item->Name, '^', item->NameENG, '*', item->Price, '*', item->Description, '^',
                item->DescriptionENG, '*', item->ItemKey, '*', mod.Damage, '|', mod.Defend, '|', NameOf(item->Type),
                '|', mod.HP);
    for (const float value : {mod.Energy, mod.Food, mod.Infected}) text += "|" + Numbers::Shortest(value);
    for (const int32_t value : {mod.STRRequired, mod.AGIRequired, mod.INTRequired, mod.LevelRequired})
      text += Str('|', value);
    for (const float value : {mod.AtkSpeed, mod.MoveSpeed, mod.SickPrevent, item->SpaceUsed, mod.SpacePlus})
      text += "|" + Numbers::Shortest(value);
    text += "&";
  }
  return text;
}
