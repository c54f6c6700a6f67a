#pragma once
#include <deque>

#include "engine/base/log.h"
#include "engine/objects/component.h"
#include "engine/pictures/picture.h"

// The log in a window over the game: the last 1,000 lines but for warnings. Its object is hidden until it is asked
// for, so that players pay nothing for it; it then begins with what the log still holds.
class Console : public Component {
 public:
  struct Log {
    std::string message, stackTrace;
    ::Log::Level type = ::Log::Level::Info;
    size_t number = 0;
  };

  Picture Background;
  std::string UsedFont;  // the file of a font; none: the game's own
  bool AlwaysBottom = true, AlwaysOpen = false, Show = false;
  Vec2 ScrollPositionOffset;  // of the window
  float SizeOffset = 0;       // more height
  std::deque<Log> logs;

  static Ref<Console> OfGame();
  void EnableConsole();
  void Closed() { Show = false; }
  void ClearConsole();
  void HandleLog(const std::string& message, const std::string& stackTrace, ::Log::Level type);
  std::vector<const Log*> ShownLogs() const;

  void enabled() override;
  void disabled() override { ::Log::Unlisten(listener_); }
  void drawGui() override;

 private:
  void drawBackground() const;
  void drawButtons();

  bool collapse = false, hasNews_ = false;
  size_t count_ = 0;
  int listener_ = 0;
};
