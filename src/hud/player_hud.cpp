#include "hud/player_hud.h"

#include "characters/player/player_character.h"
#include "core/ext/panels.h"
#include "core/game_data.h"
#include "core/map/mini_map.h"
#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "engine/objects/find.h"
#include "engine/ui/controls.h"
#include "engine/ui/hit_test.h"
#include "hud/feedback/notices.h"
#include "hud/feedback/quest_notification.h"
#include "hud/feedback/skill_buff_display.h"
#include "hud/panels/hud_window.h"
#include "hud/widgets/gui_tool_tip.h"
#include "items/screens/gui_item.h"
#include "quests/achievements/achievement_system.h"
#include "quests/dialog/gui_dialog.h"
#include "quests/screens/daily_reward.h"
#include "quests/story/story_line.h"
#include "skills/jobs/merchant/investing/gui_invester.h"
#include "world/interaction/icon_row.h"
#include "world/interaction/interactive_trigger.h"
#include "world/interaction/option_menu.h"

DESCRIBE(PlayerHUD, Component) {
  FIELDS(ActionText, Boardcast, inventory1, inventory2, itemDetail, characterStatus, crafter, HairShop, PopUp,
         tradeNumDialog, askingDialog, Dialog, equip, shortcuts, FishingGUI, FishingGui, calendar, MiniMap, WarpLoad,
         Interactives, NPCLists, NPCdetail, Options, guiSleep, QuestLoader, RelationshipLoader, Nortification)
  FIELDS(UpgradeGUI, InvesterSkillDialog, UpgradeItemGUI, UpgradeItemMerchant, InGameSetting, SellingDialog, DayReward,
         BuilderBoat, CompletedThings, Note, TextDialog, MobileTutorial, SetNamePanel, BuffNoti, StatusAdder,
         CraftingNotification, SkillBuffs, Scaner, PreviewCam)
  FIELDS(LoaderBar, HappynessBar, HappynessBarOuter, MyWeightBar, ExpBar, JobBar, HPBar, EnergyBar, HungryBar,
         InfectedBar1, InfectedBar2, TextCenter, Log, JobText, LevelText, LevelNumber, LevelNameText, JobPointText,
         LevelFirstText, PercentText, PercentJobText, MainMoneyText, CurrentUsedNum, CurrentUsedDetail, CurrentAmmoText,
         NotificationNumber, DPSText, GameVersion, FPSText)
  FIELDS(BlackTexture, DeadGrayScale, IconNPCBig, HittedSprite, HealSprite, RecentlyUsedImage, CurrentUsedImage, Canvas,
         ActionCanvas, NotificationScreenCanvas, ActionButtonsComponent, LevelUpBT, JobLevelUpBT, IconGold, JoyStick,
         ButtonHit, ButtonJump, SellingButton)
  FIELDS(Ways, Inventory, MiniDetai, NoPreview, PreviewCharacter, NPCDialogObject, NPCDetail, TopBar, MainInterface,
         DiedDialog, TouchController, PausedGraphicL, PausedGraphicR, UpgradeTool, NotificationQuest, EquipPreview,
         BlackEnd, CheatElements, HpTargetCanvas, DebugCanvas, HpTargetInstance, Fading)
  FIELDS(CallingButton, FavoriteIcon, BuyFavorite, CanBuyFavoriteIcon, CanBuyFavoriteSign, Selector, SoundHay,
         FreeItems, InGameConsole)
  METHODS(DisableAll, CloseAll, CloseButton, NPCCloseAll, StoryCloseAll, RemoveShowed, CloseItemDetail, CloseNote,
          ReCallAction, SetLastActive, ClearInspected, ClearOptionGUI, OnChangeScene, OnLevelWasLoadedHUD, OnEnterGame,
          FirstStart)
  METHODS(BackToFocusPlayer, HideJoyStick, Fade, BeginFade, StartBlack, StartBlackFade, ShowLoaderBar, ResetBigIcon,
          ShowMiniText, ShowNote, JoySetSelected, RemoveJoySelected, OptionSetSelected, SitRest, Hay)
  METHOD(OnFocusObject, Ref<Object>)
  METHODS(OpenPlayerInventory, OpenLevelUp, OpenJobLevelUp, ClosePlayerInventory, ClosePreview, OpenQuestList,
          OpenRelationList, OpenMap, OpenSetting, OpenAchievement, OpenCalendar, OpenNPCList, OpenNPC,
          ActiveCompletedThings)

  // about things and people
  METHODS(GetObjectOption, OpenChestInventory, OpenNPCInventory, OpenGive, OpenGiveNPC, GiveItem, GetNPCDetail)
  METHODS(OpenCraft, OpenCraftObject, OpenRepair, OpenUpgradeTool, SetupShop, OpenShopSelling, CloseShopSelling)
  METHODS(OpenNPCDialogByNPC, OpenDialog, GoToPage, NextDialog)

  // for developers
  METHODS(OpenConsole, OpenCheat, ShowDebugObj, AddingFreeItemForBearAndJay)

  // the wished-for item and the horse
  METHODS(RemoveFavoriteThing, SeeDetailFavorited, BuyFavoriteThing, CallHorse)

  // the ends of a day
  METHODS(SleepBed, Sleep, SleepOldHome, Respawn, BackToMainMenu)
}

// --- life

void PlayerHUD::started() {
  if (LevelUpBT) LevelUpBT->object().Hide();
  if (JobLevelUpBT) JobLevelUpBT->object().Hide();
  if (MiniMap) MiniMap->KnowPlaces();
  Quorvel.HUD = *this;
  object().SetLasting();
  if (Quorvel.gameData && !Quorvel.gameData->QuorvelCanvas && ActionCanvas)
    Quorvel.gameData->QuorvelCanvas = ActionCanvas->object();
}

