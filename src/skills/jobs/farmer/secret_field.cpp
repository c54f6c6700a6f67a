#include "skills/jobs/farmer/secret_field.h"

#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "core/travel/scene_loader.h"
#include "engine/base/chance.h"
#include "engine/data/scenes.h"
#include "engine/objects/find.h"
#include "hud/player_hud.h"
#include "items/item_manager.h"
#include "persistence/game_save.h"
#include "quests/story/story_line.h"
#include "skills/objects/caster.h"
#include "skills/objects/skill_steps.h"
#include "skills/skill_manager.h"
#include "world/vehicles/bike.h"

DESCRIBE(SkillMyField, SkillBase) { FIELDS(EnterSceneKey, EnterScene, TimeTravel) }
DESCRIBE(BerbFieldConfig, Component) { FIELDS(Key, Berbs, Level) }
DESCRIBE(DropOnStart, Component) { FIELDS(Items, DropNum, Force, Offset, ItemLifeTime, ToPlayer, IsDrop) }

void SkillMyField::started() {
  beginOnce(3);
  if (Quorvel.HUD) Quorvel.HUD->CloseAll();
  if (Scenes::Current() == EnterScene)
    Warn("Already here!", "คุณอยู่นี่อยู่แล้ว");
  else if (Caster::IsAlive())
    Run(travel());
}

Routine SkillMyField::travel() {
  co_await Seconds(0.5f);
  for (const Ref<Bike>& bike : Find::All<Bike>())
    if (bike->IsFreeBike) bike->Pop();
  if (Quorvel.story && Quorvel.story->CurrentStory && Quorvel.story->CurrentStory->story)
    Quorvel.story->CurrentStory->story->ClearStoryWaiting();
  Quorvel.sceneLoader->SceneKey = EnterSceneKey;
  Quorvel.playerManager->Teleport(EnterScene, TimeTravel, EnterSceneKey);
  Quorvel.ResetOptions();
}

void BerbFieldConfig::frame() {
  Log::Info("Berb Field Config");
  const std::shared_ptr<SkillData> skill = SkillManager::Find(Key);
  if (skill && skill->GetSkillValues()) Level = Numbers::ToInt(skill->GetSkillValues()->SkilledPointPlus);
  if (std::exchange(lastLevel, Level) != Level) dress();
  if (Level > 4) SetEnabled(false);
}

void BerbFieldConfig::dress() {
  int place = 1;
  for (const Ref<Object>& bush : Berbs) Show(bush, place++ >= Level);
}

void DropOnStart::started() {
  if (GameSave::IsResumedHere()) return;
  for (int dropped = 0; dropped < DropNum && !Items.empty() && Quorvel.itemManager; ++dropped) {
    const Vec2 toss(Chance::Real(-Force.x / 2, Force.x / 2), Chance::Real(0, Force.y));
    Quorvel.itemManager->DropItem(Chance::Pick(Items), 1, object().Position() + Offset, true, true, ItemLifeTime, "",
                                  toss, IsDrop, ToPlayer);
  }
}
