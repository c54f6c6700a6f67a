#include "hud/controls/touch_controller.h"

#include "core/game_data.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"

DESCRIBE(TouchController, Component) { FIELDS(BaseCanvas, JoyStick, ReloadButton) }
DESCRIBE(TouchControllerControl, Component) {
  FIELDS(ControllerElement, OnStart)
  METHODS(Hide)
}
DESCRIBE(KeepTouchScale, Component) { FIELDS(BT) }

void TouchController::enabled() {
  if (Quorvel.gameData) Quorvel.gameData->Toucher = *this;
}

void TouchController::lateFrame() {
  constexpr Vec2 kSticksShare{0.4f, 0.35f};
  if (BaseCanvas && JoyStick) JoyStick->Size = BaseCanvas->DrawnSize() * kSticksShare;
  if (ReloadButton) showReload();
}

void TouchController::showReload() {
  const Ref<CharacterInventory> bag = Played::Inventory();
  const ItemStack held = bag ? bag->GetPrimaryEquipCollector() : nullptr;
  const Ref<ItemData> item = held ? held->Item : nullptr;
  ReloadButton->object().Show(item && item->AmmoMax > 0 && item->Mod.UseType == DoActionType::Throw &&
                              !item->IsOwnAmmunition());
  const bool canReload =
      item && item->Mod.Consume && bag->CheckItemNumber(item->Mod.Consume, 1) && held->Ammo < item->AmmoMax;
  ReloadButton->Tint.a = !item ? 1 : canReload ? 100 / 255.0f : 0.05f;
}

void TouchControllerControl::started() {
  Hide(false);
  OnStart.Call();
}

void TouchControllerControl::Hide(bool show) { ShowAll(ControllerElement, show); }

void KeepTouchScale::enabled() {
  for (const Ref<PadButton>& button : BT)
    if (button) button->object().SetScale(1);
}
