#pragma once

class CharacterSystem;
class Object;

// How bodies stand to each other in a fight.

float HalfWidthOf(const Object& being);            // of where it can be hit
bool IsInFight(const CharacterSystem& character);  // it strikes or is struck, and enemies are near

// A blow goes to the nearest of those who fight the striker and are within reach, also when he has got behind.
void TurnToFoe(CharacterSystem& striker);
