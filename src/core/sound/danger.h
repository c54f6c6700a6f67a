#pragma once

// Several creatures are after the player. (A great foe brings his own song.)
bool IsDangerNear();
