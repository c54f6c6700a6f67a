#include "devtools/trials.h"

#include "core/ext/debug_gui.h"
#include "engine/base/log.h"
#include "engine/drawing/camera.h"
#include "engine/input/input.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/sound/sound.h"

DESCRIBE(SpeakerController, Component) {
  FIELDS(AudioSpeaker)
  METHODS(Speaking)
}

void SpeakerController::Speaking(const std::string&) { Log::Info("Try to Speak"); }
