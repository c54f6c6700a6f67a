#pragma once
#include <string>
#include <vector>

#include "engine/objects/component.h"
#include "engine/sound/sound.h"
#include "items/pickups/item_drop.h"

class InteractiveTrigger;
class LevelConfig;

// A plan on the wall: it opens the list of what a better house costs.
class HouseUpgrader : public Component {
 public:
  std::string ENGHeader, THHeader;
  std::string Suffix = "UPGRADED";  // what is recorded when it is paid
  std::vector<ItemFree> itemsNeed;

  void OpenUpgrader();
};

// The same in a farm building. Each of them is upgraded by itself.
class FarmUpgrader : public HouseUpgrader {
 public:
  FarmUpgrader() { Suffix.clear(); }

  Ref<Object> Upgraded;
  Ref<InteractiveTrigger> Triiger;
  std::vector<Sound> SoundSuccess;

  static std::string SaveKeyOf(const std::string& sceneKey);
  void Upgrade();

  void started() override { Run(restore()); }

 private:
  Routine restore();
  void showUpgraded();
};

// The two looks of the house from within.
class UpgradeHouse : public Component {
 public:
  std::vector<Ref<Object>> Houses;  // plain, upgraded
  std::string Evented;              // the flag that means upgraded
  std::vector<Sound> UpgradeSound;
  Ref<InteractiveTrigger> SleepingBag;
  bool inspected = false;  // the mat is in use; the bed that replaces it takes that over

  void Upgrade();
  void PlaySound();

  void started() override;
  void frame() override;
};

// What shows from outside whether the house is upgraded.
class UpgradedHouse : public Component {
 public:
  std::vector<Ref<Object>> EnableObjects, DisableObjects;

  void lateFrame() override;
};

// The sign on a field that is for sale. Once that is bought the scene is the player's own, and the sign is gone.
class SellField : public Component {
 public:
  Ref<LevelConfig> Config;
  int32_t Price = 1000000;
  std::string KeyEvented = "BUYFIELD";

  void BuyField();  // asks first

  void frame() override;

 private:
  void buy();
};
