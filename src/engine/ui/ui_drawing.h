#pragma once

namespace Interface {
// For the renderer, before its last layer. All other canvases are drawn when the world is done.
void DrawBelowAlwaysTop();
}  // namespace Interface
