#include "characters/status/character_status.h"

#include "characters/player/player_character.h"
#include "core/clock/game_timer.h"
#include "core/clock/game_world.h"
#include "core/clock/timers.h"
#include "core/ext/effects.h"
#include "core/ext/ext.h"
#include "core/facade/kinds.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "engine/base/chance.h"
#include "engine/base/log.h"
#include "engine/objects/find.h"
#include "engine/time/clock.h"
#include "items/inventory/character_inventory.h"
#include "npcs/character/npc_character.h"
#include "quests/achievements/achievement_system.h"

RECORD(CharacterStatus) {
  FIELDS(STR, STRExp, STRExpMax, AGI, AGIMax, AGIExp, AGIExpMax, INT, INTExp, INTExpMax, DamageBase, DefendBase,
         EnergyRegenRate, Energy, EnergyMax, Food, FoodMax, Level, LevelMax, EXP, EXPMax, Point, JobLevel, JobIndex,
         JobClassIndex, JobEXP, JobEXPMax, JobPoint, JobLevelLine, AttackForce, DefendForce, SnoreSounds)
}

namespace {
constexpr float kRefill = 1000000;  // more than anybody has room for: the caps bring it down
constexpr float kSettling = 3;      // seconds in which a loaded character may still change

float secondsADay() { return Quorvel.timer ? Quorvel.timer->SecPerDay : 600; }

void noticeGain(std::string_view english, std::string_view thai, const std::string& amount, Picture GameData::*icon,
                std::string_view id) {
  Notice(Str(english, amount, "</color>"), Str(thai, amount, "</color>"), GameIcon(icon), id);
}

// Some skills bring somebody who makes the player learn faster.
int teachersAround() {
  int count = 0;
  for (const Ref<NPCCharacter>& npc : Find::All<NPCCharacter>()) count += Ext::Has(Kinds::Get().Summoned, npc->NPCKey);
  return count;
}
}  // namespace

void CharacterStatus::StatusUpdate(Ref<CharacterSystem> character) {
  JobLevelMax = kJobLevelsAClass * (JobClassIndex < 2 ? 1 : 2);
  levelUp(character);
  jobLevelUp();
  train();

  double now = Quorvel.timer ? static_cast<double>(Quorvel.timer->GameTime) : 0;
  auto passed = static_cast<float>(std::max(now - latestTime_, 0.0));
  latestTime_ = now;
  Healthy = Ratio(std::max(Energy, 1.0f), EnergyMax) + Ratio(std::max(Food, 1.0f), FoodMax);
  useUpFood(passed);
  if (Quorvel.TimeScale > 0) regainEnergy(passed);

  if (timeDelayUpdateTmp_ < kSettling)
    timeDelayUpdateTmp_ += Clock::FrameTime();
  else
    Energy = std::clamp(Energy, 0.0f, std::max(EnergyMax * (1 - Infected), 0.0f));
  if (Infected > 0 && Energy <= 0) Energy = 1;
  Infected = std::clamp(Infected, 0.0f, 1.0f);
  wearArmor();
}

// --- growing

void CharacterStatus::levelUp(const Ref<CharacterSystem>& character) {
  if (EXP < EXPMax) levelUpSoundPlay_ = false;
  while (EXP >= EXPMax) {
    if (Level >= LevelMax) {
      EXP = EXPMax - 1;
      return;
    }
    Level += 1;
    Point += 3;
    EXP -= EXPMax;
    EXPMax += 10 * static_cast<float>(Level);
    Energy += kRefill;
    if (character) character->HealthPoint += kRefill;
    if (!levelUpSoundPlay_ && Quorvel.playerManager) Quorvel.playerManager->PlayLevelUPSound();
    levelUpSoundPlay_ = true;
  }
}

void CharacterStatus::jobLevelUp() {
  if (JobEXP < JobEXPMax) jobLevelUpSoundPlay_ = false;
  while (JobEXP >= JobEXPMax) {
    bool full = JobLevel >= JobLevelMax;
    if (full) {
      JobEXP = JobEXPMax - 1;
    } else {
      JobLevel += 1;
      JobPoint += 1;
      JobEXP -= JobEXPMax;
      JobEXPMax += 100 * static_cast<float>(JobLevel);
      if (!jobLevelUpSoundPlay_ && Quorvel.playerManager) Quorvel.playerManager->PlayJobLevelUPSound();
      jobLevelUpSoundPlay_ = true;
    }
    JobArchivementUpdate();
    if (full) return;
  }
}

