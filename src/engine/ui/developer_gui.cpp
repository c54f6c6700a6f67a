#include "engine/ui/developer_gui.h"

#include <SDL.h>
#include <backends/imgui_impl_opengl3.h>
#include <imgui.h>
#if __has_include(<backends/imgui_impl_sdl2.h>)
#include <backends/imgui_impl_sdl2.h>
#else
#include <backends/imgui_impl_sdl.h>  // its name until Debian 12
#endif

#include <algorithm>
#include <filesystem>
#include <map>
#include <optional>

#include "engine/drawing/painter.h"
#include "engine/drawing/window.h"
#include "engine/input/events.h"
#include "engine/objects/world.h"
#include "engine/text/faces.h"
#include "engine/time/engine_part.h"

namespace {
bool isReady = false, isRefused = false;
std::map<std::string, std::optional<ImFont*>> fonts;  // by their files; empty until loading was tried

// Mouse and keys that a developers' window uses don't reach the game.
bool take(const SDL_Event& event) {
  if (!isReady) return false;
  ImGui_ImplSDL2_ProcessEvent(&event);
  const ImGuiIO& io = ImGui::GetIO();
  switch (event.type) {
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEWHEEL:
      return io.WantCaptureMouse;
    case SDL_KEYDOWN:
    case SDL_TEXTINPUT:
      return io.WantTextInput;
    default:
      return false;
  }
}

ImFont* loadFont(const std::string& file) {
  constexpr float kSize = 30;
  static const ImWchar ranges[] = {0x20, 0xFF, 0x0E00, 0x0E7F, 0x2010, 0x2026, 0};
  if (!std::filesystem::is_regular_file(file)) return nullptr;
  return ImGui::GetIO().Fonts->AddFontFromFileTTF(file.c_str(), kSize, nullptr, ranges);
}

// Fonts can be added only between two frames.
void loadWantedFonts() {
  for (auto& [file, font] : fonts) {
    if (font) continue;
    font = loadFont(file);
#if IMGUI_VERSION_NUM < 19200  // later ones draw new letters by themselves
    ImGui_ImplOpenGL3_DestroyFontsTexture();
    ImGui_ImplOpenGL3_CreateFontsTexture();
#endif
  }
}

bool prepare() {
  if (isReady || isRefused || !Window::IsOpen()) return isReady;
  [[maybe_unused]] static const int listening = Events::Listen(take);
  IMGUI_CHECKVERSION();
  ImGui::CreateContext();
  ImGui::GetIO().IniFilename = nullptr;
  ImGui::GetIO().ConfigFlags |= ImGuiConfigFlags_NoMouseCursorChange;  // who plays by pad sees no arrow
  if (!loadFont(Face::Of(Face::Usual).file)) ImGui::GetIO().Fonts->AddFontDefault();
  isReady =
      ImGui_ImplSDL2_InitForOpenGL(Window::Handle(), Window::Context()) && ImGui_ImplOpenGL3_Init("#version 300 es");
  isRefused = !isReady;
  if (isRefused) Log::Warning("Developers' windows can't be drawn here");
  return isReady;
}

bool isWanted() {
  static const std::vector<ClassTable*> classes = [] {
    std::vector<ClassTable*> all = ClassTable::All();
    std::erase_if(all, [](const ClassTable* table) { return !table->Overrides(Step::DrawGui); });
    return all;
  }();
  return std::ranges::any_of(classes, [](const ClassTable* table) { return !table->Live().empty(); });
}

void draw() {
  if (!isWanted() || !prepare()) return;
  Painter::Flush();
  loadWantedFonts();
  ImGui_ImplOpenGL3_NewFrame();
  ImGui_ImplSDL2_NewFrame();
  ImGui::NewFrame();
  World::Get().RunPass(Step::DrawGui);
  Painter::Flush();
  ImGui::Render();
  ImGui_ImplOpenGL3_RenderDrawData(ImGui::GetDrawData());
}

void stop() {
  if (!isReady) return;
  ImGui_ImplOpenGL3_Shutdown();
  ImGui_ImplSDL2_Shutdown();
  ImGui::DestroyContext();
  fonts.clear();
  isReady = false;
}

[[maybe_unused]] const bool developerPart = EnginePart::Add([] {
  EnginePart part("developers' windows", PartPlace::Last);
  part.draw = draw;
  part.stop = stop;
  return part;
}());
}  // namespace

void DeveloperGui::SetFontSize(float pixels) {
  ImGui::SetWindowFontScale(1);
  ImGui::SetWindowFontScale(pixels / ImGui::GetFontSize());
}

ImFont* DeveloperGui::Font(const std::string& file) { return file.empty() ? nullptr : fonts[file].value_or(nullptr); }
