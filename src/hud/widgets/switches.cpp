#include "hud/widgets/switches.h"

#include <algorithm>

#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/ext/panels.h"
#include "core/quorvel.h"
#include "engine/drawing/sprite.h"
#include "engine/time/clock.h"
#include "engine/ui/controls.h"
#include "hud/player_hud.h"
#include "world/sky/moving_light.h"

DESCRIBE(RenderingDelay, Component) { FIELDS(PointLightCreator, RenderObject, Delay, Enable) }
DESCRIBE(InvertSee, Component) { FIELDS(WatchObject, DependObject) }
DESCRIBE(PairEnabled, Component) { FIELDS(Enable, Object1, Object2) }
DESCRIBE(WhyOff, Component) { FIELDS(Text, TextENG) }
DESCRIBE(SeeController, Component) {
  FIELDS(BTRelation, BTQuest, BTInventory, BTCraft, T_relation, T_quest, T_inventory, T_craft)
}
DESCRIBE(ShowDuraion, Component) { FIELDS(Duration) }
DESCRIBE(OpenDialoger, Component) { FIELDS(DialogPanel, OpenSound, CloseSound) }
DESCRIBE(MobileDisable, Component) {}
DESCRIBE(MobilePlantformModule, Component) { FIELDS(Object, MobileEnable, Destroy) }
DESCRIBE(PCDisable, Component) { FIELDS(OnPlayerName, OnEditor, DestroyDisable) }
DESCRIBE(ShowWhenStoreReady, Component) { FIELDS(IsActive, Targets) }

void WhyOff::pointerClicked(const PointerPress&) {
  if (const Ref<Control> control = Get<Control>(); control && !control->Usable) Notice(TextENG, Text, {}, "whyoff");
}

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

void InvertSee::frame() {
  const bool isAnyThere = std::ranges::any_of(WatchObject, IsShown);
  ShowAll(DependObject, !isAnyThere);
}

void PairEnabled::frame() {
  if (Object1) Show(Object2, Object1->IsShown() != Enable);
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

void OpenDialoger::frame() {
  if (!DialogPanel || DialogPanel->IsShown() == openned_) return;
  openned_ = !openned_;
  if (const Sound& sound = openned_ ? OpenSound : CloseSound) Quorvel.Play2DSound(sound, true);
}

void MobilePlantformModule::frame() {
  if (!Destroy) return;
  for (const Ref<::Object>& child : object().Children())
    if (!child->HasTag("GameController")) child->Destroy();
}

void PCDisable::lateFrame() { stillWork = Quorvel.Player() && Quorvel.Player()->Name == OnPlayerName; }
