#include "items/pickups/drop_on_dead.h"

#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/ext/ext.h"
#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "engine/base/chance.h"
#include "engine/drawing/sprite.h"
#include "engine/objects/find.h"
#include "hud/feedback/emotion_manager.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/item_manager.h"
#include "npcs/character/npc_character.h"
#include "quests/log/player_quests_manager.h"

DESCRIBE(DropOnDead, Component) {
  FIELDS(IsEnable, ItemDrops, ItemsDrop, ActionDrops, Effect, EffectLifeTime, ItemLifeTime, FarmPet, ForceSaveAfterDead,
         ToPlayer, CanDirectlyPick, PopForce, DropOffset, AimOffset, CreateAim, OwnerGameObject, OwnerRenderer)
  METHODS(OnDead, IsWontDrop, DropItem)
}
DESCRIBE(EnableOnDead, Component) {
  FIELDS(Obj, MustSet)
  METHODS(OnDead)
}
DESCRIBE(EnableOnDeadKey, Component) { FIELDS(Objects, Key, NPCKeyClear, Enable, ClearDelay) }

void DropOnDead::enabled() {
  if (!OwnerGameObject) OwnerGameObject = object();
  if (CreateAim) ItemsDrop = ItemKeysOf(ItemDrops);
  object().SendUpward("ApplyItemDrop", ItemsDrop);
}

void DropOnDead::started() { PopForce = {std::clamp(PopForce.x, -5.0f, 5.0f), std::clamp(PopForce.y, -5.0f, 5.0f)}; }

void DropOnDead::frame() {
  if (!CreateAim || !OwnerGameObject || !Quorvel.playerQuest) return;
  const bool drawn = !OwnerRenderer || OwnerRenderer->IsActiveAndEnabled();
  aimMe.Show(*OwnerGameObject, drawn && Quorvel.playerQuest->IsItemKeysNeeded(ItemsDrop), AimOffset);
}

void DropOnDead::OnDead() {
  if (!IsEnable) return;
  SpawnEffect(Effect, object().Position(), EffectLifeTime);
  for (const std::string& action : ActionDrops) object().SendUpward(action);
  DropItem();
  if (ForceSaveAfterDead && Quorvel.playerManager) Quorvel.playerManager->SaveGame();
}

void DropOnDead::IsWontDrop() {
  IsEnable = false;
  if (Quorvel.IsGod)
    Log::Info("<color=#3dfc03>", object().Name(),
              "</color><color=red> Remove by underground hitted, cannot drop any item</color>");
}

void DropOnDead::DropItem() {
  if (!IsEnable || !Quorvel.itemManager) return;
  for (const ::DropItem& row : ItemDrops) {
    if (!row.Item || !row.Passes() || isSpent(row)) continue;
    const int count = row.Count();
    for (int left = doubles() ? count * 2 : count; left > 0; --left) throwOut(row);
  }
}

// Asking spends it.
bool DropOnDead::isSpent(const ::DropItem& row) const {
  if (!row.DropJustOne || !Quorvel.Player()) return false;
  std::vector<std::string>& dropped = Quorvel.itemManager->SaveItemKeyForOneDrop;
  const bool spent = Ext::Has(dropped, row.Item->ItemKey);
  if (spent) Log::Info("<color=red>Already Dropped!</color>");
  Ext::AddOnce(dropped, row.Item->ItemKey);
  return spent;
}

bool DropOnDead::doubles() const {
  const Ref<CharacterInventory> bag = FarmPet && Quorvel.Player() ? Quorvel.Player()->Inventory : nullptr;
  if (!bag || !bag->IsSkillReady("MAG_5") || !bag->UseSkill("MAG_5")) return false;
  if (Quorvel.HasFX && Quorvel.emotion)
    Quorvel.emotion->SpawnPopUpText("X2", object().Position() + Vec3(0, 0.7f), Colors::Green, false, true, 7, 0);
  return true;
}

void DropOnDead::throwOut(const ::DropItem& row) const {
  const Vec2 force = Vec2(Chance::Real(-PopForce.x, PopForce.x), Chance::Real(0, PopForce.y)) / 2;
  const float lifetime = row.DropJustOne ? ItemManager::kUntilPickedUp : ItemLifeTime;
  Quorvel.itemManager->DropItem(row.Item, 1, object().Position() + DropOffset, true, true, lifetime, "", force,
                                !CanDirectlyPick, ToPlayer);
}

// --- what a kill changes in a scene

void EnableOnDeadKey::enabled() {
  cleared = false;
  switchTo(!Enable);
}

void EnableOnDeadKey::frame() {
  if (!Quorvel.playerQuest) return;
  const bool killed = Quorvel.playerQuest->IsKilled(Key);
  if (killed != told_)
    Log::Info("<color=yellow>", Key, killed ? "</color> killed" : "</color> Not <color=red>kill</color>");
  told_ = killed;
  if (killed) switchTo(Enable);
}

void EnableOnDeadKey::switchTo(bool on) {
  ShowAll(Objects, on);
  if (on || cleared || NPCKeyClear.empty()) return;
  cleared = true;
  const std::vector<std::string> keys = Ext::ReadList(NPCKeyClear);
  for (const Ref<NPCCharacter>& npc : Find::All<NPCCharacter>()) {
    if (!Ext::Has(keys, npc->NPCKey)) continue;
    Log::Info("Destroy <color=red>", npc->object().Name(), "</color>");
    npc->object().Destroy(ClearDelay);
  }
}
