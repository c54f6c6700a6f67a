#include "menus/characters/frame_drawing.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/drawing/particles.h"

RECORD(FrameScene) { FIELDS(SceneName, Image) }
DESCRIBE(FrameDrawing, Component) { FIELDS(Drawed, CanvasDrawing, FX, EmptySprite) }

void FrameDrawing::ApplyDrawScene(const std::string& sceneStay) {
  ResetImage();
  drawing_.Stop();
  if (sceneStay.empty()) {
    NullImage();
    nullImage = true;
    return;
  }
  auto found = std::ranges::find(Drawed, sceneStay, &FrameScene::SceneName);
  if (found == Drawed.end()) {
    Log::Info("<color=red>No</color> Image! :<color=yellow>", sceneStay, "</color>");
    return;
  }
  DrawedScene = *found;
  drawing_ = Run(draw(found->Image));
  if (FX) FX->Play();
}

Routine FrameDrawing::draw(Picture image) {
  co_await Seconds(0.3f);
  if (!nullImage && CanvasDrawing) CanvasDrawing->Image = image;
}

void FrameDrawing::ResetImage() {
  if (CanvasDrawing) CanvasDrawing->Image = EmptySprite;
}

void FrameDrawing::NullImage() {
  if (FX) FX->Play();
  ResetImage();
}
