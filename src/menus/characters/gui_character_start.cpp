#include "menus/characters/gui_character_start.h"

#include <algorithm>

#include "characters/looks/player_appearance.h"
#include "core/behaviours/timed.h"
#include "core/ext/ext.h"
#include "core/ext/waiting.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "core/travel/scene_loader.h"
#include "engine/base/chance.h"
#include "engine/drawing/particles.h"
#include "engine/objects/find.h"
#include "engine/physics/body.h"
#include "engine/time/clock.h"
#include "items/inventory/character_inventory.h"
#include "menus/characters/character_previews.h"
#include "menus/characters/frame_drawing.h"
#include "menus/gui_mainmenu.h"
#include "persistence/game_save.h"
#include "persistence/online/game_services.h"
#include "quests/achievements/achievement_system.h"
#include "quests/tutorials/tutorial_pages.h"

DESCRIBE(GUICharacterStart, Component) {
  FIELDS(Previewer, Card, CharacterInfoTab, CharacterInfo, BTcreate, BTcreate2, BTremove, BTNextChar, BTPrevChar,
         RemovePopup, CharacterName, CharacterLevel, BTplay, ButtonStart, TimeText, PlayTimeText, tuto, FXMaxLevel,
         ShowType, SmokeSpawn, AdvancedIcon, AdvancedFX, WarningStarting, SaveDisc, SaveDiscParrent, ToggleBackHome,
         CharacterPreviewerForRemove, DelayButton, FrameDraw)
  METHODS(StartGame, ChangeLoad, Remove, ResetGame, BackHome, MustShowNewIndex)
}

static constexpr const char* kWinFlags[] = {"WinnerBrutality", "WinnerBrutalityFinal", "FlagSimple", "AdvancedFlag",
                                            "WinnerAdvancedFinal"};
void HideWinFlags() {
  for (const char* flag : kWinFlags) Show(Find::Named(flag), false);
}

static std::string playTime(float seconds) {
  if (seconds <= 0) return "";
  const int64_t whole = Numbers::ToInt64(seconds);
  return Str(Numbers::Padded(whole / 3600, 2), ":", Numbers::Padded(whole / 60 % 60, 2), ":",
             Numbers::Padded(whole % 60, 2));
}

const CharacterSet* GUICharacterStart::Shown() const {
  const bool valid = indexPreview >= 0 && indexPreview < static_cast<int>(CharacterList.size());
  return valid ? &CharacterList[static_cast<size_t>(indexPreview)] : nullptr;
}
Ref<Object> GUICharacterStart::figure() const { return Previewer ? Ref<Object>(Previewer->object()) : nullptr; }

// --- coming and going

void GUICharacterStart::enabled() {
  backHome = false;
  SetText(TimeText, "");
  Show(CharacterInfoTab, false);
  Show(BTcreate2, false);
  Show(CharacterInfo, false);
  Show(WarningStarting, false);
  showCardAtOnce();
  Run(reloadSoon());
  SetBackHome();
  if (Quorvel.Services && Quorvel.Services->IsSignedIn) Quorvel.Services->GetPermadeath();
}

// The figure, and what it is best at, follow a moment later.
void GUICharacterStart::showCardAtOnce() {
  const std::vector<CharacterSet> all =
      Quorvel.character ? Quorvel.character->GetPlayers() : std::vector<CharacterSet>();
  const bool hasAnybody = !all.empty();
  Show(Card, hasAnybody);
  Show(BTcreate, hasAnybody);
  Show(BTremove, hasAnybody);
  if (Created && hasAnybody) describe(all.back());
}

void GUICharacterStart::started() {
  if (Ref<GUIMainmenu> menu = object().GetUpward<GUIMainmenu>(); menu && !RemovePopup) RemovePopup = menu->AskingPopup;
  if (const auto lessons = Find::AllWithHidden<TutorialShowPages>(); !tuto && !lessons.empty()) tuto = lessons.front();
  if (Previewer) inventory = Previewer->Get<CharacterInventory>();
  indexPreview = SaveTool::GetInt("CHARINDEX");
  Reload();
}

Routine GUICharacterStart::reloadSoon() {
  Waiting waiting("starter");
  co_await Seconds(0.5f);
  Reload();
  Created = false;
}

void GUICharacterStart::disabled() {
  removeDiscs();
  starting_ = false;  // the start ended with the page
}

