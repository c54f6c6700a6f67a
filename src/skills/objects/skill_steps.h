#pragma once
#include <optional>
#include <string_view>

#include "characters/damage/damage_package.h"
#include "core/clock/timers.h"
#include "engine/objects/object.h"
#include "engine/pictures/picture.h"

class Particles;

// Steps that skills of every job are made of.

// --- numbers
int Count(float value);  // how many a level's value stands for: 2.5 are three

// --- blows. Each target gets a hit of its own, as it writes into what it gets.
void Strike(const Ref<Object>& target, DamagePackage hit);          // "ApplyDamage", up its tree
void StrikeDirectly(const Ref<Object>& target, DamagePackage hit);  // its DamageManager alone
void Heal(CharacterSystem& who, float health);  // to full health at most; a negative one always hurts
void Push(Object& target, Vec2 impulse);        // where it has a body
void KnockBack(Object& target, Vec2 impulse);   // a push that it can't walk against for a second
Vec2 AwayFrom(const Object& source, const Object& target, Vec2 impulse);
Ref<Object> MarkStunned(const Ref<Object>& marker, CharacterSystem& character);
bool BreakProps(Vec3 center, float range, const DamagePackage& hit);  // whether there were any
bool HasTagOf(const Ref<Object>& object, const std::vector<std::string>& tags);

// --- the ground. Where there is none below, a thing stays where it is.
bool IsGround(const Object& object);
Vec3 OnGround(Vec3 place, float lookFromAbove);
Vec3 GroundBeside(Vec3 from, float aside);  // `from` where a wall or a gap is there
Vec2 GroundNormal(Vec3 from);
bool IsGroundBetween(Vec2 from, Vec2 to, float shortBy);

// --- looks
void StayWithPlayer(Object& object, Vec3 offset);
void Mirror(Object& object, float by);  // multiplies the x scale
void LetFade(const Ref<Particles>& particles);
void Play(const Ref<Particles>& particles);
void Stop(const Ref<Particles>& particles);
void Warn(std::string_view english, std::string_view thai, std::string_view id = "");  // a notice with the warning sign
