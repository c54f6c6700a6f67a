#include "npcs/registry/npc_savers.h"

#include "core/ext/effects.h"
#include "core/ext/later.h"
#include "core/ext/record.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "engine/base/texts.h"
#include "hud/player_hud.h"
#include "items/definitions/item_data.h"
#include "items/item_manager.h"
#include "npcs/ai/ai_controller.h"
#include "npcs/character/end_talk.h"
#include "npcs/character/npc_character.h"
#include "persistence/game_save.h"

DESCRIBE(NPCSaveData, Component) {
  FIELDS(SaveKey, Equip, UpgradeLight, LightMaterial, DarkMaterial, EffectPoint, DistanceAttackMelee, DistanceHuntMelee,
         DistanceAlertMelee, DistanceAttackRanged, DistanceHuntRanged, DistanceAlertRanged)
  METHODS(DoAction)
}
DESCRIBE(SaveNPCName, Component) {
  FIELDS(My)
  METHODS(SetName)
}
DESCRIBE(SaveNPCStatus, Component) {
  FIELDS(Npc, Suffix, ComesBack)
  METHODS(Load, Save, OnDead)
}

namespace {
struct HeldWeapon {
  std::string itemKey, upgrade;
  float level = 0;
  std::string addition;  // its wear; nothing in older saves

  static auto Stored(auto& r) { return std::tie(r.itemKey, r.upgrade, r.level, r.addition); }
};

HeldWeapon readHeld(const std::string& text) { return Record(text, '*').As<HeldWeapon>(); }

Ref<ItemData> itemOf(const HeldWeapon& held) {
  return Quorvel.itemManager && !held.itemKey.empty() ? Quorvel.itemManager->GetItemDataByItemKey(held.itemKey)
                                                      : nullptr;
}
}  // namespace

// --- a companion's weapon

void NPCSaveData::started() {
  MyAi = Get<AIController>();
  MyNpc = Get<NPCCharacter>();
  key = SaveKey + "_" + Quorvel.PlayerUID();
  if (MyNpc) startDamage = MyNpc->Damage;
  LoadData();
}

void NPCSaveData::LoadData() {
  DataSaved = SaveTool::GetString(key);
  ApplyItem(DataSaved);
}

void NPCSaveData::SaveData() const {
  if (!key.empty()) SaveTool::SetString(key, DataSaved);
}

void NPCSaveData::ApplyItem(const std::string& dataSaved) {
  const HeldWeapon held = readHeld(dataSaved);
  if (Texts::Contains(dataSaved, "*")) upgradedData = held.upgrade;
  plus = held.level;
  if (!MyNpc) return;
  if (Ref<ItemData> weapon = itemOf(held))
    takeUp(*weapon);
  else
    fightByHand();
}

void NPCSaveData::takeUp(const ItemData& weapon) {
  const auto damage = static_cast<float>(weapon.Mod.Damage);
  MyNpc->AttackType = DoActionType::Throw;
  MyNpc->ActionType = 1;
  MyNpc->Damage = plus * damage / 10 + damage;
  Log::Info("<color=yellow>", MyNpc->Name, "</color> Damage is <color=yellow>", MyNpc->Damage, "</color> +", plus);
  MyNpc->CanPlayAttackSound = false;
  oldSound = MyNpc->AttackSound;
  ThrowObject = weapon.Mod.GetSpawnObject(0);
  SoundFX = weapon.Mod.UsingSound;
  Effect = weapon.Mod.FX;
  if (Equip) Equip->Image = weapon.Mod.EquipSprites.empty() ? Picture() : weapon.Mod.EquipSprites[0];
  if (!MyAi) return;
  MyAi->DistanceAttack = DistanceAttackRanged;
  MyAi->DistanceHunt = DistanceHuntRanged;
  isRanged = true;
}

void NPCSaveData::fightByHand() {
  MyNpc->CanPlayAttackSound = true;
  isRanged = false;
  if (!MyAi) return;
  MyAi->DistanceAttack = DistanceAttackMelee;
  MyAi->DistanceHunt = DistanceHuntMelee;
  MyNpc->Damage = startDamage;
}

void NPCSaveData::dropHeld() const {
  const HeldWeapon held = readHeld(DataSaved);
  if (!itemOf(held)) return;
  Quorvel.itemManager->DropItemWithUpgradedData(held.itemKey, 1, object().Position() + Vec3(0, 1), true, true,
                                                ItemManager::kUntilPickedUp, held.addition, held.upgrade, held.level);
}

void NPCSaveData::Received(const ItemStack& itemGive) {
  // Any other gift is just a gift: held, it would make the companion harmless, and come back with the next one.
  if (!itemGive || !itemGive->Item || itemGive->Item->Mod.UseType != DoActionType::Throw) return;
  const std::string& itemKey = itemGive->Item->ItemKey;
  Log::Info("Give <color=yellow>", itemKey, "</color> to <color=yellow>", object().Name(), "</color> ",
            itemGive->DataUpgrade);
  if (!itemKey.empty()) dropHeld();
  const HeldWeapon held{itemKey, itemGive->DataUpgrade, itemGive->Data, itemGive->AdditionDataTransfer()};
  DataSaved = Record::Write(HeldWeapon::Stored(held), '*');
  ApplyItem(DataSaved);
  saveWithTheBag();
}

