#pragma once
#include <string>

#include "characters/damage/damage_package.h"
#include "engine/objects/object.h"

class ItemData;

// The player as skills see it. All of it is harmless while there is no player.
namespace Caster {
Ref<Object> Carrier();  // the mount while riding, else the player
bool Rides();
bool IsAlive();
float Facing();  // the carrier's x scale: above 0 it looks left
float Damage();
float Wits();  // what cleverness adds to a spell
void Swing();  // an ordinary blow beside the skill's; none from a saddle where the weapon is of no use

DamagePackage Hit(float damage);    // dealt by the player
DamagePackage Spell(float damage);  // the same, and marked as the player's own
void Give(const Ref<ItemData>& item, int count);
void Give(const std::string& itemKey, int count);
void Earn(int money);
void Hide(bool on);  // creatures overlook the player...
void ShowHiding();   // ... who is drawn faintly for as long as that holds

// A use that is not paid for at the press: it costs and cools down once it has worked, or never does.
void Worked(const std::string& skillKey);
void CostNothing(const std::string& skillKey);
void MarkReady(const std::string& skillKey, bool ready);  // for a second press
void ShowIcon(const std::string& skillKey);               // among the skills that run
void RemoveIcon(const std::string& skillKey);
}  // namespace Caster
