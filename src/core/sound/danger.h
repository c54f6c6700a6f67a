#pragma once

// A boss stands near the player, or several creatures are after them.
bool IsDangerNear();
