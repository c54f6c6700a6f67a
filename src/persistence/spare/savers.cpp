#include "persistence/spare/savers.h"

#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "engine/base/log.h"
#include "npcs/character/npc_character.h"

DESCRIBE(SaveHP, Component) {
  FIELDS(Suffix, NPC)
  METHODS(ApplyOnSaveGame)
}
RECORD(NeedSaveObjects) { FIELDS(Target, Method) }
DESCRIBE(NeedSaveObject, Component) {
  FIELDS(ObjectForSave)
  METHODS(ApplyOnSaveGame)
}

void SaveHP::enabled() { Run(load()); }

Routine SaveHP::load() {
  co_await EndOfFrame();
  if (!NPC || Suffix.empty() || !Quorvel.playerManager) co_return;
  usedSuffix_ = Suffix + Quorvel.PlayerUID();
  if (!SaveTool::HasKey(usedSuffix_)) co_return;
  std::string health = SaveTool::GetString(usedSuffix_);
  Log::Info("Load HP <color=#3dfc03>", health, "</color>  From <color=grey>", usedSuffix_, "</color>");
  NPC->HealthPoint = Numbers::FloatOr0(health);
}

void SaveHP::ApplyOnSaveGame() {
  if (!NPC || usedSuffix_.empty()) return;
  SaveTool::SetString(usedSuffix_, Numbers::Shortest(NPC->HealthPoint));
  Log::Info("Save HP <color=#3dfc03>", NPC->HealthPoint, "</color> From <color=grey>", usedSuffix_, "</color>");
}

void NeedSaveObject::ApplyOnSaveGame() {
  for (const NeedSaveObjects& call : ObjectForSave)
    if (call.Target) call.Target->SendDown(call.Method);
}
