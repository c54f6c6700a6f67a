#pragma once
#include <deque>

#include "engine/base/color.h"
#include "engine/base/log.h"
#include "engine/objects/component.h"

// The log in a window over the game: the last 1,000 lines but for warnings. Its object is hidden until it is asked
// for, so that players pay nothing for it; it then begins with what the log still holds.
class Console : public Component {
 public:
  struct Log {
    std::string message;
    ::Log::Level type = ::Log::Level::Info;
    size_t number = 0;
  };

  bool AlwaysBottom = true, AlwaysOpen = false, Show = false;
  Vec2 ScrollPositionOffset;  // of the window
  float SizeOffset = 0;       // more height
  Color Background{0.06f, 0.06f, 0.06f, 0.94f};
  int UsedFont = 0;  // of those that the developers' windows have
  std::deque<Log> logs;

  static Ref<Console> OfGame();
  void EnableConsole();
  void Closed() { Show = false; }
  void ClearConsole();
  void HandleLog(const std::string& message, ::Log::Level type);
  std::vector<const Log*> ShownLogs() const;

  void enabled() override;
  void disabled() override { ::Log::Unlisten(listener_); }
  void drawGui() override;

 private:
  void drawButtons();

  bool collapse = false, hasNews_ = false;
  size_t count_ = 0;
  int listener_ = 0;
};
