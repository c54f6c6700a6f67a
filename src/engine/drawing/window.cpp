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
  const Uint32 look = hidden ? 0 : SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
  window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                            SDL_WINDOW_OPENGL | look);
  if (!window) return fail("No window");
  context = SDL_GL_CreateContext(window);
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

void Window::SetSize(int width, int height) {
  if (width <= 0 || height <= 0) return;
  wantedWidth = width;
  wantedHeight = height;
  if (window) SDL_SetWindowSize(window, width, height);
}

SDL_Window* Window::Handle() { return window; }
void* Window::Context() { return context; }

void Window::Present() {
  if (!window) return;
  hidden ? glFinish() : SDL_GL_SwapWindow(window);  // until then the driver keeps all that the picture was made of
}
