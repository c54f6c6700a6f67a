#include "hud/spare/switches.h"

#include "characters/player/player_character.h"
#include "core/ext/panels.h"
#include "core/quorvel.h"
#include "engine/drawing/sprite.h"
#include "engine/time/clock.h"
#include "hud/player_hud.h"
#include "world/sky/moving_light.h"

DESCRIBE(RenderingDelay, Component) { FIELDS(PointLightCreator, RenderObject, Delay, Enable) }
DESCRIBE(SeeController, Component) {
  FIELDS(BTRelation, BTQuest, BTInventory, BTCraft, T_relation, T_quest, T_inventory, T_craft)
}
DESCRIBE(ShowDuraion, Component) { FIELDS(Duration) }
DESCRIBE(MobileDisable, Component) {}
DESCRIBE(MobilePlantformModule, Component) { FIELDS(Object, MobileEnable, Destroy) }
DESCRIBE(PCDisable, Component) { FIELDS(OnPlayerName, OnEditor, DestroyDisable) }
DESCRIBE(ShowWhenStoreReady, Component) { FIELDS(IsActive, Targets) }

void RenderingDelay::set(bool on) {
  if (RenderObject) RenderObject->SetEnabled(on);
  if (PointLightCreator) PointLightCreator->SetEnabled(on);
}

void RenderingDelay::enabled() {
  timeTmp_ = 0;
  set(!Enable);
}

void RenderingDelay::frame() {
  if (timeTmp_ < Delay)
    timeTmp_ += Clock::FrameTime();
  else
    set(Enable);
}

void SeeController::frame() {
  if (!Quorvel.HUD) return;
  const std::string& action = Quorvel.HUD->lastActive;
  if (action != "OpenQuestList" && action != "OpenRelationList" && action != "OpenSetting" && action != "OpenAchiement")
    return;
  for (const Ref<UiRect>& hint : {T_quest, T_relation, T_inventory, T_craft}) Close(hint);
}

void ShowDuraion::frame() {
  timeTmp_ += Clock::FrameTime();
  if (timeTmp_ >= Duration) object().Hide();
}

void MobilePlantformModule::frame() {
  if (!Destroy) return;
  for (const Ref<::Object>& child : object().Children())
    if (!child->HasTag("GameController")) child->Destroy();
}

void PCDisable::lateFrame() { stillWork = Quorvel.Player() && Quorvel.Player()->Name == OnPlayerName; }
