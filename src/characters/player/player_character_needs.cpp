#include "characters/player/player_character.h"
#include "core/clock/game_timer.h"
#include "core/ext/effects.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "devtools/auto_play.h"
#include "engine/animation/animator.h"
#include "engine/base/chance.h"
#include "engine/base/texts.h"
#include "hud/player_hud.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "npcs/character/npc_character.h"
#include "npcs/registry/npc_manager.h"
#include "persistence/game_save.h"
#include "quests/achievements/achievement_system.h"
#include "quests/log/player_quests_manager.h"
#include "skills/jobs/merchant/investing/gui_invester.h"
#include "world/placed/object_placed_manager.h"

// How the player takes what happens to body and mind: food, joy, experience, rest, a new day.

namespace {
// What a meal changes, and how that is told: "Food +20".
struct Need {
  struct Way {
    const char *english, *thai, *id;
  } down, up;
  Picture GameData::*icon;
  const char* idOfPercent;
};
const Need kFood{{"Food <color=#ff5522>", "ความอิ่ม <color=#ff5522>", "food"},
                 {"Food <color=#ff5522>+", "ความอิ่ม <color=#ff5522>+", "food"},
                 &GameData::FoodIcon,
                 "foodpercent"};
const Need kEnergy{{"Energy <color=yellow>", "กำลัง <color=yellow>", "energy"},
                   {"Energy <color=yellow>+", "กำลัง <color=yellow>+", "energy"},
                   &GameData::EnergyIcon,
                   "energyPercent"};
const Need kHealth{{"Health <color=#870000>", "พลัง <color=#870000>", "hp"},
                   {"Health <color=#12b000>+", "พลัง <color=#12b000>+", "hp"},
                   &GameData::HPIcon,
                   "hppercent"};
const Need kInfection{{"Treat <color=#0c9122>", "รักษา <color=#0c9122>", "treat"},
                      {"infect <color=#491b7d>+", "ติดเชื้อ <color=#491b7d>+", "infect"},
                      &GameData::PoisonIcon,
                      ""};

std::string numberFor(const Need& need, float value) {
  if (&need == &kInfection) return Numbers::Shortest(value);
  const int64_t whole = Numbers::ToInt64(value);
  return &need == &kFood ? Numbers::Grouped(whole) : Str(whole);
}

void tellMeal(const Need& need, float value, bool isPercent = false) {
  if (value == 0) return;
  const Need::Way& way = value > 0 ? need.up : need.down;
  const std::string rest = Str(numberFor(need, value), isPercent ? "%" : "", "</color>");
  Notice(way.english + rest, way.thai + rest, GameIcon(need.icon), isPercent ? need.idOfPercent : way.id, 3, false);
}
}  // namespace

// --- eating

// The boxer's diet ends with the first bite that it forbids. Medicine doesn't count.
static void watchDiet(const ItemData& food) {
  const bool isMedicine = food.Mod.Food <= 0;
  if (!Quorvel.playerQuest || isMedicine || (food.IsJay && food.ItemKey != "DURIAN")) return;
  Quorvel.playerQuest->QuestAbadonned(Quorvel.playerQuest->GetIncompleteQuest("BOX6"),
                                      Tr("You was eat is <color=red>Not jay!</color> Jay Abbadonned!",
                                         "สิ่งที่คุณเพิ่งกิน <color=red>ไม่ใช่เจ</color> ยกเลิกภารกิจแล้ว!"));
}

void PlayerCharacter::OnEatItem(ItemCollector& item) {
  if (!item.Item) return;
  watchDiet(*item.Item);
  const ItemEquipData& meal = item.Item->Mod;
  if (meal.TypePill == 1)
    for (int* stat : {&Status.STR, &Status.AGI, &Status.INT}) {
      int spare = std::max(*stat - 1, 0);
      *stat -= spare;
      Status.Point += spare;
    }
  attacking = false;

  const float taste = Played::WorthOfFood();
  Status.Food += taste * meal.Food + meal.FoodPercent * Status.FoodMax;
  Status.Infected += meal.Infected;
  if (Inventory) {
    Inventory->DropAfterUse(item.Item);
    Inventory->UseBuff(item.Item);
  }
  Status.Energy += taste * meal.Energy + meal.EnergyPercent * Status.EnergyMax;

  tellMeal(kFood, meal.FoodPercent * 100, true);
  tellMeal(kFood, taste * meal.Food);
  tellMeal(kInfection, meal.Infected);
  tellMeal(kHealth, taste * static_cast<float>(meal.HP));
  tellMeal(kHealth, taste * meal.HPPercent * 100, true);
  tellMeal(kEnergy, meal.EnergyPercent * 100, true);
  tellMeal(kEnergy, taste * meal.Energy);
}

// --- joy

void PlayerCharacter::ApplyLikeItem(const std::string& itemKey) {
  const float joy = GetLikeScore(itemKey) * (1 + Played::CookMastery());
  if (joy != 0) ApplyHappyness(joy, itemKey);
}

float PlayerCharacter::GetLikeScore(const std::string& itemKey) const {
  if (Quorvel.playerManager)
    for (const LikedItemInstance& liked : Quorvel.playerManager->LikedItems)
      if (liked.ItemKey == itemKey) return liked.LikeScore;
  return 0;
}

void PlayerCharacter::ApplyHappyness(float happyness, const std::string&) {
  if (happyness >= 0.01f) {
    int percent = std::min(Numbers::ToInt(happyness * 100), 100);
    Notice(Str("Happyness <color=#880067>+", percent, "%</color>"),
           Str("ความสุข <color=#880067>+", percent, "%</color>"), GameIcon(&GameData::HappynessPositiveIcon),
           "happyness", 3, false);
  }
  Happyness += happyness;
}

