#pragma once

class AIController;
class CharacterSystem;
class Object;

// How bodies stand to each other in a fight.

float HalfWidthOf(const Object& being);            // of where it can be hit
bool IsInFight(const CharacterSystem& character);  // it strikes or is struck, and enemies are near
float FreeWay(const Object& being, float way);     // as much of it as it can go before the place ends

// A blow or throw goes to the nearest of those who fight the striker and are within reach, also when he has got behind.
void TurnToFoe(CharacterSystem& striker, float reach);

// A great foe, or another one who fights and is too heavy to be pushed: nobody walks through it or shoves it along.
bool StandsFast(const AIController& foe);

// Where a walker comes to who wants to go to this x: before whoever stands fast, or on his way out, if a leap, a jump
// or a dash has put one of them inside the other.
float BesideGreatFoes(const CharacterSystem& walker, float x);
