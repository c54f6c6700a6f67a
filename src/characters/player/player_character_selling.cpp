#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "engine/animation/animator.h"
#include "engine/base/chance.h"
#include "engine/base/log.h"
#include "engine/time/clock.h"
#include "hud/player_hud.h"
#include "skills/skill_data.h"

// The player at a street stall: it sits, and now and then a customer comes.

void PlayerCharacter::Selling() {
  if (!IsGround || IsRested) {
    Run(sitThenSell());
    return;
  }
  takePlaceAtStall();
}

void PlayerCharacter::takePlaceAtStall() {
  IsSelling = true;
  StopReloading();
  if (!animator) return;
  animator->Speed = 1;
  animator->SetInt("ActionType", -11);
  animator->SetTrigger("Action");
}

Routine PlayerCharacter::sitThenSell() {
  Rest(0);
  co_await Seconds(0.5f);
  if (IsGround) takePlaceAtStall();
}

Routine PlayerCharacter::sellThenSit() {
  StopSelling();
  co_await Seconds(0.5f);
  SitRest(true);
}

void PlayerCharacter::StopSelling() {
  if (!IsSelling) return;
  Rest(0);
  GoIdle();
  IsSelling = false;
}

void PlayerCharacter::OnRemoveItem() {
  StopSelling();
  if (Quorvel.HUD) Quorvel.HUD->CloseShopSelling();
}

void PlayerCharacter::waitForCustomers() {
  if (!IsSelling) {
    if (sellingProps) sellingProps->Destroy();
    sellingProps = {};
    return;
  }
  if (Quorvel.TimeScale <= 0) return;
  if (!sellingProps) sellingProps = SpawnEffect(SellingProps, object().Position());
  if (cooldownSell > 0) {
    cooldownSell -= Clock::FrameTime();
    return;
  }
  bool merchant = Status.JobIndex == static_cast<int>(JobsName::Merchant);
  if (Chance::Percent(5 + (merchant ? 20 + 20 * BonusSellingShop : 0))) {
    Log::Info("Must open <color=yellow>sell</color>");
    if (Quorvel.HUD) Quorvel.HUD->OpenShopSelling();
  }
  cooldownSell = static_cast<float>(Chance::Whole(0, 3));
}
