#include "world/building/gui_upgrade.h"

#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "engine/base/log.h"
#include "engine/base/texts.h"
#include "engine/objects/find.h"
#include "engine/ui/graphics.h"
#include "engine/ui/ui_rect.h"
#include "hud/player_hud.h"
#include "hud/widgets/item_need_gui.h"
#include "world/building/needs.h"
#include "world/building/upgrades.h"

DESCRIBE(GUIUpgrade, Component) {
  FIELDS(KeyAfterUpdgraded, itemsNeed, HeaderText, TextHeader, DrawCanvas, ItemNeed, ButtonUpgrade)
  METHODS(Upgrading, Close)
}

void GUIUpgrade::enabled() {
  if (TextHeader.size() >= 2) SetText(HeaderText, Tr(TextHeader[0], TextHeader[1]));
  if (DrawCanvas && ItemNeed) listNeeds();
  frame();
}

void GUIUpgrade::listNeeds() {
  DrawCanvas->object().DestroyChildren();
  float height = 0;
  for (const ItemFree& need : itemsNeed) {
    const Ref<Object> row = Object::Copy(ItemNeed->object(), DrawCanvas->object());
    if (!row) return;
    row->Get<ItemNeedGUI>()->Item = need;
    const Ref<UiRect> place = row->Need<UiRect>();
    place->At = {0, -height};
    height += place->Height();
  }
  DrawCanvas->SetHeight(height);
}

void GUIUpgrade::frame() {
  if (!HeadText.empty()) SetText(HeaderText, HeadText);
  Show(ButtonUpgrade, Needs::AreHeld(itemsNeed));
}

void GUIUpgrade::Upgrading() {
  if (!object().IsActive() || !Quorvel.playerManager || !Needs::Pay(itemsNeed)) return Quorvel.PlayErrorSound();
  record();
  if (Quorvel.HUD) Quorvel.HUD->CloseAll();
  Quorvel.ShowText(HeadText + Tr("!", "แล้ว"));
  if (Upgrader) Upgrader->SendUpward("Upgrade");
  Quorvel.playerManager->SaveGame();
}

void GUIUpgrade::record() const {
  if (Texts::Contains(KeyAfterUpdgraded, "FARM")) {
    Quorvel.KeySaveNumber.push_back(KeyAfterUpdgraded);
    Log::Info("Upgrade Farm <color=yellow>", KeyAfterUpdgraded, "</color>");
    return;
  }
  Quorvel.playerManager->SetEvented(KeyAfterUpdgraded);
  Log::Info("<color=yellow>Upgrading...</color>");
  if (const Ref<UpgradeHouse> house = Find::First<UpgradeHouse>()) {
    house->Upgrade();
    house->PlaySound();
  }
}

void GUIUpgrade::Close() {
  Quorvel.PlayButtonSound(false, "Close");
  if (Quorvel.HUD) Quorvel.HUD->CloseAll();
}
