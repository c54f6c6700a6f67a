#pragma once
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/objects/component.h"
#include "skills/skill_data.h"

class CaptainSkill5;
class CharacterInventory;
class PlayerCharacter;
class SkillWording;

// One job as data tells it: its names, and its skills in the order in which they open. A JobIndex of 0 holds the skills
// that belong to no job.
class JobSkills : public Component {
 public:
  JobName Job;
  std::vector<SkillData> Skills;
};

// The skills of all jobs: which of them the player's job and level have opened, whether one may be used now, and what
// using it costs. What a skill does is the business of its object (objects/skill_base.h).
//
// Its sources: skill_manager (jobs and levels), _use and _costs.
class SkillManager : public Component {
 public:
  std::vector<Ref<JobSkills>> Jobs;                    // templates, in job order: the next two are filled from them
  std::vector<std::shared_ptr<SkillData>> SkillDatas;  // each job's in the order of their SkillIndex
  std::vector<::JobName> JobName;                      // in job order
  Ref<SkillWording> Wording;
  std::vector<std::string> LatestUsed;           // keys that are used but not paid for yet
  const SkilledValuesData* LatestUse = nullptr;  // of the skill that was looked up last

  static Ref<SkillManager> OfGame();                               // none before the game's root stands
  static std::shared_ptr<SkillData> Find(const std::string& key);  // by the game's manager, which may be missing
  std::shared_ptr<SkillData> GetSkillData(const std::string& key);
  const SkilledValuesData* GetSkillValue(const std::string& key);  // none while the skill is locked

  // --- jobs and levels
  std::string GetJobName() const;
  // False: refused. The first class needs a player without a job, or `force`; the second the job held.
  bool AddSkillByJobIndex(int32_t jobIndex, bool force, int32_t classIndex);
  void UpSkill(const std::string& key, int32_t plus);
  void ResetAllSkill();

  // --- using (skill_manager_use.cpp). CharacterInventory::UseSkill calls this, and starts the cooldown.
  bool UseSkill(const std::string& key);
  // Tells the skill's slot whether another press will set off what the skill has placed.
  void ActtvatedUseSkill(const std::string& skillKey, bool ready, Ref<CharacterInventory> iventory);
  void CancelSkills() { CancelSkills("CAPTAIN_5"); }
  void CancelSkills(const std::string& key);

  // --- costs (skill_manager_costs.cpp)
  bool IsCanPaySkill(const std::string& key);  // says why not
  void PaySkill(const std::string& key);
  void PayLatestSkillUsed();
  // One postponed use is settled ahead of the others: paid now that it has worked, or struck off as it has not.
  void PayPostponed(const std::string& key);
  bool DropPostponed(const std::string& key);

  void created() override;
  void frame() override;

 private:
  void openByJobLevel(int jobIndex, int jobLevel, int jobClass);
  void grant(CharacterInventory& inventory, int jobIndex, int classIndex);
  bool swing(CaptainSkill5& aim);
  void setOffCharges();
  void spawn(const std::shared_ptr<SkillData>& skill, PlayerCharacter& player);

  std::unordered_map<std::string, std::shared_ptr<SkillData>> byKey_;
};
