#include "engine/drawing/shaders.h"

#include <GLES3/gl3.h>

#include <string>

#include "engine/base/log.h"

namespace {
const char* const vertexSource = R"(
uniform vec2 scale;
layout(location = 0) in vec2 at;
layout(location = 1) in vec2 uvIn;
layout(location = 2) in vec4 colorIn;
layout(location = 3) in vec4 kindIn;  // added, lit, grey, silhouette
out vec2 uv;
out vec4 color;
#ifdef MISTY
out vec3 mist;
#endif
#ifdef LIT
out vec3 onMap;  // place on the light map, and how much of it counts
#endif
#ifdef SPECIAL
flat out vec2 special;
#endif
#ifdef MASKED
uniform vec3 across;
uniform vec3 upward;
out vec2 onShape;
#endif
void main() {
  gl_Position = vec4(at * scale - 1.0, 0.0, 1.0);
  uv = uvIn;
#ifdef MISTY
  color = vec4(colorIn.rgb * colorIn.a, colorIn.a * (1.0 - kindIn.w));
  mist = kindIn.rgb;
#else
  color = vec4(colorIn.rgb * colorIn.a, colorIn.a * (1.0 - kindIn.x));
#endif
#ifdef LIT
  onMap = vec3(gl_Position.xy * 0.5 + 0.5, kindIn.y);
#endif
#ifdef SPECIAL
  special = kindIn.zw;
#endif
#ifdef MASKED
  onShape = vec2(dot(across, vec3(at, 1.0)), dot(upward, vec3(at, 1.0)));
#endif
}
)";

const char* const pixelSource = R"(
precision mediump float;
uniform sampler2D sheet;
uniform sampler2D lights;
in highp vec2 uv;
in vec4 color;
#ifdef MISTY
in vec3 mist;
#endif
#ifdef LIT
in highp vec3 onMap;
#endif
#ifdef SPECIAL
flat in vec2 special;
#endif
#ifdef MASKED
uniform sampler2D shape;
uniform highp vec4 shapeUv;
uniform vec2 counts;  // the least opacity, and 1 inside
in highp vec2 onShape;
#endif
out vec4 pixel;
void main() {
#ifdef FLAT
  vec4 p = vec4(1.0);
#else
  vec4 p = texture(sheet, uv);
#endif
#ifdef SPECIAL
  p.rgb = mix(p.rgb, vec3(p.a), special.y);
#endif
  p *= color;
#ifdef MISTY
  p.rgb += mist * p.a;
#endif
#ifdef SPECIAL
  p.rgb = mix(p.rgb, vec3(dot(p.rgb, vec3(0.3, 0.59, 0.11))), special.x);
#endif
#ifdef LIT
  p.rgb *= mix(vec3(1.0), texture(lights, onMap.xy).rgb * 1.25, onMap.z);
#endif
#ifdef MASKED
  bool isInside = onShape == clamp(onShape, 0.0, 1.0) && texture(shape, mix(shapeUv.xy, shapeUv.zw, onShape)).a > counts.x;
  if (isInside != (counts.y > 0.5)) discard;
#endif
  pixel = p;
}
)";

struct Uniforms {
  GLuint program = 0;
  GLint scale = -1, across = -1, upward = -1, shapeUv = -1, counts = -1;
};
Uniforms programs[Shaders::kCount];

GLuint compile(GLenum kind, const std::string& source) {
  const GLuint shader = glCreateShader(kind);
  const char* text = source.c_str();
  glShaderSource(shader, 1, &text, nullptr);
  glCompileShader(shader);
  GLint good = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
  if (good) return shader;
  char why[1000] = "";
  glGetShaderInfoLog(shader, sizeof why, nullptr, why);
  Log::Error("A shader does not compile: ", why);
  return 0;
}

bool make(Uniforms& into, const char* options) {
  const std::string head = std::string("#version 300 es\n") + options;
  const GLuint vertex = compile(GL_VERTEX_SHADER, head + vertexSource);
  const GLuint pixel = compile(GL_FRAGMENT_SHADER, head + pixelSource);
  into.program = glCreateProgram();
  glAttachShader(into.program, vertex);
  glAttachShader(into.program, pixel);
  glLinkProgram(into.program);
  glDeleteShader(vertex);
  glDeleteShader(pixel);
  GLint good = 0;
  glGetProgramiv(into.program, GL_LINK_STATUS, &good);
  if (!good) return false;
  into.scale = glGetUniformLocation(into.program, "scale");
  into.across = glGetUniformLocation(into.program, "across");
  into.upward = glGetUniformLocation(into.program, "upward");
  into.shapeUv = glGetUniformLocation(into.program, "shapeUv");
  into.counts = glGetUniformLocation(into.program, "counts");
  glUseProgram(into.program);
  glUniform1i(glGetUniformLocation(into.program, "sheet"), 0);
  glUniform1i(glGetUniformLocation(into.program, "lights"), 1);
  glUniform1i(glGetUniformLocation(into.program, "shape"), 2);
  return true;
}
}  // namespace

bool Shaders::Make() {
  return make(programs[Plain], "") && make(programs[Flat], "#define FLAT\n") && make(programs[Lit], "#define LIT\n") &&
         make(programs[Special], "#define SPECIAL\n") && make(programs[SpecialLit], "#define LIT\n#define SPECIAL\n") &&
         make(programs[Masked], "#define LIT\n#define SPECIAL\n#define MASKED\n") &&
         make(programs[Misty], "#define MISTY\n");
}

void Shaders::Free() {
  for (Uniforms& p : programs) {
    glDeleteProgram(p.program);
    p = {};
  }
}

void Shaders::Use(Program program, float width, float height, const Mask* mask) {
  const Uniforms& p = programs[program];
  glUseProgram(p.program);
  glUniform2f(p.scale, 2 / width, 2 / height);
  if (!mask) return;
  glUniform3f(p.across, mask->across.x, mask->across.y, mask->across.z);
  glUniform3f(p.upward, mask->upward.x, mask->upward.y, mask->upward.z);
  glUniform4f(p.shapeUv, mask->uvLow.x, mask->uvLow.y, mask->uvHigh.x, mask->uvHigh.y);
  glUniform2f(p.counts, mask->cutoff, mask->isInside ? 1 : 0);
}
