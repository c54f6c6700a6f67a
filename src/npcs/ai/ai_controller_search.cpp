#include <limits>

#include "characters/body/targets.h"
#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/objects/find.h"
#include "engine/physics/physics.h"
#include "items/definitions/item_types.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "items/pickups/item_drop.h"
#include "npcs/ai/ai_controller.h"
#include "npcs/character/npc_character.h"
#include "world/farming/plant.h"
#include "world/resources/consume_object.h"
#include "world/resources/resource_havest.h"

// How a brain finds what there is to do.

namespace {
constexpr float kAnyDistance = std::numeric_limits<float>::max();
}  // namespace

// The nearest task wins; of equally near ones the one that is offered later.
void AIController::chooseTask() {
  std::optional<ClosedObject> best;
  auto offer = [&](const Component& thing, float within, ClosedObject task) {
    task.Distance = distanceTo(thing);
    if (task.Distance <= within && (!best || task.Distance <= best->Distance)) best = task;
  };
  if (const auto plant = may(CanFarm, CanFarmDirectly) ? FindPlant() : nullptr)
    offer(*plant, DistanceHunt, {.Type = AIState::GoFarm, .ChoosedPlant = plant});
  if (may(CanFight, CanFightDirectly) && (AlwaysFindingTarget || hitted || AttackFirst))
    if (const auto enemy = FindEnemy(AlwaysFindingTarget ? kAnyDistance : DistanceHunt))
      offer(*enemy, AlwaysButInRanged ? DistanceHunt : kAnyDistance, {.Type = AIState::GoFight, .ChoosedEnemy = enemy});
  if (const auto resource = may(CanPicking, CanPickingDirectly) ? FindResourceObject() : nullptr) {
    offer(*resource, kAnyDistance, {.Type = AIState::GoPick, .ChoosedResource = resource});
    timePickTmp = 0;
  }
  if (const auto body = may(CanGore, CanGoreDirectly) ? FindGore() : nullptr)
    offer(*body, DistanceHunt, {.Type = AIState::GoGore, .ChoosedGore = body});
  if (const auto patient = may(CanHeal, CanHealDirectly) ? FindPersonForHeal() : nullptr) {
    offer(*patient, kAnyDistance, {.Type = AIState::GoHealing, .ChoosePersonNeedHeal = patient});
    timePickTmp = 0;
  }

  if (AlwaysTarget)
    ChoosedEnemy = AlwaysTarget;
  else if (best)
    take(*best);
}

// --- enemies

Ref<DamageManager> AIController::FindEnemy(float maxDistance) const {
  if (isCalmedElephant()) return {};
  TargetWithTag best;
  for (const std::string& tag : TargetTags)
    if (TargetWithTag found = nearestWithTag(tag, maxDistance); found.Target) {
      best = found;
      maxDistance = found.Distance;
    }
  const Ref<DamageManager> enemy = best.Target ? best.Target->Get<DamageManager>() : nullptr;
  return enemy && enemy->NPCKey == "ELP" && Quorvel.IsBossKilled() ? nullptr : enemy;
}

TargetWithTag AIController::nearestWithTag(const std::string& tag, float maxDistance) const {
  const Vec3 place = object().Position();
  const bool throws = myCharacter && myCharacter->AttackType == DoActionType::Throw;
  TargetWithTag best{tag, {}, maxDistance};
  for (const Ref<Object>& candidate : Find::Tagged(tag)) {
    const Vec3 there = candidate->Position();
    const float distance = Distance(place, there);
    if (distance >= best.Distance || candidate == &object()) continue;
    if (!KeepAim && !isInLength(*candidate)) continue;
    if (!AlwaysFindingTarget && !Facade::IsInFront(object().Scale(), place, there)) continue;
    const Ref<DamageManager> enemy = candidate->Get<DamageManager>();
    if (!enemy || enemy->HealthPoint <= 0 || enemy->IsWildWalked || (enemy->AIIgnore && !throws)) continue;
    if (!TargetConfirm && static_cast<float>(Chance::Whole(0, 99)) > enemy->TankChance * 100) continue;
    if (!canAim(there)) continue;
    best.Target = candidate;
    best.Distance = distance;
  }
  return best;
}

