#include "hud/feedback/action_texts.h"

#include "characters/body/closeness.h"
#include "characters/player/player_character.h"
#include "core/ext/panels.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "engine/base/log.h"
#include "engine/base/numbers.h"
#include "engine/objects/find.h"
#include "engine/time/clock.h"
#include "engine/ui/ui_place.h"
#include "hud/player_hud.h"
#include "hud/widgets/gauges.h"
#include "hud/widgets/rect_transform_extensions.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "npcs/ai/great_foe.h"
#include "npcs/character/chat_box.h"
#include "quests/dialog/gui_dialog.h"
#include "quests/tutorials/tutorial_pages.h"

DESCRIBE(GUIActionText, Component) { FIELDS(BG, Icon, Image, TextAction, SizeAdditive, LeastWidth) }

DESCRIBE(GUIActionTextManager, Component) {
  FIELDS(TextInstance, TextTargetInstance, FXSound, Limit, SpaceY, Column, UsualPlace, AsidePlace, TalkPlace,
         SidePlace, ClearOfPlayer)
  METHOD(ClearAllActionText)
  METHOD(ClearAllActionText, bool)
  METHODS(ClearActionTexts)
}

static constexpr int kDots = 3;

// By tenths: "#11" up to 0.1, "#99" above 0.8.
static std::string AlphaTag(float alpha) {
  const int tenths = std::clamp(Numbers::ToInt(std::ceil(alpha * 10)), 1, 9);
  return Str('#', tenths, tenths);
}

// --- one line

void GUIActionText::Setup(std::string_view text, float alpha, float lifeTime) {
  alphaTmp_ = Alpha = alpha;
  LifeTime = lifeTime;
  SetText(TextAction, text);
  textWidth_ = 0;
  write();
}

void GUIActionText::ResetAlpha() {
  showTime_ = 0;
  dotsLeft_ = kDots + 1;
  Alpha = alphaTmp_;
}

void GUIActionText::enabled() { showTime_ = 0; }

void GUIActionText::frame() {
  age();
  countHeldItems();
  const std::string alphaTag = AlphaTag(Alpha);
  if (std::exchange(alphaTag_, alphaTag) != alphaTag && IsItemCounter) changed_ = true;
  const float room = roomOfFeed();
  if (std::exchange(room_, room) != room) changed_ = true;
  if (changed_) write();
  followTarget();
}

// Full for all but its last second. Behind the black screen nobody can read it, so its time begins afterwards.
void GUIActionText::age() {
  if (Waits) return;
  if (Quorvel.HUD && Quorvel.HUD->BlackTexture && Quorvel.HUD->BlackTexture->IsActiveAndEnabled()) return;
  if (showTime_ < LifeTime - 1)
    showTime_ += Clock::FrameTime();
  else
    Alpha -= Clock::FrameTime();
}

// A line about an item tells how many of it the player has by now.
void GUIActionText::countHeldItems() {
  if (StackID.empty() || Target || !Played::Inventory()) return;
  const int held = Played::Inventory()->GetItemNumber(StackID);
  if (held == 0 || (IsItemCounter && held == Num)) return;
  IsItemCounter = changed_ = true;
  Num = held;
}

void GUIActionText::write() {
  changed_ = false;
  SetText(TextAction,
          IsItemCounter ? Str(dotted(), " <color=#737373><alpha=", alphaTag_, ">(", Num, ")</color>") : dotted());
  fitPlate();
}

// The dots end the plain words at the front, before what is coloured.
std::string GUIActionText::dotted() const {
  const std::string dots(static_cast<size_t>(dots_), '.');
  size_t at = IsItemCounter ? std::string::npos : TargetText.find('<');
  if (at == std::string::npos) return TargetText + dots;
  if (at == 0) return TargetText;
  if (TargetText[at - 1] == ' ') --at;
  return TargetText.substr(0, at) + dots + TargetText.substr(at);
}

