#include "world/fishing/line_bait.h"

#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/drawing/shapes.h"
#include "hud/player_hud.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"

DESCRIBE(LineBait, Component) { FIELDS(WeaponObject, BaitPoint, DropWaterFX, PickupFishFX) }

static Color lineColorOf(const Ref<ItemData>& rod) {
  if (rod && rod->ItemKey == "BETE") return {1, 1, 1, 0.5f};
  if (rod && rod->ItemKey == "BETE3") return {1, 0, 0.3f, 0.8f};
  return {0, 1, 0, 0.5f};
}

void LineBait::started() {
  line_ = Get<LineDrawing>();
  if (!line_) return;
  line_->SetEnabled(true);
  line_->InWorld = true;
}

void LineBait::CreateBaitLine() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!BaitPoint || !player) return;
  hookPosition = player->FishingPosition + Vec3(static_cast<float>(Chance::Whole(-100, 100) / 20), 0);
  lineShow = true;
  if (!line_) return;
  line_->StartColor = line_->EndColor = lineColorOf(player->Inventory ? player->Inventory->GetCarryItem() : nullptr);
  if (dropFX_) dropFX_->Destroy();
  dropFX_ = SpawnEffect(DropWaterFX, hookPosition);
}

void LineBait::CompletedFishing() { SpawnEffect(PickupFishFX, hookPosition, 3); }

// Late, when the arm that holds the rod has moved.
void LineBait::lateFrame() {
  if (!WeaponObject || !BaitPoint || !line_ || !Quorvel.HUD) return;
  if (Quorvel.HUD->IsFishing()) {
    if (std::exchange(lineShow, true)) line_->Points = {BaitPoint->Position(), hookPosition};
    return;
  }
  lineShow = false;
  line_->Points.clear();
  if (dropFX_) dropFX_->Destroy();
}
