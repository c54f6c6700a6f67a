#include "engine/drawing/window.h"

#include <GLES3/gl3.h>
#include <SDL.h>

#include "engine/base/log.h"

namespace {
SDL_Window* window = nullptr;
SDL_GLContext context = nullptr;
bool hidden = false;
int wantedWidth = 1280, wantedHeight = 720;

bool fail(const char* what) {
  Log::Error(what, ": ", SDL_GetError());
  Window::Close();
  return false;
}

// Beside the desktop's panels, with a title above.
bool hasRoomFor(int width, int height) {
  constexpr int kTitle = 40;
  SDL_Rect room;
  return SDL_GetDisplayUsableBounds(window ? SDL_GetWindowDisplayIndex(window) : 0, &room) != 0 ||
         (width <= room.w && height + kTitle <= room.h);
}

// A desktop may refuse, as to a window that fills half of the screen. SDL waits for it a while, and then believes that
// it was done: the picture would stand in a corner. One that is only slow has done it by one of the next tries.
bool takesSize(int width, int height) {
  constexpr Uint64 kWaitOfSdl = 100;
  for (int tries = 0; tries < 5; ++tries) {
    const Uint64 asked = SDL_GetTicks64();
    SDL_SetWindowSize(window, width, height);
    if (SDL_GetTicks64() - asked < kWaitOfSdl) return true;
  }
  return false;
}
}  // namespace

bool Window::Open(int width, int height, bool hide, const std::string& title) {
  hidden = hide;
  SetSize(width, height);
  if (IsOpen()) return true;
  if (hidden) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return fail("No screen to draw on");
  if (!hidden && !std::getenv("SDL_VIDEODRIVER") && std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen") {
    SDL_SetError("the display doesn't answer");  // and SDL would draw where nobody sees it
    return fail("No screen to draw on");
  }
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  SDL_GL_SetAttribute(SDL_GL_ALPHA_SIZE, 0);
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);  // without depth and stencil, Mesa takes a rectangle as one, not as two
                                              // triangles that both work on the line between them
  SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 0);
  Uint32 look = hidden ? 0 : SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
  if (!hidden && !hasRoomFor(width, height)) look |= SDL_WINDOW_MAXIMIZED;
  window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                            SDL_WINDOW_OPENGL | look);
  if (window) context = SDL_GL_CreateContext(window);
  if (!context && !std::getenv("SDL_VIDEO_X11_FORCE_EGL")) {  // an old chip, or a display that lets nobody reach it
    Log::Warning("The graphics chip can't draw the game, so the processor does: ", SDL_GetError());
    Close();
    for (const char* setting : {"LIBGL_ALWAYS_SOFTWARE", "SDL_VIDEO_X11_FORCE_EGL"}) SDL_setenv(setting, "1", true);
    return Open(width, height, hide, title);
  }
  if (!window) return fail("No window");
  if (!context) return fail("No OpenGL ES 3 here");
  SDL_GL_SetSwapInterval(hidden ? 0 : 1);
  return true;
}

void Window::Close() {
  if (context) SDL_GL_DeleteContext(context);
  if (window) SDL_DestroyWindow(window);
  if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_QuitSubSystem(SDL_INIT_VIDEO);
  context = nullptr;
  window = nullptr;
}

bool Window::IsOpen() { return context; }
bool Window::IsHidden() { return hidden; }
Vec2 Window::PixelSize() {
  int width = wantedWidth, height = wantedHeight;
  if (window) SDL_GL_GetDrawableSize(window, &width, &height);
  return {static_cast<float>(width), static_cast<float>(height)};
}

Vec2 Window::Size() {
  int width = wantedWidth, height = wantedHeight;
  if (window) SDL_GetWindowSize(window, &width, &height);
  return {static_cast<float>(width), static_cast<float>(height)};
}

void Window::SetSize(int width, int height) {
  if (width <= 0 || height <= 0) return;
  wantedWidth = width;
  wantedHeight = height;
  if (!window) return;
  if (hidden) return SDL_SetWindowSize(window, width, height);
  if (!hasRoomFor(width, height)) return SDL_MaximizeWindow(window);
  SDL_RestoreWindow(window);  // a maximised one keeps its size
  const Vec2 before = Size();
  if (!takesSize(width, height)) SDL_SetWindowSize(window, static_cast<int>(before.x), static_cast<int>(before.y));
}

void Window::SetIcon(std::vector<uint32_t> colors, int columns) {
  const int rows = static_cast<int>(colors.size()) / columns;
  SDL_Surface* icon =
      SDL_CreateRGBSurfaceWithFormatFrom(colors.data(), columns, rows, 32, columns * 4, SDL_PIXELFORMAT_RGBA32);
  SDL_SetWindowIcon(window, icon);
  SDL_FreeSurface(icon);
}

SDL_Window* Window::Handle() { return window; }
void* Window::Context() { return context; }

void Window::Present() {
  if (!window) return;
  hidden ? glFinish() : SDL_GL_SwapWindow(window);  // until then the driver keeps all that the picture was made of
}
