#include "bouts.h"

#include "devtools/walks/outfits.h"
#include "late_game.h"
#include "life.h"

const std::vector<Bout>& Bouts::All() {
  static const std::vector<Bout> all = {
      {"NPCS/AEWWY", 18},   {"NPCS/GENB", 38},    {"NPCS/COVITBOSS", 36},      {"NPCS/ABBOSS", 51},
      {"NPCS/SUNDANB", 54}, {"NPCS/BOSS", 60},    {"Creatures/AngryGoat", 62}, {"Creatures/HeardGoat", 64},
      {"NPCS/TIGER", 20},   {"NPCS/GHOSTCAP", 44}};
  return all;
}

BoutResult Bouts::Fight(const Bout& bout, int32_t job, Manner manner, uint32_t seed) {
  constexpr float kPatience = 240;
  const auto groundAt = [](float x) { return Facade::GetGroundTouch({x, 8}) + Vec2(0, 0.05f); };
  Life::Begin(bout.Level, job, seed);
  LateGame::Travel("skillfield", "skillfield");
  Skills skills(job);
  skills.KeepThreeForFights();
  Outfits::Give(bout.Level);  // its provisions, as one would carry them
  LateGame::Pass(0.5f);
  Quorvel.Player()->object().SetPosition(groundAt(24));
  const Ref<NPCCharacter> foe = Object::Copy(Templates::Load(bout.Foe), groundAt(30))->Get<NPCCharacter>();
  BoutResult result;
  FairFighter fighter(manner);
  for (float left = kPatience; left > 0 && foe && foe->IsAlive && Quorvel.Player()->IsAlive; left -= Clock::kFrame) {
    fighter.Fight(foe);
    if (!fighter.HoldsBack(*foe)) skills.Use();
    if (Quorvel.TimeScale <= 0) Quorvel.Player()->CloseAll();
    result.FoesHealth = std::max(0.0f, foe->HealthPoint / foe->HealthPointMax);
    Frame::Run(false);
  }
  result.Won = !foe || !foe->IsAlive;
  if (result.Won) result.FoesHealth = 0;
  result.Tally = fighter.Tally();
  Life::End();
  return result;
}
