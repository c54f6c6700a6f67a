#pragma once
#include <vector>

#include "engine/objects/component.h"
#include "engine/pictures/picture.h"
#include "engine/sound/sound.h"

class Particles;
class Sprite;

enum class RuinType { None, Damage, Defend, MoveSpeed, AttackSpeed };

// One blessing that a ruin can hold.
struct RuinPickerType {
  RuinType Type = RuinType::None;
  float Value = 0, Duration = 0;
  Sound PickSound;
};

// A crystal that is sometimes found under the open sky. It breaks at the player's touch and gives a buff for a while,
// if it can one that the player doesn't have yet.
class Ruin : public Component {
 public:
  std::vector<RuinPickerType> PickType;
  std::vector<Picture> Icons;  // move speed, attack speed, damage, defence
  Ref<Sprite> IconShow;
  Ref<Particles> PickFX;  // without it there is no buff
  RuinPickerType TypeOfRuin;
  std::vector<Sound> BreakSound;

  void OnStart();
  void SetType();

  void frame() override;
  void touchBegan(const Touch& touch) override;

 private:
  void bless() const;
  Picture icon_;
};
