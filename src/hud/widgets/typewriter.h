#pragma once
#include <string_view>

class Label;

// Lets the text of a label appear letter by letter. Its words stand where they will stay from the start.
class Typewriter {
 public:
  void Begin(Label& label, std::string_view text);
  bool Step(Label& label, float seconds, float perLetter);  // true: one more letter is seen
  static bool IsDone(const Label& label);

 private:
  float waited_ = 0;
};
