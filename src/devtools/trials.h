#pragma once
#include <string>

#include "engine/objects/component.h"

class SoundSource;

// Small things to put on an object while something is tried out. The game itself uses none of them.

// Where a voice would read texts aloud.
class SpeakerController : public Component {
 public:
  Ref<SoundSource> AudioSpeaker;

  void Speaking(const std::string& fileName);
};
