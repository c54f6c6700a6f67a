#include "world/building/removal_guards.h"

#include <algorithm>

#include "characters/damage/damage_manager.h"
#include "core/ext/effects.h"
#include "core/ext/ext.h"
#include "core/ext/record.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "core/travel/scene_loader.h"
#include "engine/base/log.h"
#include "engine/objects/find.h"
#include "npcs/registry/npc_manager.h"
#include "persistence/game_save.h"
#include "world/interaction/interactive_options.h"
#include "world/interaction/teleport_on_press.h"

DESCRIBE(RemovalGuard, Component) {
  FIELDS(Teleport)
  METHODS(OnGetOption)
}
DESCRIBE(PreventDestroy, RemovalGuard) { FIELDS(optionList) }
DESCRIBE(PreventDestroyBuilder, RemovalGuard) { FIELDS(DestroyTrigger) }
DESCRIBE(ForBuildedObject, Component) {}

void RemovalGuard::lookInside() {
  if (!Teleport) Teleport = Get<TeleportOnPress>();
  if (Teleport) {
    SceneName = Teleport->EnterScene;
    SceneKey = Teleport->EnterSceneKey;
  }
  keep = holdsItems() || holdsFollowers() || holdsBike();
}

bool RemovalGuard::holdsItems() const {
  const std::string key = Str("ITEMDROP_", SceneName, '_', SceneKey, '_', Quorvel.PlayerUID());
  const size_t count = Ext::ReadList(SaveTool::GetString(key), '&').size();
  if (count > 0) Log::Info("Has <color=yellow>Item</color> x", count);
  return count > 0;
}

bool RemovalGuard::holdsFollowers() const {
  return Quorvel.npcManger && std::ranges::any_of(Quorvel.npcManger->FollowerList, [this](const NPCFollower& follower) {
           const bool staysHere = follower.SceneStay == SceneName && follower.SceneKey == SceneKey;
           if (staysHere) Log::Info("NPC ", follower.NPCKey, " in ", SceneName);
           return staysHere;
         });
}

bool RemovalGuard::holdsBike() const {
  constexpr size_t kWithSceneKey = 7;  // older records don't tell which of the scenes it is in
  for (const Record& record :
       Record::AllIn(SaveTool::GetString("Bike_" + Quorvel.PlayerUID()), '&', '|', kWithSceneKey)) {
    const auto bike = record.As<BikeSaved>();
    if (bike.SceneStay != SceneName || bike.SceneKey != SceneKey) continue;
    Log::Info("Have <color=yellow>Bike</color> in ", SceneName);
    return true;
  }
  return false;
}

void RemovalGuard::OnGetOption() const {
  if (keep) Notice("Empty it first to take it down", "ข้างในยังไม่ว่าง รื้อไม่ได้นะ", GameIcon(&GameData::WarningIcon), "kept");
}

Routine PreventDestroy::lookLater() {
  keep = true;
  co_await EndOfFrame();
  lookInside();
}

void PreventDestroy::frame() {
  if (!optionList) return;
  optionList->ShowMethod("DestroyMe", !keep);
  if (const Ref<DamageManager> health = Get<DamageManager>()) {
    health->Immortal = keep;
    if (keep) health->HealthPoint = health->HealthPointMax;
  }
}

void PreventDestroyBuilder::frame() {
  if (!DestroyTrigger) return;
  keep = keep || holdsFollowers();
  DestroyTrigger->Show(!keep);
}

void ForBuildedObject::started() {
  TeleportList = Find::All<TeleportOnPress>();
  if (!TeleportList.empty() && Quorvel.sceneLoader) SceneKey = Quorvel.sceneLoader->SceneKey;
  frame();
}

void ForBuildedObject::frame() {
  for (const Ref<TeleportOnPress>& door : TeleportList)
    if (door) door->EnterSceneKey = SceneKey;
}
