#pragma once
#include <string_view>

#include "engine/objects/argument.h"

// For parts of the game that know each other only by name: a message to the object of a component, and whether that
// object is shown. The component's class need not be known here, and the component may be missing.
bool Tell(const AnyRef& component, std::string_view message, const Argument& argument = {});
bool IsOpen(const AnyRef& panel);
