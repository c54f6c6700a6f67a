#include "hud/feedback/action_texts.h"

#include "core/game_data.h"
#include "core/quorvel.h"
#include "engine/base/log.h"
#include "engine/base/numbers.h"
#include "engine/time/clock.h"
#include "engine/ui/ui_place.h"
#include "hud/player_hud.h"
#include "hud/widgets/rect_transform_extensions.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"

DESCRIBE(GUIActionText, Component) { FIELDS(BG, Icon, Image, TextAction, SizeAdditive) }

DESCRIBE(GUIActionTextManager, Component) {
  FIELDS(TextInstance, TextTargetInstance, Limit, SpaceY)
  METHOD(ClearAllActionText)
  METHOD(ClearAllActionText, bool)
  METHODS(ClearActionTexts)
}

DESCRIBE(MenuFeed, Component) { FIELDS(ActionTextInstance, SpaceY, ActionTextCanvas, ActionTextsLimit) }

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
}

void GUIActionText::ResetAlpha() {
  showTime_ = 0;
  Alpha = alphaTmp_;
}

void GUIActionText::frame() {
  age();
  countHeldItems();
  write();
  followTarget();
}

// Full for all but its last second.
void GUIActionText::age() {
  if (showTime_ < LifeTime - 1)
    showTime_ += Clock::FrameTime();
  else
    Alpha -= Clock::FrameTime();
}

// A line about an item tells how many of it the player has by now; a skill is had or not.
void GUIActionText::countHeldItems() {
  const Ref<CharacterInventory> bag = Played::Inventory();
  const Ref<ItemData> item = bag ? bag->GetItemData(StackID) : nullptr;
  if (!item || item->Type == EquipType::Skill) return;
  IsItemCounter = true;
  Num = bag->GetItemNumber(StackID);
}

void GUIActionText::followTarget() {
  if (!Target || !Quorvel.HUD) return;
  AnchorTarget = Quorvel.HUD->GetWorldSpaceUIposition(Target->Position() + Offset) + AnchorOffset;
  Rect().At = Lerp(Rect().At, AnchorTarget, std::min(30 * Clock::FrameTime(), 1.0f));
}

void GUIActionText::write() {
  SetText(TextAction,
          IsItemCounter ? Str(dotted(), " <color=#737373><alpha=", AlphaTag(Alpha), ">(", Num, ")</color>") : dotted());
}

// The dots end the plain words at the front, before what is coloured.
std::string GUIActionText::dotted() const {
  size_t at = IsItemCounter ? std::string::npos : TargetText.find('<');
  if (at == std::string::npos) return TargetText + textLast_;
  if (at == 0) return TargetText;
  if (TargetText[at - 1] == ' ') --at;
  return TargetText.substr(0, at) + textLast_ + TargetText.substr(at);
}

void GUIActionText::lateFrame() {
  fitPlate();
  if (IsStacked) moveDots();
}

// The world shines through the plate, but not through the text.
void GUIActionText::fitPlate() {
  constexpr float kMostOfPlate = 0.5f;
  if (const Ref<UiGroup> whole = Get<UiGroup>()) whole->Alpha = std::clamp(Alpha, 0.0f, 1.0f);
  const bool hasIcon = Image && Image->Shown && !TargetText.empty();
  if (Icon) Icon->object().Show(hasIcon);
  if (!BG || !TextAction) return;
  BG->Tint.a = kMostOfPlate / std::max(Alpha, kMostOfPlate);
  const float iconWidth = hasIcon && Icon ? Icon->Width() : 0, edge = SizeAdditive / 2;
  const Ref<Object> feed = object().Parent();
  const float room = feed && !Target ? UiPlaces::SizeOf(*feed).x : std::numeric_limits<float>::max();
  BG->object().Need<UiRect>()->SetWidth(std::min(TextAction->NeededWidth() + iconWidth + SizeAdditive, room));
  if (const Ref<UiRect> text = TextAction->Get<UiRect>()) {
    RectTransformExtensions::SetLeft(*text, edge + iconWidth);
    RectTransformExtensions::SetRight(*text, edge);
  }
}

void GUIActionText::moveDots() {
  constexpr float kPause = 0.2f;
  constexpr size_t kMost = 3;
  timeTmp_ += Clock::FrameTime();
  if (timeTmp_ < kPause) return;
  timeTmp_ = 0;
  textLast_.resize((textLast_.size() + 1) % (kMost + 1), '.');
}

// --- a list of them

Ref<GUIActionText> ActionTextList::Find(std::string_view stackid) const {
  if (stackid.empty()) return {};
  auto found = std::ranges::find_if(Lines, [&](const auto& line) { return line && line->StackID == stackid; });
  return found == Lines.end() ? nullptr : *found;
}

bool ActionTextList::Renew(std::string_view text, std::string_view stackid, float lifeTime, bool permanent) {
  const Ref<GUIActionText> line = Find(stackid);
  if (!line) return false;
  line->TargetText = text;
  line->IsStacked = true;
  line->Permanent = permanent;
  line->Setup(text, 1, lifeTime);
  line->ResetAlpha();
  return true;
}

Ref<GUIActionText> ActionTextList::Add(const Ref<GUIActionText>& form, const Ref<Object>& canvas, std::string_view text,
                                       const Picture& icon, std::string_view stackid, float lifeTime) {
  const Ref<Object> made = form ? Object::Copy(form->object(), canvas) : nullptr;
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

void ActionTextList::Arrange(const Ref<GUIActionText>& form, float spaceY) {
  constexpr float kFaded = 0.1f, kStep = 0.2f;
  std::erase_if(Lines, [](const Ref<GUIActionText>& line) {
    if (line && line->Alpha <= kFaded) line->object().Destroy();
    return !line || line->Alpha <= kFaded;
  });
  const float step = (form && form->BG ? form->BG->object().Need<UiRect>()->Height() : 0) + spaceY;
  float below = 0, above = 0;
  int index = 0;
  for (const Ref<GUIActionText>& line : Lines) {
    line->Index = index++;
    UiRect& rect = line->Rect();
    if (line->Target) {
      line->AnchorOffset = {0, std::exchange(above, above + rect.Size.y)};
      continue;
    }
    line->AnchorTarget = {0, -std::exchange(below, below + step)};
    rect.At = Lerp(rect.At, line->AnchorTarget, kStep);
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
  const Ref<Object> canvas = Quorvel.gameData ? Quorvel.gameData->QuorvelCanvas : nullptr;
  const Ref<GUIActionText> line = lines_.Add(TextInstance, canvas ? canvas : object(), text, icon, stackid, lifeTime);
  if (!line) return;
  line->Permanent = permanent;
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

void GUIActionTextManager::ClearActionTexts() { lines_.Clear(); }

void GUIActionTextManager::ClearAllActionText(bool onlyTarget) {
  Log::Info("Clear all action text ", onlyTarget);
  for (const Ref<GUIActionText>& line : lines_.Lines)
    if (line && (!onlyTarget || line->StackID.find("_target") != std::string::npos)) line->Alpha = 0;
}

// --- the feed of the menu

void MenuFeed::AddActionText(std::string_view text, const Picture& icon, std::string_view stackid, float lifeTime) {
  if (!ActionTextInstance || !ActionTextCanvas || lines_.Renew(text, stackid, lifeTime, false)) return;
  lines_.Add(ActionTextInstance, ActionTextCanvas->object(), text, icon, stackid, lifeTime);
  lines_.KeepTo(ActionTextsLimit);
  UpdateList();
}
