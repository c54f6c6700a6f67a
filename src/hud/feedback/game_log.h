#pragma once
#include <string_view>

#include "engine/ui/graphics.h"

// A text on the screen that GameLog writes into.
class InGameLog : public Component {
 public:
  Ref<Label> LogText;

  void enabled() override;
};

// Lines for whoever plays, where a scene has a place for them; the engine's log gets them in any case.
namespace GameLog {
inline Ref<InGameLog> Loger;

void Log(std::string_view text);
void ClearLog();
}  // namespace GameLog
