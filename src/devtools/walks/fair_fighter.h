#pragma once
#include <optional>
#include <set>
#include <string>

#include "devtools/walks/hands.h"
#include "engine/objects/ref.h"

class NPCCharacter;
class PlayerCharacter;

// What a fight has cost so far.
struct FightTally {
  float Seconds = 0;
  float BarsLost = 0;  // of the player's health
  int32_t Swings = 0, Wounds = 0, Meals = 0;
};

// How much somebody does besides striking. Each does also what stands before it. Who steps aside gets out of every
// second great blow that he sees coming, and spares an armour that gives blows back.
enum class Manner { HoldsTheKey, StepsAside };

// Fights as a plain player would, and by nothing but the keys: it walks up to its foe, faces it and strikes, answers
// whoever else is at its throat, jumps at what is above it or in its way, and steps back to
// take what the quick slots hold when it is in need. It uses no skill. Its keys go up when it ends.
class FairFighter {
 public:
  explicit FairFighter(Manner manner = Manner::StepsAside) : manner_(manner) {}

  void Fight(Ref<NPCCharacter> foe);  // once a frame; with none it only looks after itself
  const FightTally& Tally() const { return tally_; }
  bool HoldsBack(const NPCCharacter& foe) const;  // his armour would give each blow back

 private:
  using Keys = std::set<std::string>;

  void count(const PlayerCharacter& player);
  Keys attack(const PlayerCharacter& player, const NPCCharacter& foe);
  std::optional<Keys> dodge(const PlayerCharacter& player, const NPCCharacter& foe);

  Manner manner_;
  FightTally tally_;
  Hands hands_;
  float lastHealth_ = -1, lastSwing_ = 0, lastX_ = 0, stuckFor_ = 0;
  double mealAt_ = -100;
  float gesture_ = 0;   // seconds for which a blow has been coming
  bool skips_ = false;  // every second of them
};
