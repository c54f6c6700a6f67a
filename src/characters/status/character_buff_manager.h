#pragma once
#include <string>
#include <vector>

#include "engine/objects/component.h"

class CharacterInventory;
class ItemData;

enum class BuffType { MoveSpeed, AttackSpeed, Damage, Defend, SickPrevent, InfectPrevent };

// What something eaten or used gives for a while.
struct Buff {
  float MoveSpeed = 0, AttackSpeed = 0, Damage = 0, Defend = 0, Sick = 0, Infect = 0;
  float Duration = 0;     // seconds left; they stand still while the game is paused
  bool IsStable = false;  // never ends
  BuffType Type = BuffType::MoveSpeed;
};

// The player's timed buffs, one of each kind. It lives on the game's root, so they outlast a change of scene.
class CharacterBuffManager : public Component {
 public:
  Ref<CharacterInventory> Inventory;
  std::vector<Buff> Buffeds;

  // A second buff of a kind makes the first one last longer.
  void AddBuff(BuffType type, Ref<ItemData> item, float value, float duration);
  void AddMoveSpeedBuff(Ref<ItemData> item, float value, float duration) {
    AddBuff(BuffType::MoveSpeed, item, value, duration);
  }
  void AddAttackSpeedBuff(Ref<ItemData> item, float value, float duration) {
    AddBuff(BuffType::AttackSpeed, item, value, duration);
  }
  void AddDamageBuff(Ref<ItemData> item, float value, float duration) {
    AddBuff(BuffType::Damage, item, value, duration);
  }
  void AddDefendBuff(Ref<ItemData> item, float value, float duration) {
    AddBuff(BuffType::Defend, item, value, duration);
  }
  void AddSickPreventBuff(Ref<ItemData> item, float value, float duration) {
    AddBuff(BuffType::SickPrevent, item, value, duration);
  }
  void AddInfectPreventBuff(Ref<ItemData> item, float value, float duration) {
    AddBuff(BuffType::InfectPrevent, item, value, duration);
  }
  void AddBuff(const Buff& buff);
  bool IsStacked(BuffType type) const;
  void ResetBuff();

  void frame() override;

 private:
  bool countDown();  // false when one ended
  void handOver();   // the sums, to the inventory
  void showEffects();
};
