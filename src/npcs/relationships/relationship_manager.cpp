#include "npcs/relationships/relationship_manager.h"

#include <algorithm>

#include "core/ext/later.h"
#include "core/ext/record.h"
#include "core/quorvel.h"
#include "npcs/character/brides.h"
#include "npcs/character/npc_character.h"
#include "npcs/registry/npc_manager.h"

RECORD(RelationPreset) { FIELDS(Name, NameENG, Level) }
DESCRIBE(RelationshipManager, Component) { FIELDS(LevelExpMult, Presets, PresetsPet) }

namespace {
constexpr int kFriendLevelMax = 4, kBrideLevelMax = 6, kSpouseLevelMax = 10;
constexpr int kHighestLevel = 1000;  // far beyond what play reaches: it bounds what a forged save can ask for

// A bride can grow closer than a friend, and a spouse closer still.
void applyBrideMaximum(RelationShip& record) {
  const Bride* bride = Bride::Of(record.NPCKey);
  if (!bride) return;
  record.LevelMax = bride->IsWed() ? kSpouseLevelMax : kBrideLevelMax;
  if (NPC* row = Quorvel.npcManger ? Quorvel.npcManger->GetNPCData(record.NPCKey) : nullptr)
    row->MaxRelationShip = record.LevelMax;
}

std::string changeNotice(float exp) {
  return Str(Tr("Relationship", "ความสัมพันธ์"), " <color=", exp > 0 ? "#fc5dc7> +" : "#e30000> ", exp, "</color>");
}
}  // namespace

RelationShip* RelationshipManager::GetRelationship(std::string_view key) {
  const auto found = std::ranges::find(Relationships, key, &RelationShip::NPCKey);
  return found == Relationships.end() ? nullptr : &*found;
}

int RelationshipManager::GetRelationLevel(std::string_view key) const {
  const auto found = std::ranges::find(Relationships, key, &RelationShip::NPCKey);
  return found == Relationships.end() ? -1 : found->Level;
}

bool RelationshipManager::IsRelationExist(std::string_view key) const {
  return std::ranges::find(Relationships, key, &RelationShip::NPCKey) != Relationships.end();
}

const RelationPreset* RelationshipManager::GetPreset(std::string_view key) {
  const RelationShip* record = GetRelationship(key);
  if (!record) return nullptr;
  const std::vector<RelationPreset>& presets = record->IsPet ? PresetsPet : Presets;
  if (presets.empty()) return nullptr;
  const auto found = std::ranges::find(presets, record->Level, &RelationPreset::Level);
  return found == presets.end() ? &presets.back() : &*found;
}

std::string RelationshipManager::GetLevelName(int level) const {
  const auto found = std::ranges::find(Presets, level, &RelationPreset::Level);
  return found == Presets.end() ? "" : Tr(found->NameENG, found->Name);
}

void RelationshipManager::SortRelationshipMaxFirst() { std::ranges::stable_sort(Relationships, SortByScore); }

// Who appears in several forms is one friend. Dan's last form takes over what the first had.
std::string RelationshipManager::storedKey(std::string_view key) {
  if (key == "GENB") return "GEN";
  if (key == "SUNDANB") return "SUNDAN";
  if (key == "SUNDANM") changeKey("SUNDAN", "SUNDANM");
  return std::string(key);
}

void RelationshipManager::changeKey(std::string_view targetKey, std::string_view changeTo) {
  if (RelationShip* record = GetRelationship(targetKey)) record->NPCKey = changeTo;
}

void RelationshipManager::setLevel(RelationShip& record, int level) const {
  record.Level = level;
  record.ExpMax = LevelExpMult * static_cast<float>(level);
}

void RelationshipManager::AddRelationShip(Ref<NPCCharacter> npc, float exp, bool show) {
  if (!npc) return;
  SetMaximumRelationship();
  const std::string key = storedKey(npc->NPCKey);
  const bool isPet = key == "POKE";
  if (RelationShip* record = GetRelationship(key); !record) {
    Relationships.push_back({.NPCKey = key, .Exp = exp, .ExpMax = LevelExpMult, .IsPet = isPet});
  } else if (record->Level < record->LevelMax) {
    record->IsPet = isPet;
    record->Exp += exp;
  }
  if (show && exp != 0) {
    Run(Later(0.3f, [key, exp, icon = npc->Icon] {
      Quorvel.AddActionText(changeNotice(exp), icon, key + Quorvel.GetUniqueID(), 3, false);
    }));
  }
  UpdateExp();
}

void RelationshipManager::SetRelationShip(std::string_view key, int level) {
  SetRelationShipNoOver(key, level);
  setLevel(*GetRelationship(storedKey(key)), level);
}

void RelationshipManager::SetRelationShipNoOver(std::string_view key, int level) {
  const std::string stored = storedKey(key);
  if (IsRelationExist(stored)) return;
  Relationships.push_back({.NPCKey = stored, .LevelMax = kSpouseLevelMax});
  setLevel(Relationships.back(), level);
}

void RelationshipManager::SetMaximumRelationship() {
  for (RelationShip& record : Relationships) {
    record.LevelMax = kFriendLevelMax;
    applyBrideMaximum(record);
  }
}

void RelationshipManager::UpdateExp() {
  std::vector<std::string> offended;
  for (RelationShip& record : Relationships) {
    if (record.Exp < 0) {
      setLevel(record, std::max(record.Level - 1, 0));
      record.Exp = 0;
      offended.push_back(record.NPCKey);
    }
    if (record.Level >= record.LevelMax) continue;
    while (record.Exp >= record.ExpMax && record.Level < kHighestLevel) {
      record.Exp -= record.ExpMax;
      setLevel(record, record.Level + 1);
    }
  }
  for (const std::string& key : offended)
    if (Ref<NPCCharacter> npc = NPCManager::FindSceneNPCByNPCKey(key)) npc->object().SendUpward("RelationDown");
}

std::string RelationshipManager::GetRelationshipData() const {
  std::string text;
  for (const RelationShip& r : Relationships)
    text += Str(r.NPCKey, ",", r.Level, ",", r.Exp, ",", r.ExpMax, ",", r.LevelMax, ",", r.IsPet ? 1 : 0, "&");
  return text;
}

void RelationshipManager::LoadRelationShip(const std::string& source) {
  Relationships.clear();
  for (const Record& record : Record::AllIn(source, '&', ',')) {
    const std::string key = record.Text(0) == "SUNDAN" && alreadyHas("SUNDANM") ? "SUNDANM" : storedKey(record.Text(0));
    if (alreadyHas(key)) continue;
    Relationships.push_back({.NPCKey = key,
                             .Level = std::clamp(record.Int(1), 0, kHighestLevel),
                             .LevelMax = record.Int(4),
                             .Exp = record.Float(2),
                             .ExpMax = record.Float(3),
                             .IsPet = record.Text(5) == "1"});
    applyBrideMaximum(Relationships.back());
  }
}
