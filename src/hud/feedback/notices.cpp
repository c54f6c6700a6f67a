#include "hud/feedback/notices.h"

#include "core/clock/timers.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "engine/animation/animator.h"
#include "engine/base/chance.h"
#include "engine/base/log.h"
#include "engine/base/texts.h"
#include "engine/device/device.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/shapes.h"
#include "engine/time/clock.h"
#include "engine/ui/key_focus.h"
#include "hud/player_hud.h"

DESCRIBE(PopupText, Component) {
  FIELDS(TextContent, HeaderText, ContentRect, BG, TypeDelay, ToggleSwitch, Always)
  METHODS(Close, ToggleNotShowAnymore)
}

DESCRIBE(NoteDialog, Component) {
  FIELDS(NoteText, Paper, Lines, ButtonLink, Done)
  METHODS(Close, OpenLink)
}

DESCRIBE(TextDialog, Component) {
  FIELDS(Texts)
  METHODS(Close)
}

DESCRIBE(WarningBadge, Component) { FIELDS(Badge, Icon, Texts) }

DESCRIBE(BadgeShowing, Component) { FIELDS(BG, BadgeText, AnimationThis, AudioList, SoundFx) }

DESCRIBE(MiniWarningObject, Component) { FIELDS(BG, ChatText, Duration) }

DESCRIBE(GUIBoardcast, Component) { FIELDS(BG, text) }

// --- the tip

void PopupText::StartPop(std::string_view text, std::string_view header, float size, std::string_view key) {
  if (SaveTool::GetInt(key) > 0) return;  // the player has read enough of it
  showKey_ = key;
  showed_ = 0;
  if (TextContent) {
    typewriter_.Begin(*TextContent, text);
    TextContent->FontSize = size;
  }
  SetText(HeaderText, header);
  object().Show();
}

void PopupText::enabled() {
  if (ToggleSwitch) ToggleSwitch->Set(false);
}

void PopupText::disabled() { Always = false; }

// Time runs here while the game is paused.
void PopupText::frame() {
  if (ToggleSwitch) ToggleSwitch->object().Show(!Always);
  if (!TextContent) return;
  if (ContentRect) ContentRect->SetHeight(TextContent->NeededSize().y);
  if (typewriter_.Step(*TextContent, Clock::RealFrameTime(), TypeDelay) && Quorvel.gameData)
    Quorvel.Play2DSound(Chance::Pick(Quorvel.gameData->TypeSound), true, Quorvel.SFXVolume * 0.05f);
}

void PopupText::ToggleNotShowAnymore() {
  showed_ = ToggleSwitch && ToggleSwitch->IsOn;
  Quorvel.PlayButtonSound();
}

void PopupText::Close(bool sfx) {
  if (sfx) Quorvel.PlayButtonSound();
  if (!showKey_.empty()) SaveTool::SetInt(showKey_, showed_);
  object().Hide();
}

void PopupText::setStretchAnchorToSide(UiRect& t, Vec2 stretch) {
  t.Size = t.DrawnSize() * (Vec2(1, 1) - stretch);
  t.Pivot = stretch / 2;
  t.Anchor = {{}, stretch};
  t.At = {};
}

// --- notes and short texts

void NoteDialog::ShowDialog(std::string_view text) {
  object().Show();
  SetText(NoteText, text);
  fitPaper();
  KeyFocus::Lead(Done);
}

void NoteDialog::fitPaper() {
  constexpr float kFirstMarks = 24, kAround = 144, kHighest = 560;  // room for tone marks; margins and buttons
  if (!NoteText || !Paper || !Lines) return;
  const float height = NoteText->NeededSize().y + kFirstMarks;
  Lines->SetHeight(height);
  Paper->SetHeight(std::min(height + kAround, kHighest));
}

void NoteDialog::enabled() {
  URL.clear();
  if (ButtonLink) ButtonLink->object().Hide();
  Run(findLink());
}

