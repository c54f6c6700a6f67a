#pragma once
#include "engine/time/routine.h"

// What speaks to the player unasked asks here whether it may: the story, people who ask first, lessons, tips, the daily
// gift.
namespace Unasked {
// Off in tests, and in whatever starts in a chosen place, so that nothing gets in their way. "send Game SpeakUp" brings
// it back.
inline bool MaySpeak = true;

inline Running Reply;  // what somebody is about to say to the player comes first

bool CanSpeakNow();  // ... and the player sees the place, with no window over it
}  // namespace Unasked
