#pragma once

// Tells the input when a window comes, so that keys which were meant for the game do nothing in it.
namespace Windows {
bool IsStickFree();  // a finger could steer the game
}  // namespace Windows
