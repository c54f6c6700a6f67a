#pragma once

// The layers of the game's bodies, beside the engine's ground. The world is seen from the side, so all of these pass
// each other; the ground, walls, zones and shots (layer 0) they meet.
inline constexpr int kBeingsLayer = 9;    // the player, people, animals, creatures
inline constexpr int kRemainsLayer = 11;  // what lies about when one of them has fallen
inline constexpr int kRiddenLayer = 26, kParkedLayer = 27;

inline constexpr int kUnseenByRays = 3;  // no aimed blow stops at it
inline constexpr int kSignsLayer = 5, kOverlayLayer = 15;  // what can be pressed over the world, and what covers it
inline constexpr int kCreatureProjectileLayer = 6;
inline constexpr int kSilentLayer = 12;  // a blow on it makes no sound
inline constexpr int kRuinForRidersLayer = 31, kRuinForWalkersLayer = 15;  // whom a ruin's blessing meets

void LetBodiesPassEachOther();