void PlayerHUD::enabled() {
  if (MiniMap) MiniMap->resetTimeClosed();
  Quorvel.PauseSider = PauseSide::Right;
  IsReady = true;
  restoreFavorite();
}

void PlayerHUD::disabled() {
  Show(NPCDialogObject, false);
  RemoveFavoriteThing(false);
}

void PlayerHUD::OnChangeScene() {
  SetText(TextCenter, "");
  if (SkillBuffs) SkillBuffs->ClearAll();
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (CheckedDailyReward || !player || player->Status.JobIndex == 0 || !DayReward) return;
  DayReward->OnFirstStartGame();
  CheckedDailyReward = true;
}

void PlayerHUD::OnEnterGame() {
  if (InvesterSkillDialog) InvesterSkillDialog->OnEnterGame();
}

void PlayerHUD::FirstStart() {
  if (Nortification) Nortification->ClearAllNotification();
  object().SendUpward("OnFirstStartGame");
  startGameFirst_ = true;
  if (DayReward) DayReward->OnFirstStartGame();
  lastActive.clear();
  if (Quorvel.gameData) Quorvel.gameData->CurrentAction.clear();
}

// --- closing

// Back to play. It runs at any moment, from anywhere, also twice.
void PlayerHUD::CloseAll() {
  if (Scaner) Scaner->ResetScaner();
  if (Quorvel.gameData) HudWindow::CloseAll(Quorvel.gameData->object());
  Quorvel.PauseSider = PauseSide::Right;
  Quorvel.ResetAllTimeAsking();
  Quorvel.IsClickToShowOption = Quorvel.IsCustomCursor = IsShowOption = false;
  if (Quorvel.ToolTipObj) Quorvel.ToolTipObj->DisableToolTip();
  Quorvel.OnMouseExit = true;
  Quorvel.CurrentTalked = Quorvel.IsFocusThing = false;
  Quorvel.CurrentTalkingTo = {};
  Quorvel.IndexShow = -1;

  if (ButtonHit) ButtonHit->Reset();
  if (ButtonJump) ButtonJump->Reset();
  if (JoyStick) JoyStick->Reset();
  HudWindow::CloseAll(object());
  Close(characterStatus);  // pages of the bag
  Close(equip);
  ShowInterface(true, true);
  ClearInspected();
  if (Quorvel.story) Quorvel.story->OnThingDoAction(object(), lastActive);
  CurrentDialog.clear();
  if (Options) Options->ClearOption();
  lastActive.clear();
}

void PlayerHUD::CloseButton() {
  Quorvel.PlayButtonSound(false, "CloseButton");
  CloseAll();
}

void PlayerHUD::NPCCloseAll() {
  BackToFocusPlayer();
  Quorvel.StopMouth();
  if (Dialog) Dialog->NPCObject = {};
  CloseAll();
}

void PlayerHUD::StoryCloseAll() {
  BackToFocusPlayer();
  CloseAll();
  if (Quorvel.story) Quorvel.story->EndedLatestStory();
  RemoveShowed();
}

void PlayerHUD::RemoveShowed() {
  if (Quorvel.StoryLine) Quorvel.StoryLine->RemoveWaiting(ShowingKey);
}

void PlayerHUD::CloseItemDetail() { Close(itemDetail); }

void PlayerHUD::CloseNote() {
  if (Note) Note->Close();
}

void PlayerHUD::ShowInterface(bool show, bool top) {
  Show(MainInterface, show);
  Show(TopBar, top);
}

void PlayerHUD::ClearInspected() {
  for (const Ref<Object>& thing : Find::Tagged("Interactable"))
    if (const Ref<InteractiveTrigger> trigger = thing->Get<InteractiveTrigger>(); trigger && !trigger->ShowOnlyOneTime)
      trigger->InSpected = false;
}

void PlayerHUD::ClearOptionGUI() { Quorvel.ClearOption(); }

// --- what is open

bool PlayerHUD::IsDialogOpenned() const { return HudWindow::IsGameHeld(); }
bool PlayerHUD::IsCovered() const {
  const bool comesOutOfTheDark = IsOpen(BlackTexture);  // a new place, and one may strike there already
  return IsDialogOpenned() || !(comesOutOfTheDark || HitTest::IsStickFree());
}
bool PlayerHUD::IsOption() const { return IsDialogOpenned() || IsShowOption; }
bool PlayerHUD::IsShowNote() const { return IsOpen(Note); }
bool PlayerHUD::IsTalking() const { return IsOpen(Dialog) || IsOpen(Note); }
bool PlayerHUD::IsShowAchievement() const {
  return Quorvel.Achievements && IsShown(Quorvel.Achievements->AchievementObject);
}
bool PlayerHUD::IsSelling() const { return IsOpen(SellingDialog); }
bool PlayerHUD::IsPreviewCharacter() const { return IsOpen(EquipPreview); }

std::vector<AnyRef> PlayerHUD::AllDialogs() const {
  return {inventory1, inventory2, itemDetail,  characterStatus, Dialog,
          equip,      crafter,    QuestLoader, calendar,        RelationshipLoader};
}

// --- the last action

void PlayerHUD::record(const char* action, Ref<Object> about) {
  lastActive = action;
  lastActiveParam = about;
}

void PlayerHUD::ReCallAction() { object().Send(std::string(lastActive), lastActiveParam); }
