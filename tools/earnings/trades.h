#pragma once
#include <memory>
#include <string>

#include "day.h"
#include "devtools/walks/fair_fighter.h"
#include "devtools/walks/hands.h"

// One way to live. It decides in every frame what the player does next.
class Trade {
 public:
  float Days = 1;  // for so long it is watched

  virtual ~Trade() = default;
  virtual void Prepare() {}
  virtual void Work(Takings& day) = 0;
  virtual void Finish() {}

  static void CarryAnything();  // the player of each place is another
  static std::unique_ptr<Trade> Called(const std::string& activity, int32_t level);

 protected:
  static void travel(const std::string& scene);
  static void keepCreaturesAway();
  bool takeLoot(float reach);  // true while it walks to something that lies about

  Hands hands_;
  FairFighter fighter_;
};
