#include "characters/status/character_buff_manager.h"

#include "characters/player/player_character.h"
#include "core/clock/timers.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "engine/drawing/particles.h"
#include "hud/feedback/buff_notification.h"
#include "hud/player_hud.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"

ENUM(BuffType, MoveSpeed, AttackSpeed, Damage, Defend, SickPrevent, InfectPrevent)
DESCRIBE(CharacterBuffManager, Component) { METHODS(ResetBuff) }

namespace {
// What tells the kinds apart: the value they fill, and what the player reads when a second one makes the first longer.
struct BuffKind {
  float Buff::*value;
  const char *english, *thai, *stackId;
};
const BuffKind kKinds[] = {
    {&Buff::MoveSpeed, "Move Speed <color=yellow>Mixed</color> ", "ความเร็วเคลื่อนที่ <color=yellow>ผสม</color> ",
     "_ms_buff"},
    {&Buff::AttackSpeed, "Attack Speed <color=yellow>Mixed</color> ", "ความเร็วโจมตี <color=yellow>ผสม</color> ",
     "_as_buff"},
    {&Buff::Damage, "Damage++ <color=yellow>Mixed</color> ", "พลังโจมตี <color=yellow>ผสม</color> ", "_dm_buff"},
    {&Buff::Defend, "Defend <color=yellow>Mixed</color> ", "พลังป้องกัน <color=yellow>ผสม</color> ", "_def_buff"},
    {&Buff::Sick, "Sick Protection <color=yellow>Mixed</color> ", "กันฝน <color=yellow>ผสม</color> ", "_sick_buff"},
    {&Buff::Infect, "Infrect Protection <color=yellow>Mixed</color> ", "ป้องกันติดเชื้อ <color=yellow>ผสม</color> ",
     "_infect_buff"},
};

void redrawList() {
  if (Quorvel.HUD && Quorvel.HUD->BuffNoti) Quorvel.HUD->BuffNoti->ResetNotification();
}
}  // namespace

void CharacterBuffManager::AddBuff(BuffType type, Ref<ItemData> item, float value, float duration) {
  const BuffKind& kind = kKinds[static_cast<int>(type)];
  for (Buff& running : Buffeds) {
    if (running.Type != type) continue;
    running.Duration += duration;
    if (type == BuffType::MoveSpeed) running.MoveSpeed = value;
    Notice(kind.english, kind.thai, item ? item->Icon : Picture(), (item ? item->ItemKey : "") + kind.stackId);
    return;
  }
  Buff buff;
  buff.Type = type;
  buff.Duration = duration;
  buff.*kind.value = value;
  if (type == BuffType::AttackSpeed) buff.MoveSpeed = value * 0.7f;
  AddBuff(buff);
}

void CharacterBuffManager::AddBuff(const Buff& buff) {
  Buffeds.push_back(buff);
  redrawList();
}

bool CharacterBuffManager::IsStacked(BuffType type) const {
  return std::ranges::any_of(Buffeds, [type](const Buff& b) { return b.Type == type; });
}

void CharacterBuffManager::ResetBuff() {
  Buffeds.clear();
  redrawList();
}

void CharacterBuffManager::frame() {
  if (!countDown()) return;
  if (!Inventory) {
    if (Ref<PlayerCharacter> player = Quorvel.Player()) Inventory = player->Inventory;
    return;
  }
  handOver();
  showEffects();
}

// One that ends takes the rest of the frame for itself.
bool CharacterBuffManager::countDown() {
  for (size_t i = 0; i < Buffeds.size(); ++i) {
    Buff& buff = Buffeds[i];
    if (buff.IsStable) continue;
    if (buff.Duration <= 1) {
      Buffeds.erase(Buffeds.begin() + static_cast<ptrdiff_t>(i));
      redrawList();
      return false;
    }
    buff.Duration -= GameFrameTime();
  }
  return true;
}

void CharacterBuffManager::handOver() {
  Buff sum;
  for (const Buff& buff : Buffeds)
    for (const BuffKind& kind : kKinds) sum.*kind.value += buff.*kind.value;
  Inventory->MoveSpeedAdditive = sum.MoveSpeed;
  Inventory->AttackSpeedAdditive = sum.AttackSpeed;
  Inventory->DamageAdditive = sum.Damage;
  Inventory->DefendAdditive = sum.Defend;
  Inventory->SickPreventAdditive = sum.Sick;
  Inventory->InfectPreventAdditive = sum.Infect;
}

void CharacterBuffManager::showEffects() {
  Ref<PlayerCharacter> player = Quorvel.Player();
  bool rides = player && player->object().Parent();
  auto show = [&](const Ref<Particles>& effect, BuffType type, bool possible = true) {
    if (!effect) return;
    bool on = possible && !rides && IsStacked(type);
    effect->object().Show(on);
    if (on && !effect->IsPlaying()) effect->Play();
  };
  show(Inventory->Buff_MoveSpeedFX, BuffType::MoveSpeed, player && player->IsGround);
  show(Inventory->Buff_AttackSpeedFX, BuffType::AttackSpeed);
  show(Inventory->Buff_DamageFX, BuffType::Damage);
  show(Inventory->Buff_DefendFX, BuffType::Defend);
}
