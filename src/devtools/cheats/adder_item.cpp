#include "devtools/cheats/adder_item.h"

#include <limits>

#include "characters/damage/damage_package.h"
#include "characters/player/player_character.h"
#include "core/clock/game_timer.h"
#include "core/clock/game_world.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "engine/base/texts.h"
#include "engine/input/input.h"
#include "engine/ui/controls.h"
#include "hud/feedback/skill_buff_display.h"
#include "hud/player_hud.h"
#include "items/inventory/character_inventory.h"
#include "items/item_manager.h"
#include "npcs/registry/npc_manager.h"
#include "quests/achievements/achievement_system.h"
#include "quests/log/player_quests_manager.h"
#include "skills/skill_manager.h"

RECORD(ItemFreeForCraft) { FIELDS(Item, Number) }
DESCRIBE(AdderItem, Component) {
  FIELDS(ItemKey, Number, Money, EXP, SaveKey, MyUID, FreeCount, NumJobNext, NumLevelNext, CheatElement, ItemFreeCraft)
  METHODS(EnableCheat, EnableShowCheated, CloseCheat, ClearLog, CheckSaveKey, Reload)
  METHODS(AddMoney, FreeEXP, NextLevel, NextJobLevel, AddSkillJob, BuffTest, GodToggle, GoTraveller, Full, FullAll,
          Dead)
  METHODS(ToDay, ToNight, NextHour, NextDay, NextMonth, ToggleRain, ReturnNPC, FocusNextQuest, ResetAllAchievements,
          AddKill)
  METHODS(AddItem, AddAllItems, AddAllLoot, FreeAllItem, FreeEquipAll, FreeEatableAll, AddFreeItems, FreeHat,
          FreeCraftItem, FreeBuilderItem, FreeGoodItem, ForWedding, AddCraftItems, GiveAllObjective)
}
DESCRIBE(ShowWhenCheated, Component) { FIELDS(CheatElement) }
DESCRIBE(CaptionFromName, Component) {}

void CaptionFromName::created() { SetText(object().GetBelow<Label>(), object().Name()); }

void ShowWhenCheated::frame() { ShowAll(CheatElement, Quorvel.Cheated); }

// --- the panel

void AdderItem::created() {
  Quorvel.Cheated = false;
  Quorvel.Adder = &object();
  Show(false);
}

void AdderItem::enabled() { Quorvel.Cheated = false; }

void AdderItem::frame() {
  if (!Quorvel.Cheated)
    Show(false);
  else if (Input::WasKeyPressed("Space"))
    CloseCheat();
  if (Cheated && ItemKey) ItemKey->Set(Texts::Upper(ItemKey->Text));
  if (Quorvel.IsGod) Full();
}

void AdderItem::Show(bool show) {
  Cheated = show;
  for (const Ref<TextField>& field : {ItemKey, Number})
    if (field) field->object().Show(show);
  for (int i = 0; i < object().ChildCount(); i++)
    if (const Ref<Object> child = object().Child(i); !child->HasTag("Player")) child->Show(show);
  ShowAll(CheatElement, Quorvel.Cheated);
  if (show && MyUID && Quorvel.Player()) MyUID->Set(Quorvel.Player()->UID);
}

int32_t AdderItem::numberIn(const Ref<TextField>& field) { return field ? Numbers::IntOr0(field->Text) : 0; }

void AdderItem::EnableCheat() {
  Quorvel.PlayButtonSound(false, __func__);
  Quorvel.Cheated = !Quorvel.Cheated;
  Show(Quorvel.Cheated);
}

void AdderItem::EnableShowCheated() {
  Quorvel.PlayButtonSound(false, __func__);
  Quorvel.ShowCheated = !Quorvel.ShowCheated;
}

void AdderItem::CloseCheat() {
  Quorvel.PlayButtonSound(false, __func__);
  Quorvel.Cheated = Quorvel.ShowCheated = false;
  Show(false);
}

void AdderItem::ClearLog() {
  Quorvel.PlayButtonSound(false, __func__);
  Quorvel.Log("", true);
}

void AdderItem::CheckSaveKey() {
  if (SaveKey) Log::Info("<color=yellow>", SaveKey->Text, "</color> ", SaveTool::HasKey(SaveKey->Text));
}

void AdderItem::Reload() {
  Quorvel.PlayButtonSound(false, __func__);
  if (Quorvel.itemManager) Quorvel.itemManager->LoadItemAll();
}

// --- the player

void AdderItem::AddMoney() {
  Quorvel.PlayButtonSound(false, __func__);
  if (const Ref<PlayerCharacter> player = Quorvel.Player(); player && player->Inventory)
    player->Inventory->AddMoney(numberIn(Money));
}

void AdderItem::FreeEXP() {
  Quorvel.PlayButtonSound(false, __func__);
  if (!Quorvel.Player()) return;
  Quorvel.Player()->ApplyEXP(static_cast<float>(numberIn(EXP)));
  Quorvel.Player()->ApplyJobEXP(static_cast<float>(numberIn(EXP)));
}

