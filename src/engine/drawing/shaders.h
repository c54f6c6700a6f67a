#pragma once

// The few small programs that colour every pixel. Pictures come multiplied by their opacity, so light that is only
// added is drawn in the same call as everything else: its opacity is 0.
namespace Shaders {
// Flat: no picture, only colour. Special: grey and silhouettes. Cut: the shapes of masks.
enum Program { Plain, Flat, Lit, Special, SpecialLit, Cut, kCount };

bool Make();
void Free();
void Use(Program program, float width, float height, float cutoff);
}  // namespace Shaders
