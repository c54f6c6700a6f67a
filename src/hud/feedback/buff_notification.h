#pragma once
#include <string>
#include <vector>

#include "characters/status/character_buff_manager.h"
#include "engine/ui/graphics.h"

class ToolTips;

// One timed buff: what it does, and for how many more seconds.
class CharacterBuff : public Component {
 public:
  Buff MyBuff;
  Ref<UiRect> MyRect;
  Ref<Image> Icon;
  Ref<Label> SecText;
  Ref<ToolTips> Tooltip;
  std::vector<Picture> IconImg;  // in the order of BuffType

  void setTooltip(const std::string& th, const std::string& en);

  void frame() override;
};

// The player's timed buffs. Their manager says when they have changed.
class BuffNotification : public Component {
 public:
  Ref<Object> Canvas;
  Ref<CharacterBuff> GUIBuff;  // template
  Ref<CharacterBuffManager> BuffManage;

  void ResetNotification();
  void ReDrawBuff();

  void frame() override;

 private:
  std::vector<Ref<CharacterBuff>> spawned_;
};
