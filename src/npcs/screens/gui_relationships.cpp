#include "npcs/screens/gui_relationships.h"

#include <algorithm>

#include "core/game_data.h"
#include "core/quorvel.h"
#include "engine/ui/controls.h"
#include "engine/ui/rows.h"
#include "hud/widgets/value_bar.h"
#include "npcs/registry/npc_manager.h"
#include "npcs/relationships/relationship_manager.h"

DESCRIBE(GUIRelationshipInstance, Component) {
  FIELDS(Icon, Heart, Name, Level, RestoreButton, Timeoff)
  METHODS(Restore)
}
DESCRIBE(GUIRelationshipLoader, Component) { FIELDS(Scroll, Instance, Canvas, Nobody, Spacing) }

namespace {
bool canBeSentHome(const RelationShip& record) {
  constexpr std::pair<const char*, int> kFromLevel[] = {{"GREAN", 3}, {"BEAR", 4}, {"JAY", 7}, {"CHIN", 7}};
  for (const auto& [key, level] : kFromLevel)
    if (record.NPCKey == key) return record.Level >= level && Quorvel.npcManger->IsInFollowing(key);
  return false;
}

std::string whereabouts(std::string_view key) {
  std::string place;
  for (const NPCFollower& record : Quorvel.npcManger->FollowerList)
    if (record.NPCKey == key && Quorvel.gameData)
      place = Str("<color=grey>:", Quorvel.gameData->GetSceneName(record.SceneStay), "</color>");
  return place;
}
}  // namespace

void GUIRelationshipInstance::Setup(const std::string& key) {
  UsedKey = key;
  const NPC* person = Quorvel.npcManger ? Quorvel.npcManger->GetNPCData(key) : nullptr;
  if (!person) return;
  if (Icon) Icon->Shown = person->Icon;
  showCloseness(*person);
  SetText(Name, Tr(person->NameENG, person->Name) + whereabouts(key));
  frame();
}

void GUIRelationshipInstance::showCloseness(const NPC& person) {
  const Ref<RelationshipManager> friends = Quorvel.relationshipManager;
  RelationShip* record = friends ? friends->GetRelationship(UsedKey) : nullptr;
  if (!record) return;
  record->LevelMax = person.MaxRelationShip;
  record->Level = std::min(record->Level, record->LevelMax);
  Show(RestoreButton, canBeSentHome(*record));
  if (Heart) Heart->SetBar(static_cast<float>(record->Level), 10);
  const RelationPreset* preset = friends->GetPreset(UsedKey);
  if (!preset) return;
  SetText(Level, Quorvel.Cheated ? Str(preset->Name, ":", record->Level, "/", record->LevelMax, " (", record->Exp, "/",
                                       record->ExpMax, ")")
                                 : Tr(preset->NameENG, preset->Name));
}

void GUIRelationshipInstance::Restore() {
  if (Quorvel.npcManger) {
    Quorvel.npcManger->SetStay(UsedKey, "myhouse", "");
    Quorvel.npcManger->clearNPCfollowing();  // or the figure would still come along
  }
  Setup(std::string(UsedKey));
  Quorvel.PlayButtonSound();
}

void GUIRelationshipInstance::frame() {
  if (Quorvel.npcManger) Show(Timeoff, !Quorvel.npcManger->IsNPCInTime(UsedKey));
}

void GUIRelationshipLoader::enabled() {
  if (Quorvel.relationshipManager) Quorvel.relationshipManager->SortRelationshipMaxFirst();
  LoadRelation();
}

void GUIRelationshipLoader::LoadRelation() {
  Clear();
  if (!Quorvel.relationshipManager || !Canvas) return;
  for (const RelationShip& record : Quorvel.relationshipManager->Relationships) AddRelationList(record);
  Show(Nobody, raw == 0);
}

void GUIRelationshipLoader::Clear() {
  Rows::Clear(Canvas);
  raw = 0;
}

void GUIRelationshipLoader::AddRelationList(const RelationShip& record) {
  if (record.IsPet) return;
  if (Ref<GUIRelationshipInstance> row = Rows::Add(Canvas, Instance)) row->Setup(record.NPCKey);
  Rows::Arrange(Canvas, {.gap = Spacing});
  ++raw;
}
