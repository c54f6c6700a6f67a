#include "devtools/walks/fair_fighter.h"

#include "characters/damage/damage_object.h"
#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "engine/animation/animator.h"
#include "engine/objects/find.h"
#include "engine/physics/collider.h"
#include "engine/time/clock.h"
#include "hud/controls/gui_shortcut_manager.h"
#include "hud/player_hud.h"
#include "items/definitions/item_data.h"
#include "items/screens/gui_item.h"
#include "npcs/ai/ai_controller.h"
#include "npcs/ai/bosses.h"
#include "npcs/character/npc_character.h"

namespace {
constexpr float kShootingRange = 6;
constexpr double kBetweenMeals = 1.2, kStepBack = 0.4;

float sideOf(const Component& thing, const Component& from) {
  return thing.object().Position().x > from.object().Position().x ? 1.0f : -1.0f;
}
const char* keyToward(float side) { return side > 0 ? "D" : "A"; }

// From the player's feet to the nearest side of the foe, and up to its belly.
Vec2 gapTo(const NPCCharacter& foe, const PlayerCharacter& player) {
  const Ref<BoxCollider> box = foe.Get<BoxCollider>();
  const Vec2 size = box ? box->Bounds().size : Vec2();
  const Vec2 way = (box ? box->Bounds().Center() : foe.object().Position().xy()) - player.object().Position().xy();
  return {std::abs(way.x) - size.x / 2, way.y - size.y / 2};
}

float reachOf(const PlayerCharacter& player) {
  const bool shoots = player.MainUsingType == DoActionType::Throw || player.MainUsingType == DoActionType::Magic;
  return shoots ? kShootingRange : player.MeleeSize.x * 0.65f;
}

// Something that was thrown at the player is about to reach him.
bool isShotAt(const PlayerCharacter& player) {
  constexpr float kSoon = 2.2f;
  return std::ranges::any_of(Find::All<DamageObject>(), [&](const Ref<DamageObject>& shot) {
    const bool isFoes = shot->HasDamage && shot->Damage && shot->Damage->Team != player.Team;
    return isFoes && Distance(shot->object().Position(), player.object().Position()) < kSoon;
  });
}

// The foe, unless it is out of reach and another who is after the player is not.
const NPCCharacter& mostUrgent(const NPCCharacter& foe, const PlayerCharacter& player) {
  if (gapTo(foe, player).x <= reachOf(player)) return foe;
  for (const Ref<AIController>& brain : Find::All<AIController>()) {
    const Ref<NPCCharacter> other = brain->Get<NPCCharacter>();
    if (other && other->IsAlive && brain->ChoosedEnemy.get() == &player && gapTo(*other, player).x <= reachOf(player))
      return *other;
  }
  return foe;
}

// How much good this would do just now, in shares of a bar.
float goodOf(const ItemEquipData& meal, const PlayerCharacter& player) {
  const CharacterStatus& status = player.Status;
  if (status.Infected > 0.3f && meal.Infected < 0) return -meal.Infected;
  if (player.HealthPoint < player.HealthPointMax * (1 - status.Infected) * 0.5f)
    return meal.HPPercent + static_cast<float>(meal.HP) / player.HealthPointMax;
  if (status.Energy < status.EnergyMax * 0.1f) return meal.EnergyPercent + meal.Energy / status.EnergyMax;
  return status.FoodFactor < 0.2f ? meal.FoodPercent + meal.Food / status.FoodMax : 0;
}

// The key of the quick slot that helps most; "" for none.
std::string keyOfBestMeal(const PlayerCharacter& player) {
  const Ref<GUIShortcutManager> bar = Quorvel.HUD ? Quorvel.HUD->shortcuts : nullptr;
  std::string key;
  float most = 0;
  for (int slot = 0; bar && bar->Slot(slot); ++slot) {
    const Ref<ItemData> item = bar->Slot(slot)->Item;
    const float good = item && item->Type == EquipType::Eatable ? goodOf(item->Mod, player) : 0;
    if (good <= most) continue;
    most = good;
    key = Str(slot + 1);
  }
  return key;
}
}  // namespace