float GUIActionText::roomOfFeed() const {
  const Ref<Object> feed = object().Parent();
  return feed ? UiPlaces::SizeOf(*feed).x : LeastWidth;
}

// It never shrinks for its dots.
void GUIActionText::fitPlate() {
  const bool hasIcon = Image && Image->Shown && !TargetText.empty();
  if (Icon) Icon->object().Show(hasIcon);
  if (!BG || !TextAction) return;
  const float iconWidth = hasIcon && Icon ? Icon->Width() : 0, edge = SizeAdditive / 2;
  textWidth_ = std::max(textWidth_, TextAction->NeededWidth());
  BG->SetWidth(std::min(std::max(textWidth_ + iconWidth + SizeAdditive, LeastWidth), roomOfFeed()));
  if (const Ref<UiRect> text = TextAction->Get<UiRect>()) {
    RectTransformExtensions::SetLeft(*text, edge + iconWidth);
    RectTransformExtensions::SetRight(*text, edge);
  }
  fitHeight();
}

// What is a little too long is written smaller; a second line makes the whole row higher.
void GUIActionText::fitHeight() {
  constexpr float kSmaller = 0.8f;
  if (!TextAction->Wrap) return;
  if (usualHeight_ == 0) usualHeight_ = Rect().Size.y;
  const bool hasTwoLines = TextAction->NeededWidth() * kSmaller > UiPlaces::SizeOf(TextAction->object()).x;
  Rect().SetHeight(usualHeight_ + (hasTwoLines ? TextAction->LineHeight : 0));
}

void GUIActionText::followTarget() {
  if (!Target || !Quorvel.HUD) return;
  UiRect& rect = Rect();
  AnchorOffset = {0, rect.Size.y * static_cast<float>(Index)};
  AnchorTarget = Quorvel.HUD->GetWorldSpaceUIposition(Target->Position() + Offset) + AnchorOffset;
  rect.At = Lerp(rect.At, AnchorTarget, 30 * Clock::FrameTime());
  Waits = ChatBox::MustBeReadAt(PlayerHUD::Behind(rect));
  HasRoom = !Waits;
}

void GUIActionText::lateFrame() {
  if (const Ref<UiGroup> whole = Get<UiGroup>()) whole->Alpha = HasRoom ? std::clamp(Alpha, 0.0f, 1.0f) : 0;
  if (IsStacked) moveDots();
}

void GUIActionText::moveDots() {
  constexpr float kPause = 0.2f;
  timeTmp_ += Clock::FrameTime();
  if (dotsLeft_ <= 0 || timeTmp_ < kPause) return;
  timeTmp_ = 0;
  dots_ = --dotsLeft_ == 0 ? 0 : kDots + 1 - dotsLeft_;
  changed_ = true;
}

// --- a list of them

Ref<GUIActionText> ActionTextList::Find(std::string_view stackid) const {
  if (stackid.empty()) return {};
  auto found = std::ranges::find_if(Lines, [&](const auto& line) { return line && line->StackID == stackid; });
  return found == Lines.end() ? Ref<GUIActionText>() : *found;
}

bool ActionTextList::Renew(std::string_view text, std::string_view stackid, float lifeTime, bool permanent) {
  const Ref<GUIActionText> line = Find(stackid);
  if (!line) return false;
  line->TargetText = text;
  line->IsStacked = true;
  line->Permanent = permanent;
  line->Setup(text, 1, lifeTime);
  line->ResetAlpha();
  newest_ = line;
  return true;
}

Ref<GUIActionText> ActionTextList::Add(const Ref<GUIActionText>& form, const Ref<Object>& canvas, std::string_view text,
                                       const Picture& icon, std::string_view stackid, float lifeTime) {
  const Ref<Object> made = form ? Object::Copy(form->object(), canvas) : Ref<Object>();
  if (!made) return {};
  const Ref<GUIActionText> line = made->Get<GUIActionText>();
  line->StackID = stackid;
  line->TargetText = text;
  if (line->Image) line->Image->Shown = icon;
  line->Setup(text, 1, lifeTime);
  Lines.push_back(line);
  return line;
}

