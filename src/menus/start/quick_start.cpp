#include "menus/start/quick_start.h"

#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "core/travel/scene_loader.h"
#include "engine/app.h"
#include "engine/data/scenes.h"
#include "engine/data/templates.h"
#include "menus/settings/settings.h"
#include "persistence/game/character_manager.h"
#include "skills/skill_manager.h"

static void chooseCharacter(CharacterManager& roster) {
  if (roster.GetPlayers().empty()) roster.RegisterPlayer(Quorvel.GetUniqueID(), "3,1,1", "Tester", 0);
  const std::vector<CharacterSet> all = roster.GetPlayers();
  const size_t last = static_cast<size_t>(SaveTool::GetInt("CHARINDEX"));
  roster.SelectPlayer(all[last < all.size() ? last : 0].UID);
}

static Routine endWaiting() {
  co_await Until([] { return !Scenes::IsLoading() && !Scenes::Current().empty(); });
  co_await NextFrame();
  Quorvel.StopWaiting("loadingscene");
}

void QuickStart() {
  const std::string& scene = App::Options().scene;
  if (!Object::Copy(Templates::Load("Game/Root"))) return;
  Object::Copy(Templates::Load("HUD/HUD"));
  Settings::Load();
  if (scene == "menu" || !Quorvel.character) return;
  if (const Ref<SkillManager> skills = SkillManager::OfGame()) skills->ResetAllSkill();
  chooseCharacter(*Quorvel.character);
  if (Quorvel.sceneLoader) {
    Quorvel.sceneLoader->StayingScene = scene;
    Quorvel.sceneLoader->PreviousScene = Quorvel.sceneLoader->HomeScene;
  }
  Quorvel.IsPlaying = true;
  RunLasting(endWaiting());
}
