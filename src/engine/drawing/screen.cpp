#include <SDL.h>
#include <SDL_image.h>

#include "engine/base/log.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/painter_frame.h"
#include "engine/drawing/window.h"

Vec2 Screen::Size() { return Window::PixelSize(); }

Box Screen::SafeArea() { return {{0, 0}, Size()}; }

Vec2 Screen::WindowSize() { return Window::Size(); }
void Screen::SetSize(int width, int height) { Window::SetSize(width, height); }

static bool windowIs(SDL_WindowFlags state) { return Window::Handle() && SDL_GetWindowFlags(Window::Handle()) & state; }

void Screen::SetFullScreen(bool on) {
  if (Window::Handle()) SDL_SetWindowFullscreen(Window::Handle(), on ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
}

bool Screen::IsFullScreen() { return windowIs(SDL_WINDOW_FULLSCREEN); }
bool Screen::IsMaximized() { return windowIs(SDL_WINDOW_MAXIMIZED); }

void Screen::SetInStep(bool on) {
  if (Window::IsOpen() && !Window::IsHidden()) SDL_GL_SetSwapInterval(on);
}

static float particleShare = 1;
void Screen::SetQuality(int level) { particleShare = static_cast<float>(std::clamp(level, 0, 3) + 1) / 4; }
float Screen::ParticleShare() { return particleShare; }

Picture Screen::Capture() {
  const std::vector<unsigned char> pixels = Painter::ReadPixels();
  if (pixels.empty()) return {};
  const Vec2 size = Painter::TargetSize();
  return Picture::FromPixels("screen", static_cast<int>(size.x), static_cast<int>(size.y), pixels.data());
}

namespace {
bool savePng(std::vector<unsigned char>& pixels, Vec2 size, bool opaque, const std::string& path) {
  if (pixels.empty()) return false;
  const int width = static_cast<int>(size.x), height = static_cast<int>(size.y);
  SDL_Surface* all =
      SDL_CreateRGBSurfaceWithFormatFrom(pixels.data(), width, height, 32, width * 4, SDL_PIXELFORMAT_RGBA32);
  SDL_Surface* kept = opaque ? SDL_ConvertSurfaceFormat(all, SDL_PIXELFORMAT_RGB24, 0) : all;
  const bool saved = kept && IMG_SavePNG(kept, path.c_str()) == 0;
  if (!saved) Log::Error("The picture ", path, " can't be saved: ", SDL_GetError());
  if (kept != all) SDL_FreeSurface(kept);
  SDL_FreeSurface(all);
  return saved;
}

void divideByOpacity(std::vector<unsigned char>& pixels) {
  for (size_t i = 0; i < pixels.size(); i += 4)
    for (size_t part = 0; part < 3; ++part)
      if (const int a = pixels[i + 3])
        pixels[i + part] = static_cast<unsigned char>(std::min(255, (pixels[i + part] * 255 + a / 2) / a));
}

std::vector<unsigned char> pixelsOf(const Picture& picture, bool upsideDown) {
  const Vec2 size = picture.Size();
  const float bottom = upsideDown ? size.y : 0, top = size.y - bottom;
  const Painter::TargetId target = Painter::MakeTarget(static_cast<int>(size.x), static_cast<int>(size.y));
  Painter::Begin(target);
  Painter::Clear(Colors::Clear);
  Painter::Draw(picture, {{{0, bottom}, {size.x, bottom}, {size.x, top}, {0, top}}}, Colors::White);
  std::vector<unsigned char> pixels = Painter::ReadPixels();
  Painter::End();
  Painter::FreeTarget(target);
  divideByOpacity(pixels);
  return pixels;
}
}  // namespace

Picture Screen::UpsideDown(const Picture& picture) {
  if (!picture || !Painter::IsReady()) return {};
  const Vec2 size = picture.Size();
  return Picture::FromPixels(picture.Name() + " upside down", static_cast<int>(size.x), static_cast<int>(size.y),
                             pixelsOf(picture, true).data());
}

bool Screen::SavePng(const Picture& picture, const std::string& path) {
  if (!picture || !Painter::IsReady()) return false;
  std::vector<unsigned char> pixels = pixelsOf(picture, false);
  return savePng(pixels, picture.Size(), /*opaque*/ picture.Name() == "screen", path);
}

bool Screen::SaveScreen(const std::string& path) {
  std::vector<unsigned char> pixels = Painter::ReadPixels();
  return savePng(pixels, Painter::TargetSize(), true, path);
}
