#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "engine/objects/object.h"

// A method and its argument, as writers put them into one text.
struct ActionText {
  std::string Method;
  Argument Value;

  static ActionText OfAnswer(std::string_view text);               // "NPCOpenDialog_2", "ShowNote^Hello"
  static ActionText OfReward(std::string_view text);               // "AddStrength#3"
  static std::optional<ActionText> OfCall(std::string_view text);  // "Heal,0.5": a whole number, a number or a text

  bool SendUpward(Object& from) const { return from.SendUpward(Method, Value); }
};
