#pragma once

class CharacterSystem;

// How bodies stand to each other in a fight.

bool IsInFight(const CharacterSystem& character);  // it strikes or is struck, and enemies are near

// A blow or throw goes to the nearest of those who fight the striker and are within reach, also when he has got behind.
void TurnToFoe(CharacterSystem& striker, float reach);
