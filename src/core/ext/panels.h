#pragma once
#include <vector>

#include "engine/objects/argument.h"

// Showing the object of a component, and asking whether it is shown. The component's class need not be known here, and
// the component may be missing.
bool IsOpen(const AnyRef& panel);
void Open(const AnyRef& panel, bool on = true);
inline void Close(const AnyRef& panel) { Open(panel, false); }

void ClosePanels();  // all of the HUD's, where there is one
