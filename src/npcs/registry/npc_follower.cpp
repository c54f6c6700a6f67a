#include "npcs/registry/npc_follower.h"

#include <algorithm>

#include "core/ext/record.h"
#include "engine/base/log.h"
#include "engine/base/texts.h"

namespace {
// The fields of a stored record, in their order. Writing and reading both walk this list.
template <class Visit>
void eachStoredField(auto& r, Visit visit) {
  const auto all = [&](auto&... fields) { (visit(fields), ...); };
  all(r.UID, r.NPCKey, r.SceneStay, r.SceneKey, r.Name, r.GameTimeTmp, r.HP, r.AgeCount, r.IsSicked, r.UntilGameTime,
      r.HungryCount, r.HungryCountMax, r.EatNum, r.HungryEat, r.HungryEatMax, r.SpawnResTime, r.SpawnResTimeMax,
      r.IsSpawned, r.FoodTag, r.NewAgeTime, r.NewAgeTimeMax, r.HasNext, r.CanSpawnRes, r.CanAutoSpawnRes, r.CanFarm,
      r.FoodAround);
}

// A pet's name is whatever the player typed.
std::string fieldText(std::string text) {
  std::erase_if(text, [](unsigned char c) { return c < ' ' || c == ',' || c == '&' || c == '|' || c == '*'; });
  return text;
}
std::string fieldText(const std::vector<std::string>& tags) {
  std::string text;
  for (const std::string& tag : tags)
    if (!tag.empty()) text += fieldText(tag) + '|';
  return text;
}
std::string fieldText(const auto& value) { return Str(value); }

void readField(const Record& from, size_t field, std::string& to) { to = from.Text(field); }
void readField(const Record& from, size_t field, std::vector<std::string>& to) {
  to = Texts::Split(from.Text(field), '|');
}
void readField(const Record& from, size_t field, bool& to) {
  to = Numbers::ParseBool(from.Text(field)).value_or(false);
}
void readField(const Record& from, size_t field, int& to) { to = from.Int(field); }
void readField(const Record& from, size_t field, int64_t& to) { to = from.Time(field); }
void readField(const Record& from, size_t field, float& to) { to = from.Float(field); }
}  // namespace

std::string NPCFollower::Text() const {
  std::vector<std::string> fields;
  eachStoredField(*this, [&](const auto& field) { fields.push_back(fieldText(field)); });
  return Texts::Join(fields, ",");
}

NPCFollower NPCFollower::FromText(std::string_view text) {
  const Record fields(text);
  NPCFollower record;
  size_t next = 0;
  eachStoredField(record, [&](auto& field) {
    if (next < fields.Size()) readField(fields, next, field);
    ++next;
  });
  if (fields.Size() < next) Log::Info("The record of the follower \"", record.NPCKey, "\" is short");
  return record;
}
