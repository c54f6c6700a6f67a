#include "hud/feedback/buff_notification.h"

#include "core/game_data.h"
#include "hud/widgets/gui_tool_tip.h"

DESCRIBE(CharacterBuff, Component) { FIELDS(MyRect, Icon, SecText, Tooltip, IconImg) }
DESCRIBE(BuffNotification, Component) {
  FIELDS(Canvas, GUIBuff, BuffManage)
  METHODS(ResetNotification, ReDrawBuff)
}

void CharacterBuff::setTooltip(const std::string& th, const std::string& en) {
  if (!Tooltip) return;
  Tooltip->Text = th;
  Tooltip->TextENG = en;
}

// A buff that does several things is shown as the last of them.
void CharacterBuff::frame() {
  static constexpr struct {
    float Buff::*amount;
    const char *thai, *english;
  } kKinds[] = {{&Buff::MoveSpeed, "เดินเร็ว", "Faster"},          {&Buff::AttackSpeed, "โจมตีรัวๆ", "Speed!"},
                {&Buff::Damage, "กำลังมหาศาล", "Super Strength"}, {&Buff::Defend, "เพิ่มเกราะ", "Super Armor"},
                {&Buff::Sick, "นักตากฝน", "Rainmaker"},           {&Buff::Infect, "ไม่ป่วย", "Not Sick"}};
  SetText(SecText, Str(Numbers::ToInt(MyBuff.Duration)));
  if (!Icon) return;
  for (size_t kind = std::size(kKinds); kind-- > 0;) {
    if (MyBuff.*kKinds[kind].amount == 0) continue;
    if (kind < IconImg.size()) Icon->Shown = IconImg[kind];
    return setTooltip(kKinds[kind].thai, kKinds[kind].english);
  }
}

void BuffNotification::frame() {
  if (!BuffManage && Quorvel.gameData) BuffManage = Quorvel.gameData->Buffs;
  if (!BuffManage) return;
  for (size_t i = 0; i < std::min(spawned_.size(), BuffManage->Buffeds.size()); ++i)
    if (spawned_[i]) spawned_[i]->MyBuff = BuffManage->Buffeds[i];
}

void BuffNotification::ResetNotification() {
  for (const Ref<CharacterBuff>& icon : spawned_)
    if (icon) icon->object().Destroy();
  spawned_.clear();
  ReDrawBuff();
}

void BuffNotification::ReDrawBuff() {
  constexpr float kApart = 35;
  if (!BuffManage || !GUIBuff || !Canvas) return;
  float offset = 0;
  for (const Buff& buff : BuffManage->Buffeds) {
    const Ref<Object> made = Object::Copy(GUIBuff->object(), Canvas);
    if (!made) return;
    const Ref<CharacterBuff> icon = made->Get<CharacterBuff>();
    icon->MyBuff = buff;
    if (icon->MyRect) icon->MyRect->At = {0, offset};
    spawned_.push_back(icon);
    offset += kApart;
  }
}
