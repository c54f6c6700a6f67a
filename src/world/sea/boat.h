#pragma once
#include <memory>
#include <vector>

#include "core/map/warp_loader.h"
#include "items/pickups/item_drop.h"

class InteractiveTrigger;
class ItemNeedGUI;
class SkillData;

// The ribs on the shore, until the player has built the boat.
class BuildBoat : public Component {
 public:
  void Build();

  void enabled() override { frame(); }
  void frame() override;
};

// The window that lists what the boat needs, and builds it.
class GUIBuildBoat : public Component {
 public:
  std::vector<ItemFree> itemsNeed;
  Ref<Label> Header;
  Ref<Object> DrawCanvas, ButtonUpgrade;
  Ref<ItemNeedGUI> ItemNeed;  // template of a row
  std::vector<Sound> BuildSounds;

  void StartBuild(Ref<BuildBoat> builder);
  void Building();
  void Close();

  void enabled() override;
  void frame() override;

 private:
  Ref<BuildBoat> currentBuilder;
};

// The raft's journeys. They grow with the captain's skill and with the places that the player has reached.
class RaftController : public Component {
 public:
  std::vector<WarpStructure> Warps;
  std::vector<WarpStructure> SpecialWarps;  // one for each level of the skill
  std::vector<WarpStructure> UsedToWarp;

  void OpenRaftController();

  void started() override;
  void frame() override;

 private:
  void offer(const WarpStructure& warp);

  std::shared_ptr<SkillData> skill;
};

// A boat can be boarded while it is there.
class BoatObject : public Component {
 public:
  Ref<InteractiveTrigger> TeleportorTrigger;

  void enabled() override;
  void disabled() override;
};
