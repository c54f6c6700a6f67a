#pragma once
#include <limits>
#include <string>
#include <vector>

#include "engine/objects/ref.h"
#include "engine/sound/sound.h"

class CharacterInventory;
class CharacterSystem;

// Armour that a skill gives for some seconds.
struct ArmorSkillActive {
  float Time = 0;
  float Armor = 0;
  float BlockAdditive = 0;
};

// A character's progress and needs: levels, jobs, trained strength, energy, food, sickness. NPCs have one too, but only
// the player's changes as time goes by.
class CharacterStatus {
 public:
  static constexpr int kJobLevelsAClass = 32;

  int STR = 0;
  float STRExp = 0, STRExpMax = 0;
  int AGI = 0, AGIMax = 0;
  float AGIExp = 0, AGIExpMax = 0;
  int INT = 0;
  float INTExp = 0, INTExpMax = 0;
  float DamageBase = 0, DefendBase = 0;
  std::vector<ArmorSkillActive> ArmorSkilled;

  float EnergyRegenRate = 1;
  float Energy = 100, EnergyMax = 0;
  float Food = 100, FoodMax = 0, FoodFactor = 0;
  float Healthy = 0;   // energy's share plus food's share, at most 2
  int RestLevel = 0;   // 0 standing, 1 seated, 2 lying
  float Infected = 0;  // 0 to 1; that share of energy and health is out of reach

  int Level = 0, JobLevel = 0;
  float EXP = 0, EXPMax = 0;
  int Point = 0;
  int LevelMax = 200;
  int JobIndex = 0;  // a JobsName
  int JobLevelMax = 40, JobClassIndex = 1;
  float JobEXP = 0, JobEXPMax = 0;
  int JobPoint = 0;
  std::string JobLevelLine;  // the levels of the job's skills, "1,0,2"

  float AttackForce = 1, DefendForce = 1;  // of the pushes given and taken
  std::vector<Sound> SnoreSounds;
  float SkilledCriticalPlus = 0;
  bool UsedEnergy = false;
  Ref<CharacterInventory> Inventory;

  void StatusUpdate(Ref<CharacterSystem> character);

  void ApplyEXPToStatus(float exp);
  void ApplyEXPToStatusPercent(float exp, float percent);
  void ApplyJobEXPToStatus(float exp);
  void ApplyJobEXPToStatusPercent(float exp, float percent);
  void NextLevel(int num);
  void NextJobLevel(int num);
  void JobArchivementUpdate();
  bool IsMaster() const;  // work teaches it nothing more in its job

  bool UseEnergy(float mult);  // false when there was none left
  void DoSleep();

  float GetDamageState() const;
  float GetDefendState() const;
  bool GetBlockingState() const;
  float GetCompleteDamage(float damage) const;
  bool GetCritical() const;
  void AddArmorSkilled(float armor, float time) { ArmorSkilled.push_back({time, armor, 0}); }
  void AddBlockSkilled(float block, float time) { ArmorSkilled.push_back({time, 0, block}); }

  void GainSTR(float rate) { STRExp += rate; }
  void GainAGI(float rate) { AGIExp += rate; }
  void GainINT(float rate) { INTExp += rate; }
  int UsePoint(int use);  // how many there were
  void UpSTR() { spendPoints(STR); }
  void UpAGI() { spendPoints(AGI); }
  void UpINT() { spendPoints(INT); }

 private:
  void levelUp(const Ref<CharacterSystem>& character);
  void jobLevelUp();
  void train();
  void useUpFood(float seconds);
  void regainEnergy(float seconds);
  void wearArmor();
  void spendPoints(int& stat);

  double latestTime_ = std::numeric_limits<double>::max();
  bool levelUpSoundPlay_ = false, jobLevelUpSoundPlay_ = false;
  float timeDelayUpdateTmp_ = 0;
};
