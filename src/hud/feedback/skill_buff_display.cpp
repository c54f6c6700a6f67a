#include "hud/feedback/skill_buff_display.h"

#include <algorithm>

#include "characters/player/player_character.h"
#include "core/clock/timers.h"
#include "core/game_data.h"
#include "items/definitions/item_data.h"
#include "items/inventory/players_belongings.h"
#include "skills/skill_manager.h"

DESCRIBE(SkillIconObject, Component) { FIELDS(DurationMax, DurationImage, TimeText) }
DESCRIBE(SkillBuffDisplay, Component) {
  FIELDS(Canvas, SkillIconObject)
  METHODS(RemoveIcon, ClearAll)
  METHOD(AddSkillIcon, const std::string&)
}
DESCRIBE(IconSkillRender, Component) { FIELDS(SkillIcon, NoJobIcon, ClassII) }

static float durationOf(const SkillData& skill) {
  const SkilledValuesData* values = skill.GetSkillValues();
  return values ? values->SkilledDuration : 0;
}

// --- one icon

void SkillIconObject::created() {
  icon_ = Get<Image>();
  Rect = Get<UiRect>();
}

bool SkillIconObject::IsOf(std::string_view key) const { return Skill && Skill->Skill && Skill->Skill->ItemKey == key; }

void SkillIconObject::frame() {
  if (Skill) showTime();
  Passed += GameFrameTime();
}

void SkillIconObject::showTime() {
  constexpr float kSoonOver = 4;
  if (icon_ && Skill->Skill) icon_->Shown = Skill->Skill->Icon;
  const float duration = DurationMax != 0 ? DurationMax : durationOf(*Skill);
  if (DurationImage) DurationImage->Amount = Ratio(Passed, duration);
  if (!TimeText) return;
  const float left = duration - Passed + 1;
  TimeText->SetText(Str(Numbers::ToInt(left)));
  TimeText->Tint = left < kSoonOver ? Color{1, 0, 0, 1} : Colors::White;
}

bool SkillIconNotification::HasEnded() const {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  const bool hasBegun = TimeCounter > 0;
  return TimeCounter >= Duration || (hasBegun && Skill && Skill->IsWW && player && !player->IsWildWalked);
}

// --- all of them

void SkillBuffDisplay::AddSkillIcon(const std::string& key) { AddSkillIcon(SkillManager::Find(key)); }

void SkillBuffDisplay::AddSkillIcon(const std::shared_ptr<SkillData>& skill, float passed) {
  if (!Canvas || !SkillIconObject || !skill) return;
  const Ref<Object> made = Object::Copy(SkillIconObject->object(), Canvas);
  if (!made) return;
  const Ref<::SkillIconObject> icon = made->Get<::SkillIconObject>();
  icon->Skill = skill;
  icon->DurationMax = durationOf(*skill);
  icon->Passed = passed;
  IconLists.push_back(icon);
  skillIconShow.push_back({skill, icon->DurationMax, passed, made});
}

void SkillBuffDisplay::RemoveIcon(const std::string& key) {
  Log::Info("Remove <color=red>", key, "</color>");
  std::erase_if(IconLists, [&](const Ref<::SkillIconObject>& icon) {
    if (icon && icon->IsOf(key)) icon->object().Destroy();
    return !icon || icon->IsOf(key);
  });
}

bool SkillBuffDisplay::IsSkilling(std::string_view key) const {
  return std::ranges::any_of(IconLists, [&](const Ref<::SkillIconObject>& icon) { return icon && icon->IsOf(key); });
}

void SkillBuffDisplay::ClearAll() {
  for (const Ref<::SkillIconObject>& icon : IconLists)
    if (icon) icon->object().Destroy();
  IconLists.clear();
}

void SkillBuffDisplay::lateFrame() {
  closeRanks();
  runTimers();
}

void SkillBuffDisplay::closeRanks() {
  constexpr float kApart = 40;
  std::erase(IconLists, nullptr);
  float y = 0;
  for (const Ref<::SkillIconObject>& icon : IconLists)
    if (icon->Rect) icon->Rect->At = {0, std::exchange(y, y - kApart)};
}

void SkillBuffDisplay::runTimers() {
  std::erase_if(skillIconShow, [](const SkillIconNotification& timer) {
    if (timer.HasEnded() && timer.Icon) timer.Icon->Destroy();
    return timer.HasEnded();
  });
  for (SkillIconNotification& timer : skillIconShow) timer.TimeCounter += GameFrameTime();
}

// --- the job

void IconSkillRender::frame() {
  if (!SkillIcon) return;
  if (const CharacterStatus* status = Played::Status()) chooseFor(status->JobIndex, status->JobClassIndex);
  SkillIcon->Shown = useImage_;
}

void IconSkillRender::chooseFor(int job, int jobClass) {
  Show(ClassII, jobClass == 2);
  const Ref<SkillManager> skills = Quorvel.gameData ? Quorvel.gameData->Skills : nullptr;
  const auto entry = static_cast<size_t>(std::clamp(job, 1, 11) - 1);
  if (job == 0)
    useImage_ = NoJobIcon;
  else if (skills && entry < skills->JobName.size())
    useImage_ = skills->JobName[entry].JobIcon;
}
