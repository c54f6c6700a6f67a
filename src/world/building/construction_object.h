#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/sound/sound.h"
#include "world/placed/object_placed.h"

class CharacterInventory;
class InteractiveTrigger;
class ItemData;

// One step of a building: so many of one material.
struct ConstructionProcess {
  Ref<ItemData> ItemNeed;
  int32_t Number = 0;
};

// A building site. The player brings its materials step by step, as many as there are in the bag, until it stands.
class ConstructionObject : public ObjectPlaced {
 public:
  std::vector<ConstructionProcess> Processing;
  int32_t currentForm = 0;    // steps that are done
  int32_t ItemInBuilded = 0;  // brought for the present one
  bool BuildedReady = false;  // its parts have been told that it stands
  Ref<InteractiveTrigger> BuildTrigger;
  Ref<Object> BuildForm, CompleteForm;
  Ref<Object> FrameForm;  // stands on the site from the first step on
  std::vector<Sound> SoundBuilding, SoundDryBuild, SoundBuilded, RemoveSFX;  // a step, too little, the end, torn down
  Ref<Object> BuildFX, BuildDryFX, RemoveEffect;
  Vec3 RemoveOffset{0, 1, 0};

  bool IsComplete() const { return currentForm >= std::ssize(Processing); }
  bool IsCanBuild(const Ref<CharacterInventory>& inventory) const { return bool(inventory); }
  void BuildProcess();
  void RemoveThis();  // asks first
  static void AskToDestroy(const std::string& consequence, const std::function<void()>& destroy);
  void ClearOption();
  void clearOption() { ClearOption(); }
  void ShowLatestForm();
  static void callComponentToChild(const Ref<Object>& part, const std::string& message);
  void ApplyData(const std::string& data);
  void PrepareData();

  void frame() override;

 private:
  const ConstructionProcess& step() const { return Processing[static_cast<size_t>(currentForm)]; }
  void finishStep();
  void showNeed();
  std::string whatBecomesOfIt() const;  // when it is torn down
  void tearDown();
};

// Shows from outside that the farm within has been upgraded.
class ConstructionUpgraded : public Component {
 public:
  Ref<Object> Upgraded;

  void ApplyKey(const std::string& key);
};

// A building that is put down whole, and gathers experience.
class BuildingObject : public ObjectPlaced {
 public:
  int32_t Level = 0, Exp = 0, ExpMax = 10;

  void ApplyData(const std::string& data);
  void PrepareData();

  void created() override { tellKey(); }
};
