#pragma once
#include <string_view>

#include "engine/objects/argument.h"

// For parts of the game that know each other only by name: a message to the object of a component, whether that object
// is shown, and showing it. The component's class need not be known here, and the component may be missing.
bool Tell(const AnyRef& component, std::string_view message, const Argument& argument = {});
bool IsOpen(const AnyRef& panel);
void Open(const AnyRef& panel, bool on = true);
inline void Close(const AnyRef& panel) { Open(panel, false); }

// The same with nothing but the name of a class: its first active component, and a call to each of them.
Ref<Component> FindByClass(std::string_view className);
void TellAll(std::string_view className, std::string_view method, const Argument& argument = {});
