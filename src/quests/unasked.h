#pragma once

// What speaks to the player unasked: the story, people who ask first, the first tips, the daily gift. Tests, and
// whatever starts in a chosen place, do without, so that nothing gets in their way; "send Game SpeakUp" brings it back.
namespace Unasked {
inline bool MaySpeak = true;
}
