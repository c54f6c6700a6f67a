#pragma once
#include <string>
#include <vector>

#include "characters/damage/damage_manager.h"

class Particles;

// Small things that make the player happier or wiser.

// A place to pray. All shrines share one health in a character's save; when it is gone, they are.
class Shrine : public DamageManager {
 public:
  Ref<Object> HearthEffect;  // template
  std::vector<Sound> SFX;

  void GetHappy();
  void ApplyDamage(DamagePackage& dm) override;
  void OnLoadSaveGame();
  void ApplyOnSaveGame();

  void enabled() override;
  void frame() override;

 private:
  Vec3 restScale_;
  float restTurn_ = 0;
};

// Takes a few coins, and gives a light heart for them.
class DonateBox : public Component {
 public:
  int LastDonation = 0;
  void Select();
};

// Reading makes wise, a little at a time.
class BookForRead : public Component {
 public:
  float ExpGiveMax = 10;
  Ref<Particles> PaperFX;
  void Read();
};

// A letter or a sign.
class NoteObject : public Component {
 public:
  std::string Text, TextENG;
  void Select();
};

// A spot where it does good just to stand.
class ClosedHappyness : public Component {
 public:
  float HappynessMin = 0, HappynessMax = 0.1f;
  float Distance = 2;
  float TimeRate = 1;  // seconds between two gains

  void enabled() override { timer_ = TimeRate; }
  void frame() override;

 private:
  float timer_ = 0;
};
