#include "characters/player/player_character.h"
#include "engine/data/templates.h"
#include "engine/drawing/painter_frame.h"
#include "engine/objects/find.h"
#include "figures.h"
#include "items/definitions/item_data.h"
#include "npcs/ai/ai_controller.h"
#include "npcs/character/npc_character.h"
#include "skills/objects/skill_base.h"
#include "skills/skill_manager.h"
#include "visit.h"

namespace {
// Twenty boars that stand in front of the player and outlast everything.
std::vector<Ref<Object>> crowdAhead(const PlayerCharacter& player) {
  std::vector<Ref<Object>> crowd;
  for (int i = 0; i < 20; ++i) {
    const float ahead = -player.object().Scale().x * (1.5f + 0.2f * static_cast<float>(i));
    crowd.push_back(Object::Copy(Templates::Load("NPCS/WILD"), player.object().Position() + Vec3(ahead, 0)));
    const Ref<NPCCharacter> boar = crowd.back()->Get<NPCCharacter>();
    boar->HealthPoint = boar->HealthPointMax = 1e7f;
    crowd.back()->Get<AIController>()->IsStayed = true;
  }
  return crowd;
}

// The first three quarters of a second of a use.
void use(SkillData& skill, const std::function<void()>& frame) {
  PlayerCharacter& player = *Quorvel.Player();
  player.object().SetPosition(Vec2(22, 0.05f));
  const std::vector<Ref<Object>> crowd = crowdAhead(player);
  skill.Level = 5;
  for (SkilledValuesData& level : skill.SkillActives.LevelValues) level.SkilledEnergyCost = level.SkilledMoneyCost = 0;
  for (int i = 0; i < 30; ++i) Frame::Run(false);
  if (!SkillManager::OfGame()->UseSkill(skill.Skill->ItemKey))
    std::printf("%s was refused\n", skill.Skill->ItemKey.c_str());

  for (int i = 0; i < 45; ++i) frame();
  for (const Ref<Object>& boar : crowd)
    if (boar) boar->Destroy();
  for (const Ref<SkillBase>& left : Find::All<SkillBase>()) left->object().Destroy();
  for (int i = 0; i < 240; ++i) Frame::Run(false);
}

double medianFrame(SkillData& skill) {
  std::vector<double> times;
  use(skill, [&] { times.push_back(bench::OwnFrame()); });
  std::ranges::sort(times);
  return times[times.size() / 2];
}

double fullestPicture(SkillData& skill) {
  double most = 0;
  use(skill, [&] {
    Frame::Run(true);
    most = std::max(most, Painter::LastCounts().screens);
  });
  return most;
}

// Of those that strike many, or often.
double heaviestSkill(double (*measure)(SkillData&)) {
  Visit visit("skillfield", 11, false);
  Quorvel.Player()->Immortal = true;
  Painter::MeasureScreens(measure == fullestPicture);
  double worst = 0;
  for (const char* key : {"SOLDIER7", "GUARD7", "MERCHANT3", "WIZARD5", "FARMER5"})
    worst = std::max(worst, measure(*SkillManager::Find(key)));
  return worst;
}
}  // namespace

static const bool skillsAreMeasured =
    bench::Measure{"a frame with the heaviest skill among 20 foes, without the driver", "ms",
                   [] { return heaviestSkill(medianFrame); }, 1.9}
        .Add() &&
    bench::Measure{"what its fullest picture fills", "screens", [] { return heaviestSkill(fullestPicture); }, 3.5}
        .Add();