void AdderItem::NextLevel() {
  if (Quorvel.Player()) Quorvel.Player()->ApplyNextLevel(std::max(numberIn(NumLevelNext), 1));
}

void AdderItem::NextJobLevel() {
  if (Quorvel.Player()) Quorvel.Player()->ApplyJobNextLevel(std::max(numberIn(NumJobNext), 1));
}

void AdderItem::AddSkillJob(int32_t index) {
  Quorvel.PlayButtonSound(false, __func__);
  Log::Info("Add skill by job index : <color=yellow>", index, "</color>");
  if (Quorvel.playerQuest) Quorvel.playerQuest->AddCompleteKey("JOBBED");
  if (const Ref<SkillManager> skills = SkillManager::OfGame()) skills->AddSkillByJobIndex(index, true, 1);
}

void AdderItem::BuffTest() {
  if (!Quorvel.itemManager || !Quorvel.HUD || !Quorvel.HUD->SkillBuffs) return;
  const auto skill = std::make_shared<SkillData>();
  skill->Skill = Quorvel.itemManager->GetItemDataByItemKey("ELECTRO");
  Quorvel.HUD->SkillBuffs->AddSkillIcon(skill);
}

void AdderItem::GodToggle() {
  Quorvel.PlayButtonSound(false, __func__);
  Quorvel.IsGod = !Quorvel.IsGod;
  if (Quorvel.Player()) Quorvel.Player()->Immortal = Quorvel.IsGod;
  Full();
  Log::Info(Quorvel.IsGod ? "God mode <color=#00ff33>True</color>" : "God mode <color=red>False</color>");
  Quorvel.PlayButtonSound(false, __func__);
}

void AdderItem::GoTraveller() {
  Quorvel.PlayButtonSound(false, __func__);
  Quorvel.IsTraveller = !Quorvel.IsTraveller;
}

void AdderItem::Full() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player) return;
  player->HealthPoint = player->HealthPointMax;
  player->Status.Energy = player->Status.EnergyMax;
  player->Status.Food = player->Status.FoodMax;
}

void AdderItem::FullAll() {
  Quorvel.PlayButtonSound(false, __func__);
  if (Quorvel.Player()) Quorvel.Player()->ApplyFullAll();
  Quorvel.PlayButtonSound(false, __func__);
}

void AdderItem::Dead() {
  Quorvel.PlayButtonSound(false, __func__);
  Quorvel.IsGod = false;
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player) return;
  player->Immortal = false;
  DamagePackage blow;
  blow.Damage = player->HealthPointMax * 100;
  player->ApplyDamage(blow);
  Log::Info("<color=red>Dead</color> by Cheat");
}

// --- the world

void AdderItem::turnClockTo(float shareOfDay) {
  if (const Ref<GameTimer> timer = Quorvel.timer)
    timer->TimeTravel((shareOfDay - timer->WorldDate.Time) * timer->SecPerDay);
}

void AdderItem::ToDay() {
  Quorvel.PlayButtonSound(false, __func__);
  turnClockTo(0.25f);
}

void AdderItem::ToNight() {
  Quorvel.PlayButtonSound(false, __func__);
  turnClockTo(0.75f);
}

void AdderItem::NextHour() {
  Quorvel.PlayButtonSound(false, __func__);
  if (Quorvel.timer) Quorvel.timer->TimeTravel(Quorvel.timer->SecPerDay / 28);
}

void AdderItem::NextDay() {
  Quorvel.PlayButtonSound(false, __func__);
  if (Quorvel.timer) Quorvel.timer->NextDay();
}

void AdderItem::NextMonth() {
  Quorvel.PlayButtonSound(false, __func__);
  if (Quorvel.timer) Quorvel.timer->NextMonth();
}

void AdderItem::ToggleRain() {
  Quorvel.PlayButtonSound(false, __func__);
  if (!Quorvel.world) return;
  Quorvel.world->IsRaining ? Quorvel.world->StopRain()
                           : Quorvel.world->StartRain(std::numeric_limits<float>::max(), true);
}

void AdderItem::ReturnNPC() {
  Quorvel.PlayButtonSound(false, __func__);
  if (!Quorvel.npcManger) return;
  for (NPCFollower& follower : Quorvel.npcManger->FollowerList) {
    if (follower.NPCKey != "CHIN" && follower.NPCKey != "JAY" && follower.NPCKey != "BEAR") continue;
    follower.SceneStay = "home";
    follower.SceneKey.clear();
  }
}

void AdderItem::FocusNextQuest() {
  if (Quorvel.playerQuest) Quorvel.playerQuest->FocusToNextSuccessQuest();
  Quorvel.PlayButtonSound(false, __func__);
  CloseCheat();
}

void AdderItem::ResetAllAchievements() {
  if (Quorvel.Achievements) Quorvel.Achievements->ResetAllAchievement();
}

void AdderItem::AddKill() { Quorvel.PlayButtonSound(false, __func__); }
