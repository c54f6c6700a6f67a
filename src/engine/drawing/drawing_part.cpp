#include "engine/app.h"
#include "engine/drawing/night.h"
#include "engine/drawing/renderer.h"
#include "engine/drawing/sheets.h"
#include "engine/drawing/window.h"
#include "engine/time/engine_part.h"

namespace {
bool drawn = false;

bool start(const StartOptions& options) {
  Window::SetSize(options.width, options.height);
  if (!options.draws) return true;
  const bool hidden = options.headless || options.frames > 0;
  if (!Window::Open(options.width, options.height, hidden) || !Painter::Start()) return hidden;
  Sheets::Start();
  Sheets::WaitForAll(hidden);
  return true;
}

void draw() {
  Sheets::NextFrame();
  Renderer::Get().DrawWorld();
  drawn = true;
}

void present() {
  if (!drawn) return;
  Painter::FinishFrame();
  Window::Present();
  drawn = false;
}

void stop() {
  Night::Stop();
  Sheets::Stop();
  Painter::Stop();
  Window::Close();
}

// The world is drawn first, the interface over it.
const bool added = EnginePart::Add([] {
  EnginePart part("drawing", 0);
  part.start = start;
  part.draw = draw;
  part.frameEnd = present;
  part.stop = stop;
  return part;
}());
}  // namespace