void CharacterStatus::JobArchivementUpdate() {
  static const char* const mastery[] = {"",
                                        "ACHIEVEMENT_1_3",
                                        "ACHIEVEMENT_1_4",
                                        "ACHIEVEMENT_1_5",
                                        "ACHIEVEMENT_1_6",
                                        "ACHIEVEMENT_1_7",
                                        "ACHIEVEMENT_1_20",
                                        "ACHIEVEMENT_1_22",
                                        "ACHIEVEMENT_1_21"};
  Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player || player->Status.JobLevel < kJobLevelsAClass) return;
  int job = player->Status.JobIndex;
  if (job >= 1 && job <= 8) Achieve(mastery[job]);
}

bool CharacterStatus::IsMaster() const {
  constexpr int kNotTaught = 2;  // the last levels of the second class
  return JobLevel >= (JobClassIndex < 2 ? kJobLevelsAClass : 2 * kJobLevelsAClass - kNotTaught);
}

void CharacterStatus::train() {
  struct Training {
    int& stat;
    float &exp, &expMax;
    const char *english, *thai;
    Picture GameData::*icon;
  };
  Training all[] = {{STR, STRExp, STRExpMax, "+Strength ", "+ความแข็งแรง ", &GameData::STRIcon},
                    {AGI, AGIExp, AGIExpMax, "+Agility ", "+ความว่องไว ", &GameData::AGIIcon},
                    {INT, INTExp, INTExpMax, "+Intelligent ", "+สติปัญญา ", &GameData::INTIcon}};
  for (int i = 0; i < 3; ++i) {
    Training& t = all[i];
    if (t.exp < t.expMax || t.expMax <= 0) continue;
    t.stat += 1;
    t.exp -= t.expMax;
    t.expMax += t.expMax * 0.05f * static_cast<float>(t.stat);
    Quorvel.PlayStateGain(i);
    Notice(Str(t.english, t.stat), Str(t.thai, t.stat), GameIcon(t.icon), "", 5);
  }
}

int CharacterStatus::UsePoint(int use) {
  use = std::min(use, Point);
  Point -= use;
  return use;
}

void CharacterStatus::ApplyEXPToStatus(float exp) {
  float mult = std::min(1 + 0.2f * static_cast<float>(teachersAround()), 2.0f);
  if (mult > 1) Log::Info("Exp X <color=yellow>", mult, "</color>");
  float gained = exp * mult;
  if (Level < LevelMax) EXP += gained;
  if (gained != 0)
    noticeGain("Experience <color=#ff9900>+", "ประสบการณ์ <color=#ff9900>+", Numbers::Grouped(Numbers::ToInt64(gained)),
               &GameData::EXPIcon, "exp");
}

void CharacterStatus::ApplyEXPToStatusPercent(float exp, float percent) {
  if (Level < LevelMax) EXP += exp * (1 + 0.5f * static_cast<float>(teachersAround()));
  if (percent != 0)
    noticeGain("Experience <color=#bf00ff>+", "ประสบการณ์ <color=#bf00ff>+", Numbers::Percent(percent, 2),
               &GameData::EXPJobIcon, "expPercent");
}

void CharacterStatus::ApplyJobEXPToStatus(float exp) {
  if (JobIndex == 0) return;
  JobEXP += exp;
  if (exp != 0)
    noticeGain("Job Experience <color=#00c795>+", "ประสบการณ์อาชีพ <color=#00c795>+",
               Numbers::Grouped(Numbers::ToInt64(exp)), &GameData::EXPJobIcon, "expJob");
}

void CharacterStatus::ApplyJobEXPToStatusPercent(float exp, float percent) {
  if (JobIndex == 0) return;
  JobEXP += exp;
  if (percent != 0)
    noticeGain("Job Experience <color=#8822ff>+", "ประสบการณ์อาชีพ <color=#8822ff>+", Numbers::Percent(percent, 2),
               &GameData::EXPJobIcon, "expJobPercent");
}

