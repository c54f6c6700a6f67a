#include "devtools/trials.h"

#include "engine/base/log.h"

DESCRIBE(SpeakerController, Component) {
  FIELDS(AudioSpeaker)
  METHODS(Speaking)
}

void SpeakerController::Speaking(const std::string&) { Log::Info("Try to Speak"); }
