#pragma once

// The layers of the game's bodies, beside the engine's ground. The world is seen from the side, so all of these pass
// each other; the ground, walls, zones and shots (layer 0) they meet.
inline constexpr int kBeingsLayer = 9;    // the player, people, animals, creatures
inline constexpr int kRemainsLayer = 11;  // what lies about when one of them has fallen
inline constexpr int kRiddenLayer = 26, kParkedLayer = 27;

void LetBodiesPassEachOther();