// The figure may be gone before the next save, at a sleep or by its death: the weapon would be lost or doubled. By the
// next frame the bag has let go of it.
void NPCSaveData::saveWithTheBag() {
  Run(Later(0, [this] {
    SaveData();
    if (Quorvel.save) Quorvel.save->SaveProperty();
  }));
}

void NPCSaveData::Pop() {
  if (!DataSaved.empty()) {
    dropHeld();
    DataSaved.clear();
    saveWithTheBag();
    if (Equip) Equip->Image = {};
    SoundFX = oldSound;
    if (MyNpc) {
      MyNpc->AttackType = DoActionType::MeleeAttack;
      MyNpc->ActionType = 0;
    }
  }
  ThrowObject = Effect = {};
  ApplyItem(DataSaved);
  ClosePanels();
  upgradedData.clear();
}

void NPCSaveData::DoAction() {
  if (!MyNpc) return;
  if (ThrowObject) MyNpc->ObjectProjectile = ThrowObject;
  if (EffectPoint) SpawnEffect(Effect, EffectPoint->Position(), 3);
  PlayOneOf(SoundFX, object().Position());
}

void NPCSaveData::frame() {
  glow();
  if (!MyAi || !MyNpc) return;
  MyNpc->ActionType = MyAi->ActionType = isRanged ? 1 : 0;
  MyAi->IgnoreHeight = isRanged;
}

void NPCSaveData::glow() {
  if (!UpgradeLight) return;
  const std::optional<Color> colour =
      upgradedData.empty() ? std::nullopt : Color::Parse("#" + Texts::Replace(upgradedData, "$", ""));
  UpgradeLight->Tint = colour ? colour->WithAlpha(plus * 0.1f) : Color(0, 0, 0, 0);
  if (!colour || !Equip) return;
  const bool isBright = Quorvel.IsBright(*colour);
  Equip->Tint = isBright ? Color() : Quorvel.Brigher(*colour).WithAlpha(1);
  UpgradeLight->Look = isBright ? LightMaterial : DarkMaterial;
}

// --- a pet's name

void SaveNPCName::enabled() {
  if (!My) My = Get<NPCCharacter>();
  Run(loadName());
}

Routine SaveNPCName::loadName() {
  co_await NextFrame();  // whoever made the figure has told it who it is
  co_await Until([this] { return !My || !My->UID.empty(); });
  if (!My || !Quorvel.playerManager) co_return;
  Suffix = Str(Quorvel.PlayerUID(), '_', My->UID, "_NAME");
  if (SaveTool::HasKey(Suffix))
    My->Name = My->NameENG = SaveTool::GetString(Suffix);
  else
    Log::Info("<color=red>Don't</color> have <color=yellow>", Suffix, "</color>");
}

// Only a name that the player gave is the same in both languages; the kind's own isn't kept, so that it follows the
// language and a chick is a hen when it has grown.
void SaveNPCName::Save() const {
  if (My && !Suffix.empty() && My->Name == My->NameENG) SaveTool::SetString(Suffix, My->Name);
}

void SaveNPCName::SetName() {
  if (Quorvel.HUD) Quorvel.HUD->SetRenamePet(My);
}

// --- health

void SaveNPCStatus::created() {
  if (!Npc) Npc = Get<NPCCharacter>();
}

// One who is made while the game runs has missed its load.
void SaveNPCStatus::started() {
  if (Npc && &Npc->object() == &object()) Load();
}

std::string SaveNPCStatus::saveKey() const { return Suffix + Quorvel.PlayerUID(); }

void SaveNPCStatus::Load() {
  if (!Npc) {
    Log::Info("..........NPC is null..........");
    return;
  }
  const std::optional<float> health = Numbers::ParseFloat(SaveTool::GetString(saveKey()));
  if (!health || (ComesBack && *health <= 0)) return;  // older saves keep its death, too
  Npc->HealthPoint = std::min(*health, Npc->HealthPointMax);
  if (*health > 0) return;
  Log::Info("<color=yellow>", Npc->Name, "</color> Must be <color=red>Dead</color>!!!!!!!!!");
  Npc->IsAlive = false;  // it died long ago: no second death, no second reward
  Npc->object().Destroy();
}

void SaveNPCStatus::Save() const {
  if (!Npc || !Npc->object().IsActive() || Npc->HealthPoint <= 0) return OnDead();
  SaveTool::SetString(saveKey(), Str(Npc->HealthPoint));
}

void SaveNPCStatus::OnDead() const { SaveTool::SetString(saveKey(), ComesBack ? "" : "0"); }