void ActionTextList::KeepTo(int limit) {
  if (static_cast<int>(Lines.size()) <= limit) return;
  const auto newest = std::prev(Lines.end());  // it stays, even if all before it are permanent
  const auto oldest = std::find_if(Lines.begin(), newest, [](const auto& line) { return line && !line->Permanent; });
  if (oldest != newest) (*oldest)->Alpha = 0;
}

void ActionTextList::Arrange(const Ref<GUIActionText>& form, float spaceY, int mostRows, bool onlyNewest) {
  constexpr float kFaded = 0.1f, kStep = 0.2f;
  constexpr int kWaiting = 4;
  std::erase_if(Lines, [](const Ref<GUIActionText>& line) {
    if (line && line->Alpha <= kFaded) line->object().Destroy();
    return !line || line->Alpha <= kFaded;
  });
  const float usual = (form && form->BG ? form->BG->Height() : 0) + spaceY;
  const auto heightOf = [&](const GUIActionText& line) {
    return std::max(usual, (line.BG ? line.BG->Height() : 0) + spaceY);
  };
  std::vector<Ref<GUIActionText>> column;
  int above = 0;
  for (const Ref<GUIActionText>& line : Lines) {
    if (line->Target)
      line->Index = above++;
    else
      column.push_back(line);
  }
  const int rows = static_cast<int>(column.size());
  int firstSeen = std::max(0, rows - 1);
  float room = usual * static_cast<float>(mostRows) + 1;
  for (int row = rows; --row >= 0 && (room -= heightOf(*column[static_cast<size_t>(row)])) >= 0;) firstSeen = row;

  float down = 0;
  for (int row = 0; row < rows; ++row) {
    const Ref<GUIActionText>& line = column[static_cast<size_t>(row)];
    const Vec2 place = line->AnchorTarget = {0, -down};
    if (row >= firstSeen) down += heightOf(*line);
    UiRect& rect = line->Rect();
    if (line->Index < 0) newest_ = line;
    rect.At = onlyNewest ? Vec2() : line->Index < 0 ? place : Lerp(rect.At, place, kStep);
    line->HasRoom = onlyNewest ? line == newest_ : row >= firstSeen;
    line->Waits = !onlyNewest && row < firstSeen && row >= firstSeen - kWaiting;
    line->Index = row;
  }
}

void ActionTextList::Clear() {
  for (const Ref<GUIActionText>& line : Lines)
    if (line) line->object().Destroy();
  Lines.clear();
}

// --- the feed of the game

void GUIActionTextManager::AddActionText(std::string_view text, const Picture& icon, std::string_view stackid,
                                         float lifeTime, bool permanent) {
  if (lines_.Renew(text, stackid, lifeTime, permanent)) return;
  const Ref<Object> canvas = Quorvel.gameData ? Quorvel.gameData->QuorvelCanvas : Ref<Object>();
  const Ref<GUIActionText> line = lines_.Add(TextInstance, canvas ? canvas : object(), text, icon, stackid, lifeTime);
  if (!line) return;
  line->Permanent = permanent;
  Quorvel.Play2DSound(FXSound);
  lines_.KeepTo(Limit);
  arrange();
}

void GUIActionTextManager::AddActionItemAddedTarget(Ref<ItemData> item, int num, Ref<Object> target, Vec3 offset,
                                                    float lifeTime, bool textAction) {
  if (!item || !textAction) return;
  const std::string id = item->ItemKey + "_target";
  Ref<GUIActionText> line = lines_.Find(id);
  if (line) {
    line->Num += num;
    line->TargetText = Str("x", line->Num);
    line->Setup("", 1, lifeTime);
    line->ResetAlpha();
    return;
  }
  line = lines_.Add(TextTargetInstance, object(), Str("x", num), item->Icon, id, lifeTime);
  if (!line) return;
  line->Num = num;
  line->Target = target;
  line->Offset = offset;
  if (Quorvel.HUD && target) line->Rect().At = Quorvel.HUD->GetWorldSpaceUIposition(target->Position() + offset);
  lines_.KeepTo(Limit);
  arrange();
}