void FairFighter::Fight(Ref<NPCCharacter> foe) {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player || !player->IsAlive || Quorvel.TimeScale <= 0) return hands_.Hold({});
  count(*player);

  const double sinceMeal = Clock::Now() - mealAt_;
  const bool mayEat = manner_ != Manner::HoldsTheKey && sinceMeal > kBetweenMeals;
  if (const std::string meal = mayEat ? keyOfBestMeal(*player) : ""; !meal.empty()) {
    mealAt_ = Clock::Now();
    ++tally_.Meals;
    return hands_.Hold({meal});
  }
  if (player->IsDisabled) return hands_.Hold({});
  if (foe)
    if (const std::optional<Keys> keys = dodge(*player, *foe)) return hands_.Hold(*keys);
  if (!foe) return hands_.Hold({});
  if (player->Status.RestLevel > 0) return hands_.Hold({keyToward(sideOf(*foe, *player))});
  if (sinceMeal < kStepBack) return hands_.Hold({keyToward(-sideOf(*foe, *player))});
  hands_.Hold(attack(*player, mostUrgent(*foe, *player)));
}

bool FairFighter::HoldsBack(const NPCCharacter& foe) const {
  const Ref<AlienBigBoss> armour = foe.Get<AlienBigBoss>();
  return manner_ == Manner::StepsAside && armour && armour->attackBack;
}

// Out of the reach of a blow that has been seen for a moment, or over what flies at him.
std::optional<FairFighter::Keys> FairFighter::dodge(const PlayerCharacter& player, const NPCCharacter& foe) {
  constexpr float kReaction = 0.25f, kBody = 0.45f;
  if (manner_ != Manner::StepsAside || foe.IsPushable || !foe.animator) return {};
  if (foe.AttackType == DoActionType::Throw) {
    const bool comes = isShotAt(player);
    if (!comes && std::exchange(gesture_, 0.0f) > 0) skips_ = !skips_;
    gesture_ = comes ? 1 : 0;
    if (comes && !skips_) return Keys{"Space"};
    return HoldsBack(foe) ? std::optional(Keys()) : std::nullopt;
  }
  if (foe.animator->StateTag() != "action_stay") {
    if (std::exchange(gesture_, 0.0f) > 0) skips_ = !skips_;
    return {};
  }
  gesture_ += Clock::FrameTime();
  if (gesture_ < kReaction || skips_) return {};
  const float way = std::abs(foe.object().Position().x - player.object().Position().x);
  return way < foe.MeleeSize.x + kBody ? Keys{keyToward(-sideOf(foe, player))} : Keys();
}

FairFighter::Keys FairFighter::attack(const PlayerCharacter& player, const NPCCharacter& foe) {
  const float side = sideOf(foe, player);
  const Vec2 gap = gapTo(foe, player);
  const bool faces = side * player.object().Scale().x < 0;
  if (gap.x > reachOf(player) || !faces) {
    const float x = player.object().Position().x;
    stuckFor_ = std::abs(x - std::exchange(lastX_, x)) < 0.002f ? stuckFor_ + Clock::FrameTime() : 0;
    return stuckFor_ > 1 ? Keys{keyToward(side), "Space"} : Keys{keyToward(side)};
  }
  stuckFor_ = 0;
  if (gap.y > reachOf(player) * 0.7f && manner_ != Manner::HoldsTheKey) return {"J", "Space"};
  return {"J"};
}

void FairFighter::count(const PlayerCharacter& player) {
  if (tally_.Seconds > 0 && player.TimeAttackDelay != lastSwing_) ++tally_.Swings;
  lastSwing_ = player.TimeAttackDelay;
  tally_.Seconds += Clock::FrameTime();
  const float health = std::min(player.HealthPoint, player.HealthPointMax);  // a new level overfills it for a frame
  const float lost = std::exchange(lastHealth_, health) - health;
  if (lost < 1) return;
  tally_.BarsLost += lost / player.HealthPointMax;
  ++tally_.Wounds;
}
