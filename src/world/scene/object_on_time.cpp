#include "world/scene/object_on_time.h"

#include <algorithm>

#include "core/clock/game_timer.h"
#include "core/ext/ext.h"
#include "core/quorvel.h"
#include "engine/objects/find.h"
#include "npcs/character/npc_character.h"
#include "npcs/registry/npc_manager.h"

RECORD(NPCTime) { FIELDS(NPCKey, Start, End, Days, Paused) }
RECORD(ObjectTime) { FIELDS(Obj, Start, End, Days) }
DESCRIBE(ObjectOnTime, Component) { FIELDS(TimeStay, TimeNotStay, TimeObjectStay) }
DESCRIBE(ObjectEnableOnTime, Component) { FIELDS(Objects, TimeStart, TimeEnd, Enabled) }

namespace {
bool isTalkingTo(std::string_view key) {
  const Ref<NPCCharacter> partner = Quorvel.CurrentTalkingTo ? Quorvel.CurrentTalkingTo->Get<NPCCharacter>() : nullptr;
  return partner && partner->NPCKey == key;
}

bool followsThePlayer(std::string_view key) { return Quorvel.npcManger && Quorvel.npcManger->IsFollowing(key); }
}  // namespace

bool Hours::HasHour() const {
  if (!Quorvel.timer) return false;
  const float hour = Quorvel.timer->WorldDate.deltaHour;
  return Start > End ? hour >= Start || hour <= End : Start <= hour && hour <= End;
}

bool Hours::AreNow() const { return HasHour() && (Days.empty() || Ext::Has(Days, Quorvel.timer->WorldDate.Day)); }

void ObjectOnTime::started() {
  people_ = Find::All<NPCCharacter>();
  if (!Quorvel.npcManger) return;
  for (const NPCOnTime& row : Quorvel.npcManger->NpcOnTime)
    if (row.Scene == Quorvel.SceneName()) TimeStay.push_back({{row.Start, row.End}, row.Key});
}

bool ObjectOnTime::IsOnTime(std::string_view key) const {
  const auto isHis = [&](const NPCTime& row) { return row.NPCKey == key; };
  return std::ranges::none_of(TimeStay, isHis) ||
         std::ranges::any_of(TimeStay, [&](const NPCTime& row) { return isHis(row) && row.HasHour(); });
}

void ObjectOnTime::SetPause(std::string_view key, bool pause) {
  const auto row = std::ranges::find(TimeStay, key, &NPCTime::NPCKey);
  if (row != TimeStay.end()) row->Paused = pause;
}

bool ObjectOnTime::isStayOnTime(std::string_view key) const {
  const auto holds = [&](const NPCTime& row) { return row.NPCKey == key && !row.Paused && row.AreNow(); };
  return isTalkingTo(key) || std::ranges::any_of(TimeStay, holds);
}

bool ObjectOnTime::isNotStayOnTime(std::string_view key) const {
  const auto holds = [&](const NPCTime& row) { return row.NPCKey == key && row.AreNow(); };
  return isTalkingTo(key) || std::ranges::none_of(TimeNotStay, holds);
}

void ObjectOnTime::show(std::string_view key, bool present) {
  for (const Ref<NPCCharacter>& npc : people_)
    if (npc && npc->NPCKey == key) npc->object().Show(present);
}

void ObjectOnTime::lateFrame() {
  for (const NPCTime& row : TimeStay)
    if (!row.Paused) show(row.NPCKey, isStayOnTime(row.NPCKey) || followsThePlayer(row.NPCKey));
  for (const NPCTime& row : TimeNotStay) show(row.NPCKey, isNotStayOnTime(row.NPCKey) && !followsThePlayer(row.NPCKey));
  for (const ObjectTime& row : TimeObjectStay) Show(row.Obj, row.AreNow());
}

void ObjectEnableOnTime::started() { ShowAll(Objects, false); }

void ObjectEnableOnTime::frame() {
  if (!Quorvel.timer) return;
  const float hour = Quorvel.timer->WorldDate.deltaHour;
  const bool within = TimeStart > TimeEnd ? hour > TimeStart || hour < TimeEnd : TimeStart < hour && hour < TimeEnd;
  ShowAll(Objects, within == Enabled);
}