void GUIActionTextManager::End(std::string_view stackid) {
  if (const Ref<GUIActionText> line = lines_.Find(stackid)) line->Alpha = 0;
}

void GUIActionTextManager::ClearActionTexts() { lines_.Clear(); }

void GUIActionTextManager::ClearAllActionText(bool onlyTarget) {
  Log::Info("Clear all action text ", onlyTarget);
  for (const Ref<GUIActionText>& line : lines_.Lines)
    if (line && (!onlyTarget || line->StackID.find("_target") != std::string::npos)) line->Alpha = 0;
}

// A talk leaves the top of the screen free; every other window needs it.
static bool isWindowInTheWay() {
  const Ref<PlayerHUD> hud = Quorvel.HUD;
  return hud && !IsOpen(hud->Dialog) &&
         (hud->IsDialogOpenned() || hud->IsDrawOptions || IsOpen(hud->calendar) || IsShown(hud->NPCDetail));
}

// The lesson that is up takes their usual place, and right below it stands the sign over the player's head.
static bool isLessonInSight() {
  const Ref<TutorialShowPages> lessons = Quorvel.HUD ? Quorvel.HUD->MobileTutorial : nullptr;
  return lessons && std::ranges::any_of(lessons->PagesList, [](const auto& lesson) { return IsShown(lesson.page); });
}

void GUIActionTextManager::arrange() {
  const bool isAside = AsidePlace && isWindowInTheWay();
  const bool isTalk = TalkPlace && Quorvel.HUD && IsOpen(Quorvel.HUD->Dialog);
  const Ref<PlayerCharacter> player = Quorvel.Player();
  const bool isFight = player && (IsInFight(*player) || IsGreatFoeAbout());
  const bool isAtOneSide = SidePlace && !isTalk && (isFight || isLessonInSight());
  const Ref<UiRect> place = isAside ? AsidePlace : isTalk ? TalkPlace : isAtOneSide ? SidePlace : UsualPlace;
  if (Column && place) moveTo(*place);
  if (!isAside) countRows(isTalk ? Quorvel.HUD->Dialog->HeaderBadge : nullptr);
  if (isAtOneSide && !isAside) rows_ = std::min(rows_, 2);
  lines_.Arrange(TextInstance, SpaceY, rows_, isAside);
}

void GUIActionTextManager::moveTo(const UiRect& place) {
  const float size = place.object().Scale().x;
  Column->object().SetScale(size);
  Column->Anchor = place.Anchor;
  Column->Pivot = place.Pivot;
  Column->At = {place.At.x, place.At.y * size};
  Column->Size.x = place.Size.x;
}

// As many as end above what is below them: a talk, or else the player with what can be touched there. A jump changes
// nothing.
void GUIActionTextManager::countRows(const Ref<UiRect>& talk) {
  constexpr int kMost = 4;
  const Ref<PlayerCharacter> player = Quorvel.Player();
  const Ref<UiRect> lines = Quorvel.HUD ? Quorvel.HUD->ActionCanvas : nullptr;  // lower while achievements show
  if (!Column || !lines || !TextInstance || !TextInstance->BG || !player || !player->IsGround) return;
  const float low = talk ? talk->CanvasBox().Max().y
                         : Quorvel.HUD->GetWorldSpaceUIposition(player->object().Position() + Vec3(0, ClearOfPlayer)).y;
  const float row = (TextInstance->BG->Height() + SpaceY) * Column->object().Scale().y;
  rows_ = std::clamp(Numbers::ToInt((lines->CanvasBox().Max().y - low) / row), 1, kMost);
}

void GUIActionTextManager::lateFrame() {
  if (!lines_.Lines.empty()) arrange();
}
