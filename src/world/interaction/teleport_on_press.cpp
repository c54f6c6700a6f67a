#include "world/interaction/teleport_on_press.h"

#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "core/travel/player_manager.h"
#include "core/travel/scene_loader.h"
#include "engine/objects/find.h"
#include "hud/controls/gui_interactive.h"
#include "world/interaction/interactive_trigger.h"
#include "world/vehicles/bike.h"

ENUM(EnterTypeWay, None, Enter, Exit)

DESCRIBE(TeleportOnPress, Component) {
  FIELDS(spawner, EnterScene, EnterSceneKey, TimeTravel, EnterWay, ClearFreeBike)
  METHODS(Select, ApplyKey, clearFreeBike)
}

// After a dream the way out leads to where the player was before it.
static std::string sceneBeforeDream() { return Quorvel.playerManager->PlayerUID + "_LASTPREV"; }

void TeleportOnPress::started() {
  if (const Ref<InteractiveTrigger> trigger = Get<InteractiveTrigger>()) {
    trigger->IsProp = true;
    trigger->SizeIcon = 0.5f;
    trigger->DelayShowTime = 1;
    namesItsWay_ = trigger->HeaderText.empty();
  }
  if (EnterWay == EnterTypeWay::Exit) learnWayBack();
  NameAgain();
}

// At once: whoever turns round at the door must not come out somewhere else.
void TeleportOnPress::learnWayBack() {
  const Ref<SceneLoader> loader = Quorvel.sceneLoader;
  if (!loader || !Quorvel.playerManager || loader->PreviousScene.empty()) return;
  EnterSceneKey = loader->SceneKey;
  const std::string before = SaveTool::GetString(sceneBeforeDream());
  EnterScene = before.empty() ? loader->PreviousScene : before;
  namesItsWay_ = true;
}

void TeleportOnPress::NameAgain() {
  const Ref<InteractiveTrigger> trigger = Get<InteractiveTrigger>();
  if (!trigger || !namesItsWay_) return;
  trigger->HeaderText = Quorvel.GetLevelName(EnterScene);
  if (trigger->ActiveTrigger) trigger->ActiveTrigger->object().Destroy();  // it still shows the former name
}

void TeleportOnPress::Select() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player || !player->IsAlive) return;
  SaveTool::SetString(sceneBeforeDream(), "");
  Quorvel.playerManager->Teleporting(this);
}

void TeleportOnPress::clearFreeBike() {
  if (!ClearFreeBike) return;
  for (const Ref<Bike>& bike : Find::All<Bike>())
    if (bike->IsFreeBike) bike->Pop();
}
