#include "characters/player/player_character.h"
#include "core/ext/later.h"
#include "core/quorvel.h"
#include "hud/player_hud.h"
#include "world/building/gui_upgrade.h"
#include "world/fishing/fishing_area_active.h"
#include "world/fishing/gui_fishing.h"

// The panels for fishing, and for a better house or farm.

bool PlayerHUD::IsFishing() const { return FishingGui && FishingGui->Area && FishingGui->Area->isFightingFish; }

bool PlayerHUD::IsFishingGUI() const {
  return FishingGUI && FishingGUI->ButtonHook && FishingGUI->ButtonHook->IsActive();
}

void PlayerHUD::OpenFishing(Ref<FishingAreaActive> area) {
  closeJournal();
  if (!FishingGui) return;
  FishingGui->object().Show(bool(area));
  if (!area) {
    if (Quorvel.Player()) Quorvel.Player()->IsFishing = false;
    return;
  }
  area->isFightingFish = true;
  area->fishPower = 0;
  FishingGui->Area = area;
  Run(Later(1, [this] {
    if (IsFishing() && Quorvel.Player()) Quorvel.Player()->IsFishing = true;
  }));
}

void PlayerHUD::OpenUpgrade() {
  closeJournal();
  if (!UpgradeGUI) return;
  UpgradeGUI->KeyAfterUpdgraded = "UPGRADED";
  UpgradeGUI->object().Show();
}

void PlayerHUD::OpenUpgradeNeed(Ref<Object> upgrader, const std::string& suffix, const std::string& header,
                                const std::vector<ItemFree>& needs) {
  closeJournal();
  if (!UpgradeGUI) return;
  UpgradeGUI->Upgrader = upgrader;
  UpgradeGUI->KeyAfterUpdgraded = suffix;
  UpgradeGUI->HeadText = header;
  UpgradeGUI->itemsNeed = needs;
  UpgradeGUI->object().Show();
}
