#include "world/building/gui_upgrade.h"

#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "engine/base/log.h"
#include "engine/base/texts.h"
#include "engine/objects/find.h"
#include "engine/ui/graphics.h"
#include "engine/ui/key_focus.h"
#include "engine/ui/rows.h"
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
  Rows::Build(DrawCanvas, ItemNeed, itemsNeed, [](ItemNeedGUI& row, const ItemFree& need) { row.Item = need; });
  KeyFocus::Surprise(0.5f);  // the second of two quick presses would pay
  frame();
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
