#include <algorithm>
#include <unordered_set>

#include "engine/app.h"
#include "engine/data/scenes.h"
#include "engine/drawing/night.h"
#include "engine/drawing/renderer.h"
#include "engine/drawing/window.h"
#include "engine/pictures/picture_file.h"
#include "engine/pictures/pictures.h"
#include "engine/pictures/sheets.h"
#include "engine/time/engine_part.h"

namespace {
bool drawn = false;
int sceneListener = 0;

bool start(const StartOptions& options) {
  Window::SetSize(options.width, options.height);
  if (!options.draws) return true;
  const bool hidden = options.headless || options.frames > 0;
  if (!Window::Open(options.width, options.height, hidden, options.title) || !Painter::Start()) return hidden;
  Sheets::Start(hidden);
  if (!hidden && Picture::Exists(options.icon)) {
    const Picture::Info& icon = *Picture::Load(options.icon).info();
    Window::SetIcon(Pictures::Read(icon).colors, icon.stored->columns + 2);
  }
  sceneListener = Scenes::OnLoaded([](const std::string&) { Sheets::LeavePlace(); });
  return true;
}

void draw() {
  Painter::StartFrame();
  Sheets::NextFrame();
  Renderer::Get().DrawWorld();
  drawn = true;
}

// Tells components whose thing came into view or left it. Asked of few, so in every frame, drawn or not.
void tellWhatIsSeen() {
  static std::unordered_set<Ref<Component>> inView;
  static const std::vector<const ClassTable*> asking = [] {
    std::vector<const ClassTable*> tables;
    for (const ClassTable* table : ClassTable::All())
      if (table->Overrides(Wants::View)) tables.push_back(table);
    return tables;
  }();
  std::vector<Ref<Component>> listeners;
  for (const ClassTable* table : asking)
    for (Component* c : table->Live())
      if (&c->Class() == table) listeners.push_back(c);
  for (const Ref<Component>& c : listeners) {
    if (!c) continue;
    const std::vector<Ref<Drawn>> drawn = c->object().GetAll<Drawn>();
    const bool isSeen = std::ranges::any_of(drawn, [](const Ref<Drawn>& d) { return d->IsSeen(); });
    if (isSeen == inView.contains(c)) continue;
    if (isSeen) {
      inView.insert(c);
      c->seen();
    } else {
      inView.erase(c);
      c->unseen();
    }
  }
  if (inView.size() > listeners.size()) std::erase_if(inView, [](const Ref<Component>& c) { return !c; });
}

// A screen shall not be seen piece by piece: the picture before it stays until it is whole, but never for long.
void present() {
  constexpr int kLongestWait = 20;  // pictures
  static int waited = 0;
  if (!drawn) return;
  waited = Sheets::LacksInterface() ? waited + 1 : 0;
  Painter::Present(waited == 0 || waited > kLongestWait);
  drawn = false;
}

void stop() {
  Scenes::Forget(std::exchange(sceneListener, 0));
  Night::Stop();
  Sheets::Stop();
  Pictures::Stop();
  Painter::Stop();
  Window::Close();
}

// The world is drawn first, the interface over it.
const bool drawingPart = EnginePart::Add([] {
  EnginePart part("drawing", PartPlace::Base);
  part.start = start;
  part.beforeDrawing = tellWhatIsSeen;
  part.draw = draw;
  part.frameEnd = present;
  part.stop = stop;
  return part;
}());
}  // namespace
