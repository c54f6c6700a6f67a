#pragma once
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "day.h"
#include "devtools/walks/fair_fighter.h"
#include "devtools/walks/hands.h"
#include "items/pickups/item_drop.h"
#include "late_game.h"
#include "npcs/ai/ai_controller.h"

// One way to live. It decides in every frame what the player does next.
class Trade {
 public:
  float Days = 1;  // for so long it is watched

  virtual ~Trade() = default;
  virtual void Prepare() {}
  virtual void Work(Takings& day) = 0;
  virtual void Finish() {}

  // By name; each is made for a level.
  struct Maker {
    int32_t From;  // the level at which it opens
    std::function<std::unique_ptr<Trade>(int32_t level)> Make;
  };
  static std::map<std::string, Maker>& All();
  template <class T>
  static bool Add(const char* name, int32_t from = 1) {
    return All().emplace(name, Maker{from, [](int32_t level) { return std::make_unique<T>(level); }}).second;
  }
  static void CarryAnything();  // the player of each place is another

 protected:
  static void travel(const std::string& scene);
  static void keepCreaturesAway();
  bool takeLoot(float reach);  // true while it walks to something that lies about
  void fight(const Ref<NPCCharacter>& foe, Takings& day);
  static void standUp(Takings& day);

  Hands hands_;
  FairFighter fighter_;
};

// What a level has come to know. The key is the lowest level of its row.
template <class T>
const T& At(const std::map<int32_t, T>& rows, int32_t level) {
  return std::prev(rows.upper_bound(level))->second;
}

inline float WayTo(const Component& thing) {
  return Distance(thing.object().Position(), Quorvel.Player()->object().Position());
}
template <class T>
Ref<T> Nearest(auto counts) {
  Ref<T> found;
  for (const Ref<T>& one : Find::All<T>())
    if (counts(*one) && (!found || WayTo(*one) < WayTo(*found))) found = one;
  return found;
}
