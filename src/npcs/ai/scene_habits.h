#pragma once
#include <string>
#include <vector>

#include "engine/objects/component.h"
#include "engine/sound/sound.h"

class AIController;
class NPCCharacter;
class ObjectOnTime;

// During the water festival a villager takes a bucket and goes for whoever comes near.
class AISongkran : public Component {
 public:
  int ActiveOnMonth = 0, ActiveOnDay = 0;
  int ActiveOnDayEnd = 30;  // the first day after it
  Ref<Object> Bukket, SongkranEffect;
  std::vector<Sound> SongkranSound;

  bool isOk() const;

  void created() override;
  void frame() override;

 private:
  void celebrate();
  void behave();

  Ref<AIController> ai;
  Ref<NPCCharacter> npc;
  bool oldCanFight = false;
  std::vector<std::string> oldTagetTag;
};

// Never stands still: it always heads for where its brain wants to be.
class StayingAI : public Component {
 public:
  void frame() override;
};

// Sends whoever strays into it back to a place.
class BackDirection : public Component {
 public:
  Ref<Object> DepositObj;

  void back(Ref<Object> stray);

  void touchBegan(const Touch& touch) override { touching(touch); }
  void touching(const Touch& touch) override;
};

// Somebody who takes cover.
struct ObjectHide {
  std::string NPCKey;
  std::vector<Sound> SFX;
  bool Hided = false;
  float TimeTmp = 0;
  Ref<Object> HideFX;
  Ref<ObjectOnTime> onTime;
  Ref<NPCCharacter> obj;

  void FindObj();
  void Hiding();
  void Show();
  void Wait();  // each frame in cover
};

// People vanish while something fierce is near them, and come out three seconds after it has gone.
class HideWhenEnemyClosed : public Component {
 public:
  std::vector<ObjectHide> HideObjects;
  float HideDistance = 5;
  std::string EnemyTag = "Enemy";
  Ref<ObjectOnTime> OnTime;
  Ref<Object> HideFX;

  void created() override;
  void frame() override;

 private:
  bool isThreatened(const NPCCharacter& person) const;
};
