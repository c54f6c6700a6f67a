#pragma once
#include <string_view>
#include <vector>

#include "engine/base/color.h"
#include "engine/objects/object.h"
#include "engine/pictures/picture.h"
#include "engine/sound/sound.h"

// What nearly every event of the game does to be noticed: a sound by chance, an effect for some seconds, a line of
// text. All of them are silent where there is nothing to play, to show, or to show it in.

// At the player's effects volume, times `volume`. Priority 0 is heard first.
void PlayOneOf(const std::vector<Sound>& sounds, Vec3 place, float volume = 1, int priority = 1);

// A copy of a template; after `life` seconds it is gone, with 0 it stays.
Ref<Object> SpawnEffect(const Ref<Object>& effect, Vec3 place, float life = 0, const Ref<Object>& parent = {});

// A word that rises over a place, for players who want effects.
void PopWord(std::string_view text, Vec3 place, Color color, float size);

// A picture of the game's root, when there is one: GameIcon(&GameData::EXPIcon).
class GameData;
Picture GameIcon(Picture GameData::*icon);

// A line of the notice feed in the player's language. A line with the same id is replaced.
void Notice(std::string_view english, std::string_view thai, const Picture& icon = {}, std::string_view id = "",
            float life = 3, bool permanent = true);
