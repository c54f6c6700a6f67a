#pragma once
#include <string>
#include <vector>

#include "engine/objects/component.h"
#include "engine/sound/sound.h"

class CharacterInventory;
class GUIWarpLoader;
class Label;

// A journey on offer.
struct WarpStructure {
  std::string Name, Map, SceneKey;
  int Price = 0;         // 0: free
  float TimeTravel = 0;  // game seconds
};

// One row of the list of journeys.
class GUIWarpInstance : public Component {
 public:
  bool BySkill = false;
  std::string MapUID, Map, Name;
  int Price = 0;
  Ref<Label> PriceText, NameText;
  float TimeTravel = 0;
  Ref<GUIWarpLoader> Loader;
  Sound FailSound, WarpSound;
  Ref<Object> GoldIcon;
  bool IsSelected = false;
  Ref<Object> JoySelector;

  void Warp();

  void started() override;
  void frame() override;

 private:
  bool canPay() const;
  void refuse();
  static Routine goWarp(Ref<GUIWarpInstance> row);
  void leave(CharacterInventory& purse);
};

// The list of journeys that a boatman, a merchant or a skill offers.
class GUIWarpLoader : public Component {
 public:
  bool BySkill = false;
  Ref<GUIWarpInstance> WarpObj;  // the template of a row
  Ref<Object> Canvas;
  float Space = 52;  // from row to row
  std::vector<Ref<GUIWarpInstance>> Warps;

  void LoadWarp(const std::vector<WarpStructure>& warps);
  void Close();

  void enabled() override;
};