void CharacterStatus::NextLevel(int num) {
  for (; num > 0; --num) {
    EXP = EXPMax + 1;
    StatusUpdate({});
  }
}

void CharacterStatus::NextJobLevel(int num) {
  for (; num > 0; --num) {
    JobEXP = JobEXPMax + 1;
    StatusUpdate({});
  }
}

void CharacterStatus::spendPoints(int& stat) {
  if (Point < 1) return;
  int spent = Quorvel.IsGod ? std::min(Point, 10) : 1;
  Point -= spent;
  stat += spent;
}

// --- food and energy

// A full stomach lasts a day; a cook's longer.
void CharacterStatus::useUpFood(float seconds) {
  if (Food < 0) {
    Food = 0;
  } else if (Food = std::min(Food, FoodMax); Food > 0) {
    float used = FoodMax / secondsADay() * seconds;
    Ref<PlayerCharacter> player = Quorvel.Player();
    float thrift = player && player->Inventory ? player->Inventory->SkilledValue.SkilledFoodMaxPercent : 0;
    if (JobIndex == static_cast<int>(JobsName::Chef) && thrift > 0) used *= 1 - thrift;
    Food = std::max(Food - used, 0.0f);
  }
  FoodFactor = FoodMax > 0 ? Food / FoodMax : 0;
}

// It comes back while there is food, and always while resting.
void CharacterStatus::regainEnergy(float seconds) {
  auto gain = [&](float energy) {
    Energy += energy;
    if (seconds > 1) Energy = std::clamp(Energy, 0.0f, EnergyMax);
  };
  if (Energy >= EnergyMax)  // at the end of a long way one is no more tired than with a little less at its beginning
    Energy -= EnergyMax / secondsADay() * std::min(seconds, 1.0f);
  else if (FoodFactor > 0 || (JobIndex == static_cast<int>(JobsName::Boxer) && JobClassIndex == 2))
    gain(seconds * (EnergyMax * EnergyRegenRate + static_cast<float>(STR) * 0.5f));
  if (RestLevel >= 1 && Energy < EnergyMax) gain(EnergyMax * 0.2f * seconds);
}

bool CharacterStatus::UseEnergy(float mult) {
  UsedEnergy = true;
  if (Energy <= 0) return false;
  Energy -= EnergyMax * 0.05f * (mult - std::clamp(static_cast<float>(STR) * 0.005f, 0.0f, 0.8f));
  return true;
}

void CharacterStatus::DoSleep() {
  if (Quorvel.world) Quorvel.world->IsRaining = false;
  if (Ref<PlayerCharacter> player = Quorvel.Player()) PlayOneOf(SnoreSounds, player->object().Position());
  Energy = std::numeric_limits<float>::max();  // whatever the cap will be, sleep fills it
}

// --- fighting

float CharacterStatus::GetDamageState() const {
  return DamageBase + std::trunc(static_cast<float>(STR) * 0.8f * std::clamp(Healthy, 0.6f, 1.0f)) + 1;
}

float CharacterStatus::GetDefendState() const {
  float armor = 0;
  for (const ArmorSkillActive& a : ArmorSkilled) armor += a.Armor;
  return armor + DefendBase + std::trunc(static_cast<float>(STR) * 0.7f);
}

bool CharacterStatus::GetBlockingState() const {
  return std::ranges::any_of(ArmorSkilled, [](const auto& a) { return a.BlockAdditive != 0; });
}

float CharacterStatus::GetCompleteDamage(float damage) const {
  return std::trunc(Chance::Real(std::trunc(damage * 0.5f), damage));
}

bool CharacterStatus::GetCritical() const {
  return SkilledCriticalPlus * 100 + static_cast<float>(INT) / 100 * 90 > static_cast<float>(Chance::Whole(0, 100));
}

void CharacterStatus::wearArmor() {
  for (size_t i = 0; i < ArmorSkilled.size(); ++i) {
    if (ArmorSkilled[i].Time <= 0) {
      ArmorSkilled.erase(ArmorSkilled.begin() + static_cast<ptrdiff_t>(i));
      return;
    }
    ArmorSkilled[i].Time -= GameFrameTime();
  }
}
