#include <algorithm>

#include "core/ext/ext.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "engine/base/texts.h"
#include "engine/data/scenes.h"
#include "engine/objects/find.h"
#include "engine/time/clock.h"
#include "engine/ui/controls.h"
#include "engine/ui/graphics.h"
#include "engine/ui/key_focus.h"
#include "hud/feedback/action_texts.h"
#include "hud/feedback/notices.h"
#include "hud/panels/gui_pop_up.h"
#include "hud/player_hud.h"

// What the game tells and asks the player.

namespace {
void tint(const Ref<Object>& button, Color color) {
  if (Ref<Image> image = button ? button->Get<Image>() : nullptr) image->Tint = color;
  if (Ref<Label> words = button ? button->GetBelow<Label>() : nullptr)
    words->Tint = *Color::Parse(Facade::IsBright(color) ? "#3A2A2A" : "#FFF3DC");
}

GUIActionTextManager* feed() { return Quorvel.HUD ? Quorvel.HUD->ActionText.get() : nullptr; }
}  // namespace

void Facade::Asking(std::string_view text, Action callback1, std::string_view btText1, Color btColor1, Action callback2,
                    std::string_view btText2, Color btColor2, Action callback3, std::string_view btText3, Color,
                    const Picture& icon) {
  if (!gameData || !gameData->QuorvelAskingPopup) return;
  GUIPopUp& popup = *gameData->QuorvelAskingPopup;
  if (popup.ButtonOption3) popup.ButtonOption3->object().Show(popup.ButtonOption3->Usable = bool(callback3));
  popup.callBack1Tmp = std::move(callback1);
  popup.callBack2Tmp = std::move(callback2);
  popup.callBack3Tmp = std::move(callback3);
  popup.Ask = true;
  popup.SetHeader(Texts::Trim(text));
  SetText(popup.ButtonText1, btText1);
  SetText(popup.ButtonText2, btText2);
  SetText(popup.ButtonText3, btText3);
  tint(popup.ButtonOk, btColor1);
  tint(popup.ButtonCancel, btColor2);
  if (popup.AskingIcon && icon) {
    popup.AskingIcon->Shown = icon;
    popup.AskingIcon->object().Show();
  }
  popup.object().Show();
  KeyFocus::Surprise(0.5f);  // the second of two quick presses would answer it unread
}

void Facade::JustTellDialog(std::string_view text, std::string_view header, std::string_view key, float t,
                            bool always) {
  if (!gameData || !gameData->JustTellPopup) return;
  if (t != 0) return gameData->JustTellDialogDelay(text, header, key, t);
  Log::Info("Just <color=yellow>directly</color> tell");
  gameData->JustTellPopup->StartPop(text, header, PopupText::kUsualSize, key);
  gameData->JustTellPopup->Always = always;
}

void Facade::WarningBadge(std::string_view text, float time) {
  if (gameData && gameData->WarningBadge) gameData->WarningBadge->ShowText(text, time);
}

void Facade::CloseWarningBadge() {
  if (gameData && gameData->WarningBadge) gameData->WarningBadge->Close();
}

void Facade::AddActionText(std::string_view text, const Picture& icon, std::string_view stackID, float lifeTime,
                           bool permanence) {
  if (Scenes::Current() == "menu") {
    if (Ref<MenuFeed> menu = Find::First<MenuFeed>()) menu->AddActionText(text, icon, stackID, lifeTime);
  } else if (GUIActionTextManager* lines = feed()) {
    lines->AddActionText(text, icon, stackID, lifeTime, permanence);
  }
}

// The line always stands at the same height and for the same time, whatever its callers wish.
void Facade::AddActionTextTarget(Ref<ItemData> item, int num, Ref<Object> target, Vec3, float, bool textAction) {
  if (GUIActionTextManager* lines = feed())
    lines->AddActionItemAddedTarget(item, num, target, Vec3(0, 1.5f), 3, textAction);
}

void Facade::ClearActionTexts() {
  Ref<MenuFeed> menu = Find::First<MenuFeed>();
  if (!menu) return;
  menu->ClearMenuActionTexts();
  if (GUIActionTextManager* lines = feed()) lines->ClearActionTexts();
}

void Facade::AddMiniWarning(std::string_view text, std::string_view id, Vec3 position, float duration, bool direct) {
  constexpr double kPause = 3;  // seconds, so that warnings don't pile up
  if (!direct && timeSpawnedWarning != 0 && Clock::Now() < timeSpawnedWarning + kPause) return;
  Log::Info("Warning! <color=yellow>", id, "</color>");
  if (!gameData || std::ranges::find(gameData->WarningTexts, id, &MiniWarning::ID) != gameData->WarningTexts.end())
    return;
  MiniWarning warning{.WarningDialog = {}, .Text = std::string(text), .ID = std::string(id)};
  if (gameData->WarningObject)
    if (Ref<Object> bubble = Object::Copy(gameData->WarningObject->object(), position)) {
      warning.WarningDialog = bubble->Get<MiniWarningObject>();
      warning.WarningDialog->ApplyText(text, duration);
    }
  gameData->WarningTexts.push_back(std::move(warning));
  timeSpawnedWarning = static_cast<float>(Clock::Now());
}

void Facade::StartWaiting(Color color, std::string_view id, bool clickable) {
  if (!gameData) return;
  if (gameData->BlockerClick) gameData->BlockerClick->CatchesTouches = !clickable;
  Ext::AddOnce(gameData->PreloadID, id);
  if (!gameData->WaitingIcon) return;
  gameData->WaitingIcon->PreloadColor = color;
  gameData->WaitingIcon->object().Show();
}

void Facade::StopWaiting(std::string_view id) {
  if (!gameData) return;
  std::erase_if(gameData->PreloadID,
                [&](const std::string& held) { return id == "all" ? held != "loadingscene" : held == id; });
  if (!gameData->PreloadID.empty()) return;
  if (gameData->WaitingIcon) gameData->WaitingIcon->object().Hide();
  if (gameData->BlockerClick) gameData->BlockerClick->CatchesTouches = false;  // it may stand beside the icon
}

void Facade::ShowText(std::string_view text) {
  if (!HeaderBadge) HeaderBadge = Find::First<BadgeShowing>();
  if (HeaderBadge)
    HeaderBadge->ShowText(text);
  else
    Log::Info("HeaderBadge is <color=red>Null</color>");
}

void Facade::Log(std::string_view text, bool replace) {
  if (HUD) HUD->AddLog(text, replace);
}

void Facade::StartBlackFade(float time) {
  if (HUD) HUD->StartBlackFade(time);
}

void Facade::StartPreload() {
  IsLoadingScene = true;
  if (gameData) Show(gameData->FirstPreload);
}

void Facade::EndPreload() {
  if (gameData) Show(gameData->FirstPreload, false);
}