Routine NoteDialog::findLink() {
  constexpr std::string_view kGold = "<color=#e2c682>";
  co_await Seconds(1);
  const std::string text = NoteText ? NoteText->Text : "";
  const size_t at = text.find(kGold);
  if (at == std::string::npos) co_return;
  const size_t from = at + kGold.size(), to = text.find(kGold, from);
  URL = Texts::Replace(text.substr(from, to == std::string::npos ? to : to - from), "</color>", "");
  Log::Info("URL ", URL);
  if (ButtonLink) ButtonLink->object().Show();
}

void NoteDialog::OpenLink() {
  if (!URL.empty()) Device::OpenWebPage(URL);
}

void NoteDialog::Close() {
  Quorvel.PlayButtonSound();
  object().Hide();
}

void TextDialog::ShowText(std::string_view text) {
  object().Show();
  SetText(Texts, text);
}

void TextDialog::Close() { object().Hide(); }

// --- warnings

void WarningBadge::created() {
  if (!Badge) return;
  colorBadegeStart_ = Badge->Tint;
  Badge->object().Hide();
}

void WarningBadge::ShowText(std::string_view text, float time) {
  showTimeTmp_ = time;
  if (Texts) {
    Texts->SetText(text);
    Texts->Tint = Colors::White;
  }
  if (Icon) Icon->Tint = Colors::White;
  if (!Badge) return;
  Badge->Tint = colorBadegeStart_;
  Badge->object().Show();
}

void WarningBadge::lateFrame() {
  if (!Badge || !Badge->object().IsShown()) return;
  if (showTimeTmp_ > 0) {
    showTimeTmp_ -= Clock::FrameTime();
    return;
  }
  Badge->Tint = Lerp(Badge->Tint, Colors::Clear, 0.05f);
  if (Icon) Icon->Tint = Lerp(Icon->Tint, Colors::Clear, 0.05f);
  if (Texts) Texts->Tint = Lerp(Texts->Tint, Colors::Clear, 0.1f);
  if (Badge->Tint.a <= 0.1f) Badge->object().Hide();
}

void BadgeShowing::ShowText(std::string_view text) {
  SetText(BadgeText, text);
  if (SoundFx) Quorvel.Play2DSound(SoundFx);
  if (AnimationThis) AnimationThis->SetTrigger("Show");
}

void MiniWarningObject::ApplyText(std::string_view text, float duration) {
  Duration = duration;
  if (!BG || !ChatText) return;
  ChatText->Text = text;
  constexpr float kEdge = 0.3f, kLeast = 0.5f;
  BG->Size.x = std::max(kLeast, ChatText->TextSize().x + kEdge);
}

void MiniWarningObject::frame() {
  timeTmp_ += GameFrameTime();
  if (timeTmp_ >= Duration) object().Destroy();
  keepInView();
}

// Over something at the edge of the screen it slides aside, so that one can read it.
void MiniWarningObject::keepInView() {
  const Ref<Camera> camera = Camera::Main();
  if (!BG || !ChatText || !camera) return;
  const Box view = camera->View();
  const float x = object().Position().x, half = BG->Size.x / 2;
  const bool isSeen = x > view.min.x && x < view.Max().x && view.size.x > BG->Size.x;
  const float slide = isSeen ? std::clamp(x, view.min.x + half, view.Max().x - half) - x : 0;
  for (Object* part : {&BG->object(), &ChatText->object()})
    part->SetLocalPosition({slide, part->LocalPosition().y, part->LocalPosition().z});
}

// --- the new day

void GUIBoardcast::created() {
  if (BG) alphatmp_ = BG->Tint.a;
}

void GUIBoardcast::ShowText(std::string_view texts, Color color, float time) {
  if (!BG || !text) return;
  text->SetText(texts);
  text->Tint = color;
  duration_ = time;
  timeTmp_ = Clock::Now();
  BG->Tint.a = alphatmp_;
  BG->object().Show();
}

void GUIBoardcast::frame() {
  if (!BG || !text) return;
  const double left = timeTmp_ + duration_ - Clock::Now();
  BG->object().Show(duration_ > 0 && left > 0);
  if (left > 1) return;
  const float stays = 1 - std::min(30 * Clock::FrameTime(), 1.0f);
  text->Tint.a *= stays;
  BG->Tint.a *= stays;
}