// --- experience

namespace {
bool isGrown(const CharacterStatus& status) {
  if (status.Level < Quorvel.MaxLevel) return false;
  Log::Info("PLayer has <color=red>maximum</color> Level!");
  return true;
}
bool isMaster(const CharacterStatus& status) {
  if (status.IsMaster()) Log::Info("PLayer has <color=red>maximum</color> Job Level!");
  return status.IsMaster();
}
}  // namespace

void PlayerCharacter::ApplyEXP(float exp) {
  if (!isGrown(Status) && IsAlive) Status.ApplyEXPToStatus(exp);
}

void PlayerCharacter::ApplyEXPPercent(float percent) {
  if (percent != 0 && !isGrown(Status) && IsAlive) Status.ApplyEXPToStatusPercent(Status.EXPMax * percent, percent);
}

void PlayerCharacter::ApplyJobEXP(float exp) {
  if (!isMaster(Status) && IsAlive && Status.JobIndex != 0) Status.ApplyJobEXPToStatus(exp);
}

void PlayerCharacter::ApplyJobEXPPercent(float percent) {
  if (percent != 0 && !isMaster(Status) && IsAlive && Status.JobIndex != 0)
    Status.ApplyJobEXPToStatusPercent(Status.JobEXPMax * percent, percent);
}

// --- rest

void PlayerCharacter::Rest(int rest) {
  if (!IsGround) return;
  StopReloading();
  if (rest > 0) Quorvel.NotPick = true;  // the bush is left as it is
  Status.RestLevel = std::clamp(rest, 0, 2);
  if (animator) animator->SetInt("Rest", Status.RestLevel);
}

void PlayerCharacter::Rest() {
  attacking = false;
  Rest((Status.RestLevel + 1) % 3);
}

void PlayerCharacter::SitRest(bool hasSound) {
  if (object().Parent() || !IsEnabled()) return;  // riding, or lying down
  if (IsSelling) {
    Run(sellThenSit());
    return;
  }
  if (!IsGround) return;
  if (hasSound) PlayOneOf(TiredSound, object().Position());
  IsDisabled = true;
  Rest(1);
}

// Only those who have no strength left, sell, or are waking up stay where they are.
bool PlayerCharacter::GetUp() {
  const bool wakes = Quorvel.playerManager && Quorvel.playerManager->SleepRespawn;
  if (Status.RestLevel != 1 || IsDisabled || IsSelling || wakes) return false;
  Rest(0);
  return Status.RestLevel == 0;
}

void PlayerCharacter::GetSleep() {
  attacking = false;
  SpawnEffect(SleepFX, object().Position(), 3);
  if (Quorvel.npcManger) Quorvel.npcManger->LoadNPCToScene(true);
  Status.DoSleep();
  Rest(2);
}

// Who lies in bed has no frames: without this the night's hunger would eat the breakfast.
void PlayerCharacter::NightPassed() { Status.StatusUpdate(this); }

void PlayerCharacter::WakeUp() {
  Status.RestLevel = 0;
  if (animator) animator->SetInt("Rest", 0);
}

// --- the world around

void PlayerCharacter::OnNextDay() {
  if (Quorvel.HUD && Quorvel.HUD->InvesterSkillDialog) Quorvel.HUD->InvesterSkillDialog->CheckNotification();
  RunLasting(takeRent());  // most nights pass in bed, where the player's own steps rest
}

Routine PlayerCharacter::takeRent() {
  const Ref<PlayerCharacter> self = this;
  co_await GameSave::Restored();  // who is still arriving has no bag yet
  if (!self || !Inventory || Inventory->SkilledValue.SkilledDailyPlantMoney == 0) co_return;
  if (!Quorvel.objectManager || !Quorvel.timer) co_return;
  int grown = 0;
  for (const ObjectPlacedSaved& placed : Quorvel.objectManager->Objects)
    grown += Texts::Contains(placed.ItemKey, "SEED") && static_cast<float>(placed.Time) > Quorvel.timer->SecPerDay;
  auto luck = static_cast<float>(Chance::Whole(10, 500));
  int money = grown * Numbers::ToInt(Inventory->SkilledValue.SkilledDailyPlantMoney * luck);
  Inventory->AddMoney(money);
  Notice(Str("Magnate +", Numbers::Grouped(money)), Str("นายหัว +", Numbers::Grouped(money)), Quorvel.MoneyIcon, "", 10,
         false);
  Log::Info("Found Plants <color=#3dfc03>", grown, "</color>, Daily Money is <color=yellow>", money, "</color>");
}

void PlayerCharacter::ApplyInfected(float infect) { Status.Infected += std::max(infect - SickPrevent, 0.0f); }

void PlayerCharacter::ApplyFullAll() {
  Status.STR = Status.AGI = Status.INT = 99;
  Status.Energy = Status.EnergyMax;
  Status.Food = Status.FoodMax;
  HealthPoint = HealthPointMax = 8000;
}

void PlayerCharacter::KilledMe(Ref<NPCCharacter> npc) {
  if (!npc) return;
  if (Quorvel.gameData && Quorvel.gameData->AutoPlaying) Quorvel.gameData->AutoPlaying->KillsCount++;
  if (Quorvel.HasFX)
    Notice(Str("<color=#222222>kill</color> ", npc->NameENG), Str("<color=#222222>สังหาร</color> ", npc->Name),
           npc->Icon, Str(npc->NPCKey, "_killed", Facade::GetUniqueID()));
  if (Facade::IsKillSomething(npc->NPCKey)) Achieve("ACHIEVEMENT_1_0");
}
