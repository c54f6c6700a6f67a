#pragma once
#include "engine/base/color.h"
#include "engine/objects/component.h"
#include "engine/sound/sound.h"

class AIController;
class NPCCharacter;
class Particles;
class PlayerCharacter;

// An animal that carries the player and ploughs on command: it runs ahead the way the player faces and leaves finished
// planting holes behind.
class AnimalDiger : public Component {
 public:
  Ref<NPCCharacter> Character;
  Ref<AIController> AI;
  Ref<Object> Saddle;

  bool IsDiging = false;
  float DigDelay = 0.2f, Ranged = 2;
  Ref<Object> DirtHole, DirtSmoke, DigVFX;  // templates
  Ref<Object> Digger;                       // the plough
  Ref<Particles> FX;                        // as it begins and stops
  Color DirtColor{1, 0, 0};
  Sound OrderSFX;

  void Carry();
  void Pop();
  void DigingRun();
  void releaseNPC();

  void enabled() override;
  void frame() override;
  void lateFrame() override;
  void disabled() override;

 private:
  void hurry(PlayerCharacter& player);
  void dig();
  void tearUpGround();
  void leaveHole();
  void puff();

  float timeDigTmp = 0, digingTime = 0;
  Vec2 checkedAt_;  // where it stood when it last looked whether it is stuck
  bool isCarring = false, hurries_ = false;
};