void GUICharacterStart::frame() {
  const bool isSeen = figure() && figure()->IsActive();
  if (!isSeen) {
    removeDiscs();
    if (AdvancedFX) AdvancedFX->Stop();
  } else if (seeUIDTmp != seePlayerUID) {
    dropDiscs(seePlayerUID);
  }
  if (!isSeen || (CharacterPreviewerForRemove && !CharacterPreviewerForRemove->IsActive())) ResetTimeColor();
  fadeInPlayTime();
}

void GUICharacterStart::ResetTimeColor() {
  if (PlayTimeText) PlayTimeText->Tint.a = 0;
}
void GUICharacterStart::fadeInPlayTime() {
  if (PlayTimeText)
    PlayTimeText->Tint = Lerp(PlayTimeText->Tint, PlayTimeText->Tint.WithAlpha(0.8f), Clock::FrameTime());
}

// --- the list

void GUICharacterStart::Reload() {
  Show(CharacterInfoTab, false);
  if (FrameDraw) FrameDraw->ResetNull();
  if (Quorvel.character) CharacterList = Quorvel.character->GetPlayers();
  seePlayerUID = "UID";
  GamePassed = -1;
  if (std::exchange(removing_, false)) {
    indexPreview = static_cast<int>(Ext::ReadList(SaveTool::GetString("CHAR")).size()) - 1;
    SaveTool::SetInt("CHARINDEX", indexPreview);
    ResetTimeColor();
  }
  Previewing();
  Show(BTremove, !CharacterList.empty());
  Show(CharacterInfo);
  Quorvel.StopWaiting("all");
}

void GUICharacterStart::ChangeLoad(int dir) {
  if (starting_) return;  // the chosen one would begin by the rules of the next
  if (FrameDraw) FrameDraw->ResetNull();
  const int count = static_cast<int>(CharacterList.size());
  if (count > 0) indexPreview = (indexPreview + dir + count) % count;
  GamePassed = -1;
  Quorvel.PlayButtonSound();
  Previewing();
  Run(turnPage());
}

// The next one steps in after a moment.
Routine GUICharacterStart::turnPage() {
  Waiting waiting("preview");
  Show(figure(), false);
  co_await Seconds(0.5f);
  Show(figure(), !CharacterList.empty());
}

void GUICharacterStart::SaveLatestPreviewIndex() { SaveTool::SetInt("CHARINDEX", indexPreview); }

void GUICharacterStart::OnCreateCharacter() {
  if (Quorvel.character) {
    Quorvel.character->StartPoint = 10;
    Quorvel.character->STR = Quorvel.character->INT = Quorvel.character->AGI = 0;
  }
  SetText(PlayTimeText, "");
}

void GUICharacterStart::MustShowNewIndex() { Run(ShowNewIndex()); }

Routine GUICharacterStart::ShowNewIndex() {
  const int newest = static_cast<int>(CharacterList.size());
  co_await Seconds(0.5f);
  indexPreview = newest;
  Previewing();
}

// --- the one that is shown

void GUICharacterStart::Previewing() {
  Show(FXMaxLevel, false);
  if (!Previewer) return;
  if (indexPreview < 0) indexPreview = static_cast<int>(CharacterList.size()) - 1;
  if (indexPreview >= static_cast<int>(CharacterList.size())) indexPreview = 0;
  Show(Find::Named("Button(Winner)"), false);
  if (const CharacterSet* shown = Shown())
    previewCharacter(*shown);
  else
    previewNobody();
  if (const Ref<FlagEnd> flag = Previewer->Get<FlagEnd>()) flag->ShowJob();
  loaded = false;
  defaultBackHome(seePlayerUID);
  Quorvel.GameMode = Previewer->GameMode;
  Previewer->BrutalOn(CharacterManager::GameModeOf(seePlayerUID) > 0);
}

void GUICharacterStart::previewNobody() {
  Show(Card, false);
  Show(CharacterInfoTab, false);
  Show(BTcreate2);
  Show(BTcreate, false);
  Show(BTNextChar, false);
  Show(BTPrevChar, false);
  Show(figure(), false);
  if (DelayButton) DelayButton->Refresh();
}

