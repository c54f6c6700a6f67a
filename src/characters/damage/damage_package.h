#pragma once
#include <cstdint>
#include <memory>

#include "engine/base/vec.h"
#include "engine/objects/ref.h"

inline constexpr int kEnemyTeam = 4;  // of all that is hostile

class CharacterSystem;
class DamageManager;
class Object;
class Particles;
class ItemCollector;

// The kinds a hit can have. A target is hurt only by hits whose every kind it knows.
enum class DamagesType : uint16_t {
  None = 0,
  Chop = 1,
  Dig = 2,
  Break = 4,
  Projectile = 8,
  Slash = 16,
  Stab = 32,
  Hand = 64,
  Watering = 128,
  Magic = 256,
  Any = 65535,
};
constexpr DamagesType operator|(DamagesType a, DamagesType b) {
  return static_cast<DamagesType>(static_cast<uint16_t>(a) | static_cast<uint16_t>(b));
}
// Whether `mask` has every kind of `kinds`. None is in every mask.
constexpr bool Covers(DamagesType mask, DamagesType kinds) {
  return (static_cast<uint16_t>(kinds) & ~static_cast<uint16_t>(mask)) == 0;
}

// One hit, whatever deals it. The source fills a new one for every target and hands it over with the message
// "ApplyDamage" or to ApplyDamage itself; the target writes into it what the hit became.
struct DamagePackage {
  bool RealDead = true;  // false: the player's deaths in this scene are not for good
  float Infected = 0;
  float Damage = 0;
  float DamagePercent = 0;  // of the target's full health, in the harder game modes
  float MinimumDamage = 0;  // what still gets through a defence above Damage
  Ref<CharacterSystem> Attacker;
  bool FromPlayer = false, ByNPC = false;
  std::shared_ptr<ItemCollector> Item;
  DamagesType Type = DamagesType::None;
  Vec3 Force;
  Vec2 Size;
  int LevelDamage = 0;  // above 0: critical
  int MinimumPriority = 0;
  int Team = 0;  // the player's and the village's, or kEnemyTeam
  float CriticalDamage = 0;
  bool ActionAfterHit = true;  // push, numbers, effects, sound and "OnHit"
  bool CanCounter = true;      // the struck creature may turn on the attacker
  bool PureDamage = false;     // passes any defence
  bool IsMissing = false;
  bool CanLifeSteal = false;
  bool Remover = false;  // empties the target's health first
  bool IsAura = false;
};

// What CharacterSystem::ThrowObject is to throw, at whom and how hard.
struct Projectile {
  Ref<Object> Owner;
  Ref<DamageManager> Target;
  float Force = 0;
  Vec3 Offset;
  std::shared_ptr<DamagePackage> Damage;
  Ref<Object> ProjectileObject;  // a template
  int Prenetrade = 0;            // how many targets it may pass through
  int levelDamage = 0;
};

// The argument of "ApplySlow".
struct SlowPackage {
  float Duration = 0;
  float Value = 1;
  Ref<Particles> FX;  // a template, shown while it lasts
};
