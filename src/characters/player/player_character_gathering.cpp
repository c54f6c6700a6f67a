#include "characters/player/player_character.h"
#include "characters/player/player_input_controller.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "engine/animation/animator.h"
#include "engine/base/log.h"
#include "engine/objects/find.h"
#include "engine/time/clock.h"
#include "hud/player_hud.h"
#include "items/inventory/character_inventory.h"
#include "world/fishing/line_bait.h"
#include "world/resources/consume_pack.h"

// Picking, cutting up and fishing. The player only moves: the animation calls the blow, and the blow tells the thing.

namespace {
constexpr int kStoop = 6, kWaitForFish = 7, kPullFish = 8, kPick = 99;
}

void PlayerCharacter::act(int actionType) {
  if (!animator) return;
  animator->Speed = 1;
  animator->SetInt("ActionType", actionType);
  animator->SetTrigger("Action");
}

Routine PlayerCharacter::faceDelay(float face, float seconds) {
  if (!Input) co_return;
  Input->AxisAddmore = {face, 0};
  co_await Seconds(seconds);
  if (Input) Input->AxisAddmore = {};
}

void PlayerCharacter::turnTo(const Object& target, float seconds) {
  const float away = target.Position().x - object().Position().x;
  if (away == 0) return;
  Quorvel.FaceSide = away > 0 ? 1 : -1;
  Run(faceDelay(away > 0 ? 0.01f : -0.01f, seconds));
}

void PlayerCharacter::face(const Object& target) const {
  if (Input) Input->FlipTo(target.Position().x < object().Position().x ? 1 : -1);
}

// A reach that a blow has swallowed is begun anew, not called off.
bool PlayerCharacter::isPicking(const Ref<Object>& target) const {
  return target == ObjectHavesting && animator && animator->StateTag() == "pick";
}

void PlayerCharacter::reachFor(const Ref<Object>& target, int actionType) {
  ObjectHavesting = target;
  MainUsingType = DoActionType::Havest;
  attacking = doActive = false;
  if (animator && !animator->IsInTransition()) act(actionType);
}

void PlayerCharacter::Havest(Ref<Object> target) {
  GetUp();
  StopMove(0.3f);
  timeObjectHavestTmp = 0;
  if (!target || isPicking(target)) {
    ObjectHavesting = {};
    return;
  }
  IsPickingGore = ReadyState = false;
  if (!IsAlive || IsDisabled || IsSelling) return;
  turnTo(*target, 0.2f);
  reachFor(target, kPick);
}

void PlayerCharacter::HavestGore(Ref<Object> target) {
  if (!target || IsSelling) return;
  GetUp();
  turnTo(*target, 0);
  face(*target);
  timeObjectHavestTmp = 0;
  Show(KnifeHavest);
  MainUsingType = DoActionType::Havest;
  if (isPicking(target)) {
    ObjectHavesting = {};
    return;
  }
  ReadyState = false;
  IsPickingGore = true;
  if (!IsAlive || IsDisabled) return;
  Log::Info("Must Havest Gore <color=yellow>", target->Name(), "</color>");
  reachFor(target, kStoop);
}

void PlayerCharacter::PlaySoundHavesting() {
  if (!ObjectHavesting) return;
  if (IsPickingGore)
    ObjectHavesting->SendUpward("GoreHavesting");
  else
    PlayOneOf(NormalPickSFX, ObjectHavesting->Position());
}

void PlayerCharacter::PickingUp() {
  attacking = false;
  if (!IsAlive || IsDisabled || Clock::Now() - atkTimeTmp < 0.2) return;
  atkTimeTmp = Clock::Now();
  MainUsingType = DoActionType::Pickup;
  if (animator && !animator->IsInTransition()) act(kStoop);
}

void PlayerCharacter::ReceiveItemPack(ConsumePack& pack) {
  if (!Inventory) return;
  const int32_t number = Numbers::ToInt(pack.Number);
  pack.IsConsumed = Inventory->AddItemByItemDataTest(pack.Item, number, false);
  if (pack.IsConsumed) Inventory->AddItemByItemData(pack.Item, number);
}

void PlayerCharacter::DoFishing() {
  if (const Ref<LineBait> line = Find::First<LineBait>()) line->CreateBaitLine();
  if (FishedArea && Quorvel.HUD) Quorvel.HUD->OpenFishing(FishedArea);
}

void PlayerCharacter::FightFish(int state) {
  if (!animator || (state != 0 && state != 1)) return;
  act(state == 1 ? kPullFish : kWaitForFish);
  IsFishing = true;
}
