#include "engine/drawing/textures.h"

#include <GLES3/gl3.h>

#include "engine/drawing/window.h"

namespace {
struct Texture {
  GLuint name = 0;
  int width = 0, height = 0;
  bool onlyAlpha = false;
};
struct Target {
  GLuint frame = 0;
  TextureId texture = 0;
};
std::vector<Texture> textures;  // 0: white
std::vector<Target> targets;    // 0: the screen

template <class T>
int freePlace(std::vector<T>& list, bool (*isFree)(const T&)) {
  for (size_t i = 1; i < list.size(); ++i)
    if (isFree(list[i])) return static_cast<int>(i);
  list.resize(std::max<size_t>(list.size() + 1, 2));
  return static_cast<int>(list.size()) - 1;
}
bool known(TextureId id) {
  return id > 0 && id < static_cast<int>(textures.size()) && textures[static_cast<size_t>(id)].name;
}
}  // namespace

int64_t Painter::TextureBytes() {
  int64_t sum = 0;
  for (const Texture& t : textures) sum += t.name ? int64_t{t.width} * t.height * (t.onlyAlpha ? 1 : 4) : 0;
  return sum;
}

void Textures::Start() {
  textures.assign(1, {});
  targets.assign(1, {});
  const unsigned char white[4] = {255, 255, 255, 255};
  glGenTextures(1, &textures[0].name);
  glBindTexture(GL_TEXTURE_2D, textures[0].name);
  glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, white);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
}

void Textures::Stop() {
  for (size_t i = 1; i < targets.size(); ++i) Painter::FreeTarget(static_cast<int>(i));
  for (Texture& t : textures) glDeleteTextures(1, &t.name);
  textures.clear();
  targets.clear();
}

void Textures::Bind(TextureId texture) {
  glBindTexture(GL_TEXTURE_2D, textures[known(texture) ? static_cast<size_t>(texture) : 0].name);
}

void Textures::BindTarget(Painter::TargetId target) {
  glBindFramebuffer(GL_FRAMEBUFFER, targets[static_cast<size_t>(target)].frame);
}

Vec2 Painter::SizeOf(TargetId target) {
  if (!TextureOf(target)) return Window::PixelSize();
  const Texture& t = textures[static_cast<size_t>(targets[static_cast<size_t>(target)].texture)];
  return {static_cast<float>(t.width), static_cast<float>(t.height)};
}

TextureId Painter::MakeTexture(int width, int height, bool onlyAlpha, bool smooth) {
  if (!IsReady() || width <= 0 || height <= 0) return 0;
  const int id = freePlace<Texture>(textures, [](const Texture& t) { return !t.name; });
  Texture& t = textures[static_cast<size_t>(id)];
  t = {0, width, height, onlyAlpha};
  const InDriver inDriver;
  glGenTextures(1, &t.name);
  glBindTexture(GL_TEXTURE_2D, t.name);
  glTexStorage2D(GL_TEXTURE_2D, 1, onlyAlpha ? GL_R8 : GL_RGBA8, width, height);
  const GLint filter = smooth ? GL_LINEAR : GL_NEAREST;
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, filter);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  if (onlyAlpha)
    for (GLenum part : {GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B, GL_TEXTURE_SWIZZLE_A})
      glTexParameteri(GL_TEXTURE_2D, part, GL_RED);
  return id;
}

void Painter::UpdateTexture(TextureId texture, int x, int y, int width, int height, const unsigned char* pixels) {
  if (!known(texture)) return;
  const Texture& t = textures[static_cast<size_t>(texture)];
  const InDriver inDriver;
  glBindTexture(GL_TEXTURE_2D, t.name);
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, width, height, t.onlyAlpha ? GL_RED : GL_RGBA, GL_UNSIGNED_BYTE, pixels);
}

void Painter::FreeTexture(TextureId texture) {
  if (!known(texture)) return;
  Flush();
  Texture& t = textures[static_cast<size_t>(texture)];
  const InDriver inDriver;
  glDeleteTextures(1, &t.name);
  t = {};
}

Painter::TargetId Painter::MakeTarget(int width, int height) {
  const TextureId texture = MakeTexture(width, height, false);
  if (!texture) return 0;
  const int id = freePlace<Target>(targets, [](const Target& t) { return !t.frame; });
  Target& t = targets[static_cast<size_t>(id)];
  t.texture = texture;
  GLint before = 0;
  glGetIntegerv(GL_FRAMEBUFFER_BINDING, &before);
  glGenFramebuffers(1, &t.frame);
  glBindFramebuffer(GL_FRAMEBUFFER, t.frame);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D,
                         textures[static_cast<size_t>(texture)].name, 0);
  glBindFramebuffer(GL_FRAMEBUFFER, static_cast<GLuint>(before));
  return id;
}

TextureId Painter::TextureOf(TargetId target) {
  return target > 0 && target < static_cast<int>(targets.size()) ? targets[static_cast<size_t>(target)].texture : 0;
}

void Painter::FreeTarget(TargetId target) {
  if (!TextureOf(target)) return;
  Target& t = targets[static_cast<size_t>(target)];
  FreeTexture(t.texture);
  glDeleteFramebuffers(1, &t.frame);
  t = {};
}