void GUICharacterStart::previewCharacter(const CharacterSet& shown) {
  const std::string& uid = shown.UID;
  Show(Card);
  Show(figure());
  showFlags(uid);
  if (Quorvel.character) Quorvel.character->SelectPlayer(uid);
  if (DelayButton) DelayButton->Refresh();
  Show(BTNextChar, indexPreview < static_cast<int>(CharacterList.size()) - 1);
  Show(BTPrevChar, indexPreview > 0);
  if (FrameDraw) FrameDraw->ApplyDrawScene(SaveTool::GetString(uid + "_PLAYERMAP"));
  Previewer->GameMode = shown.GameMode;
  Previewer->ApplyGameMode();
  Show(AdvancedIcon, shown.GameMode > 1);
  Previewer->SetAppear(shown.APPEARANCE, uid);
  Previewer->ApplyAppear(true);
  describe(shown);
  Show(FXMaxLevel, shown.LEVEL >= Quorvel.MaxLevel && figure()->IsActive());
  Show(BTcreate2, false);
  Show(BTcreate);
  dressFigure(uid);
  if (Created)
    Run(showInfoTabSoon());
  else
    Show(CharacterInfoTab);
}

Routine GUICharacterStart::showInfoTabSoon() {
  co_await Seconds(1);
  Show(CharacterInfoTab);
}

// What this character has finished, in each of the three modes.
void GUICharacterStart::showFlags(const std::string& uid) {
  const int counts[] = {SaveTool::GetInt(uid + "_COMPLETED_SIMPLE"), SaveTool::GetInt(uid + "_COMPLETED"),
                        SaveTool::GetInt(uid + "_COMPLETED2")};
  if (SaveTool::GetInt(uid + "_JobIndex") == 0 && counts[1] > 0) Achieve("ACHIEVEMENT_1_25");
  if (GamePassed != -1) return;
  HideWinFlags();
  for (int mode = 0; mode < 3; ++mode) {
    if (counts[mode] <= 0) continue;
    GamePassed = Previewer->LevelReached = counts[mode];
    Previewer->PassedLevel(counts[mode], mode);
  }
}

void GUICharacterStart::describe(const CharacterSet& shown) {
  const std::string time = playTime(SaveTool::GetFloat(shown.UID + "_TIME"));
  SetText(TimeText, time);
  SetText(PlayTimeText, time);
  const std::string level =
      shown.LEVEL > 0 ? Str("<color=#292d10>.</color><color=yellow>", shown.LEVEL, "</color>") : "";
  SetText(CharacterName, shown.NAME + level);
  if (ShowType) ShowType->Set = shown;
}

// The figure wears what the character wears.
void GUICharacterStart::dressFigure(const std::string& uid) {
  if (inventory) inventory->ApplyUID(uid);
  if (std::exchange(seePlayerUID, uid) == uid) return;
  GamePassed = -1;
  if (!inventory) return;
  inventory->Clear();
  if (Quorvel.save) Quorvel.save->LoadInventory(inventory);
}

// Whoever has never played begins at home.
void GUICharacterStart::defaultBackHome(const std::string& uid) {
  const std::string staying = SaveTool::GetString("StayingScene_" + uid);
  if (Quorvel.sceneLoader) Quorvel.sceneLoader->StayingScene = staying;
  if (std::exchange(loaded, true)) return;
  Quorvel.IsNewPlayer = staying.empty();
  SetBackHome(staying.empty());
}

// --- small discs: how often this save was copied from another device

void GUICharacterStart::removeDiscs() {
  if (SaveDiscParrent) SaveDiscParrent->DestroyChildren();
  seeUIDTmp.clear();
}

void GUICharacterStart::dropDiscs(const std::string& uid) {
  removeDiscs();
  seeUIDTmp = uid;
  if (!SaveDisc || !SaveDiscParrent) return;
  constexpr int kMost = 50;  // more would only bury the figure
  for (int i = std::min(kMost, SaveTool::GetInt(uid + "_CHAR_COPY_COUNT")); i > 0; --i) {
    Ref<Object> disc = Object::Copy(SaveDisc, SaveDiscParrent);
    if (!disc) return;
    disc->SetLocalPosition({Chance::Real(-0.1f, 0.1f), Chance::Real(-0.1f, 0.1f), 0});
    disc->SetLocalRotation(static_cast<float>(Chance::Whole(-365, 360)));
    const float shade = Chance::Real(0.5f, 1);
    if (Ref<Sprite> sprite = disc->Get<Sprite>()) sprite->Tint = {shade, std::min(1.0f, 1.2f * shade), shade};
    if (Ref<Body> body = disc->Get<Body>()) body->Push({Chance::Real(0, 3.5f), Chance::Real(1, 2)});
  }
}