bool AIController::isInLength(const Object& target) const {
  return IgnoreHeight || std::abs(target.Position().y - object().Position().y) < limitHeight;
}

// The look starts above the feet, which stand in the ground that would block it.
bool AIController::canAim(Vec3 point) const {
  const Vec2 eyes = object().Position().xy() + Vec2(0, 1);
  const Vec2 way = point.xy() + Vec2(0, 1) - eyes;
  return way.Length() <= 3 || !Physics::Ray(eyes, way.Normalized(), way.Length() - 3, kGround);
}

bool AIController::isCalmedElephant() const {
  return myCharacter && myCharacter->NPCKey == "ELP" && Quorvel.IsBossKilled();
}

void AIController::CallFriendTarget() {
  constexpr float kEarshot = 30;
  if (!myCharacter || myCharacter->IsSongKran) return;
  for (const Ref<AIController>& other : Find::All<AIController>()) {
    const Ref<NPCCharacter> ally = other->myCharacter;
    if (ally && !ally->IsPlayerTeam && !ally->IsSongKran && ally->Team == myCharacter->Team &&
        distanceTo(*ally) <= kEarshot)
      other->ApplyTarget(ChoosedEnemy);
  }
}

// --- work

// What the player has no room for stays on the plant: on the ground it would be gone in ten minutes.
static bool hasRoomForFruit(const Plant& plant) {
  const Ref<CharacterInventory> bag = Played::Inventory();
  if (!bag || !plant.Fruit) return true;
  int32_t number = plant.DropFruitNum;
  for (const Ref<ItemDrop>& fruit : Find::All<ItemDrop>())
    if (fruit->Item == plant.Fruit) number += fruit->Number;
  return bag->IsFreeSpace(plant.Fruit, number);
}

// Who is called back from there would only run to and fro.
bool AIController::isOnLeash(const Object& thing) const {
  return !Leader || Distance(thing.Position(), Leader->Position()) < DistanceFromLeader + DistanceInteractive / 2;
}

Ref<Plant> AIController::FindPlant() const {
  auto isWorthIt = [this](const Object& candidate) {
    const Ref<Plant> plant = candidate.Get<Plant>();
    return plant && plant->FruitCount > 0 && plant->waterFactor > 0 && isOnLeash(candidate) && hasRoomForFruit(*plant);
  };
  return Targets::Tagged({"Plant"}).Where(isWorthIt).NearestWith<Plant>(object().Position(), Targets::OnTie::Last);
}

Ref<ConsumeObject> AIController::FindGore() const {
  auto isLeft = [this](const Object& candidate) {
    const Ref<ConsumeObject> body = candidate.Get<ConsumeObject>();
    return body && !body->NPCChoosed && !body->IsCutUp() && isOnLeash(candidate);
  };
  return Targets::Tagged({"Interactable"}).Where(isLeft).NearestWith<ConsumeObject>(object().Position());
}

Ref<ResourceHavest> AIController::FindResourceObject() const {
  auto canBePicked = [this](const Object& prompt) {
    const Ref<ResourceHavest> resource = prompt.Parent() ? prompt.Parent()->Get<ResourceHavest>() : nullptr;
    return resource && resource->IsForCompanions() && isOnLeash(prompt);
  };
  const Ref<Object> prompt = Targets::Tagged({"Interactable"}).Where(canBePicked).Nearest(object().Position());
  return prompt ? prompt->Parent()->Get<ResourceHavest>() : nullptr;
}

Ref<CharacterSystem> AIController::FindPersonForHeal() const {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  return player && (IsFollowerNPC || Leader == &player->object()) && needsHealing(*player) ? player : nullptr;
}

bool AIController::needsHealing(const CharacterSystem& person) const {
  return person.IsAlive && person.HealthPoint <= person.HealthPointMax * HealRate;
}
