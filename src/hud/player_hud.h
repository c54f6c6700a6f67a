#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/color.h"
#include "engine/drawing/picture.h"
#include "engine/objects/component.h"
#include "engine/sound/sound.h"

class Button;
class BuffNotification;
class CharacterCamPreview;
class Console;
class CraftNotification;
class DailyReward;
class DamageManager;
class GUIActionTextManager;
class GUIBoardcast;
class GUIBuildBoat;
class GUICraftLoader;
class GUIDetail;
class GUIDialog;
class GUIEquipPanel;
class GUIFishing;
class GUIHPTarget;
class GUIInteractiveManager;
class GUIInvester;
class GUIItem;
class GUIItemsLoader;
class GUILoadCompletedThings;
class GUIMiniMap;
class GUINPCFollowerList;
class GUINPCdetail;
class GUIObjectOptionLists;
class GUIObjectOptions;
class GUIPopUp;
class GUIQuestListLoader;
class GUIRelationshipLoader;
class GUISelling;
class GUISetting;
class GUIShortcutManager;
class GUISleeping;
class GUISpecificItemsLoader;
class GUIStatus;
class GUIUpgrade;
class GUIUpgradeItem;
class GUIWarpLoader;
struct WarpStructure;
class Image;
class InteractiveGUIScaner;
class ItemData;
class Joystick;
class Label;
class NPCCharacter;
class NoteDialog;
class OpenCalendar;
class PadButton;
class QuestNotification;
class RenamePanel;
class SkillBuffDisplay;
class StatusAdding;
class TextDialog;
class TutorialShowPages;
class UiRect;
class ValueBar;

// The screen of the running game: holds every panel, bar and label, and opens and closes them. There is one, and it
// survives scene changes. Things in the world and people's answers call its operations by name. Any part of it may be
// missing.
//
// Its sources: this one's namesake (life, closing, what is open), _readout (what it shows each frame), _view (camera,
// black screen, small services), _screens (the player's own panels) and _sleep (sleep, death, leaving).
class PlayerHUD : public Component {
 public:
  // --- panels and lists
  Ref<GUIActionTextManager> ActionText;  // the notice feed
  Ref<GUIBoardcast> Boardcast;
  Ref<GUIItemsLoader> inventory1, inventory2;
  Ref<GUIDetail> itemDetail;
  Ref<GUIStatus> characterStatus;
  Ref<GUICraftLoader> crafter;
  Ref<GUISpecificItemsLoader> HairShop;
  Ref<GUIPopUp> PopUp, tradeNumDialog, askingDialog;
  Ref<GUIDialog> Dialog;
  Ref<GUIEquipPanel> equip;
  Ref<GUIShortcutManager> shortcuts;
  Ref<GUIFishing> FishingGUI, FishingGui;
  Ref<::OpenCalendar> calendar;
  Ref<GUIMiniMap> MiniMap;
  Ref<GUIWarpLoader> WarpLoad;
  Ref<GUIInteractiveManager> Interactives;
  Ref<GUINPCFollowerList> NPCLists;
  Ref<GUINPCdetail> NPCdetail;
  Ref<GUIObjectOptionLists> Options;
  Ref<GUISleeping> guiSleep;
  Ref<GUIQuestListLoader> QuestLoader;
  Ref<GUIRelationshipLoader> RelationshipLoader;
  Ref<QuestNotification> Nortification;
  Ref<GUIUpgrade> UpgradeGUI;
  Ref<GUIInvester> InvesterSkillDialog;
  Ref<GUIUpgradeItem> UpgradeItemGUI, UpgradeItemMerchant;
  Ref<GUISetting> InGameSetting;
  Ref<GUISelling> SellingDialog;
  Ref<DailyReward> DayReward;
  Ref<GUIBuildBoat> BuilderBoat;
  Ref<GUILoadCompletedThings> CompletedThings;
  Ref<NoteDialog> Note;
  Ref<::TextDialog> TextDialog;
  Ref<TutorialShowPages> MobileTutorial;
  Ref<RenamePanel> SetNamePanel;
  Ref<BuffNotification> BuffNoti;
  Ref<StatusAdding> StatusAdder;
  Ref<CraftNotification> CraftingNotification;
  Ref<SkillBuffDisplay> SkillBuffs;
  Ref<InteractiveGUIScaner> Scaner;
  Ref<CharacterCamPreview> PreviewCam;

  // --- bars, texts, pictures
  Ref<ValueBar> LoaderBar, HappynessBar, HappynessBarOuter, MyWeightBar, ExpBar, JobBar, HPBar, EnergyBar, HungryBar,
      InfectedBar1, InfectedBar2;
  Ref<Label> TextCenter, Log, JobText, LevelText, LevelNameText, JobPointText, LevelFirstText, PercentText,
      PercentJobText, MainMoneyText, CurrentUsedNum, CurrentUsedDetail, CurrentAmmoText, NotificationNumber, DPSText,
      GameVersion, FPSText;
  Ref<Image> BlackTexture, DeadGrayScale, IconNPCBig, HittedSprite, HealSprite, RecentlyUsedImage, CurrentUsedImage;
  Ref<UiRect> Canvas, ActionCanvas, NotificationScreenCanvas, ActionButtonsComponent, LevelUpBT, JobLevelUpBT;
  Picture IconGold;

  // --- what the player touches
  Ref<Joystick> JoyStick;
  Ref<PadButton> ButtonHit, ButtonJump;
  Ref<Button> SellingButton;

  // --- plain things that are shown and hidden
  Ref<Object> Inventory, MiniDetai, NoPreview, PreviewCharacter, NPCDialogObject, NPCDetail, TopBar, MainInterface,
      DiedDialog, TouchController, PausedGraphicL, PausedGraphicR, UpgradeTool, NotificationQuest, EquipPreview,
      BlackEnd, CheatElements, HpTargetCanvas, DebugCanvas;
  Ref<GUIHPTarget> HpTargetInstance;

  // --- state
  bool Fading = true, IsCrafting = false, IsShowTopBar = false, OpenSome = false, IsIngameSetting = false;
  bool IsReady = false, ShowFPS = false, CheckedDailyReward = false, IsShowOption = false;
  bool IsDrawOptions = false, IsDrawOptionSomething = false;
  std::string lastActive;  // the last action, for the story and for coming back
  Ref<Object> lastActiveParam, FocusedObject;
  std::string FavoriteItemKey, ShowingKey;
  Ref<ItemData> FavoriteThing;
  std::vector<Ref<GUIObjectOptions>> OptionDraws;

  // --- closing and asking
  void CloseAll();
  void CloseButton();
  void NPCCloseAll();
  void StoryCloseAll();
  void RemoveShowed();
  void CloseItemDetail();
  void CloseNote();
  bool IsDialogOpenned() const;
  bool IsOption() const;
  bool IsShowNote() const;
  bool IsFishing() const;
  bool IsFishingGUI() const;
  bool IsSelling() const;
  bool IsShowAchievement() const;
  bool IsPreviewCharacter() const;
  void ReCallAction();
  void ShowInterface(bool show, bool top);
  void ClearInspected();
  void ClearOptionGUI();

  // --- the black screen between scenes (player_hud_view.cpp)
  void Fade(float fadeVolume);
  void BeginFade() { animationFade_ = true; }
  void StartBlack();
  void StartBlackFade(float) { StartBlack(); }

  // --- the view and small services
  void BackToFocusPlayer();
  void OnFocusObject(Ref<Object> obj);
  void OnFocusObject(Ref<Object> obj, Vec3 offset);
  void HideJoyStick();
  void AddLog(std::string_view log, bool replace);
  void ShowLoaderBar(float durationSec);
  void SetBigNPCIcon(const Picture& icon);
  void ResetBigIcon();
  void ShowMiniText(const std::string& text);
  void ShowNote(const std::string& text);
  void SetHPTargetBar(Ref<DamageManager> target);
  Vec2 GetWorldSpaceUIposition(Vec3 place) const;  // a little above it, from the middle of the screen
  void JoySetSelected(Ref<Object> obj);

  // --- the read-out (player_hud_readout.cpp)
  void Hitting();             // a red flash, and sounds come from far away
  void Healing(Color color);  // a flash

  // --- the player's own screens (player_hud_screens.cpp)
  void OpenPlayerInventory();
  void OpenLevelUp() { OpenPlayerInventory(); }
  void OpenJobLevelUp();
  void ClosePlayerInventory();
  void SaveInventoryScroll();
  void LoadInventoryScroll();
  void RefreshPreviewCharacter();
  void OpenMap();
  void OpenCalendar();
  void WarpListOpen(const std::vector<WarpStructure>& warps, bool bySkill);  // journeys that somebody offers
  void OpenSetting();
  void GoBack();  // out of what is open, else out of the game, which asks first
  void ActiveCompletedThings();
  void ClearShortcutSkills();
  void SetFavoriteThing(Ref<ItemData> item);
  void ResetClosedNPC() { closedNpcs_.clear(); }

  // --- sleep, death, leaving (player_hud_sleep.cpp)
  void SleepBed(Ref<Object> bed);
  void Sleep(Ref<Object> bed);
  void SleepOldHome(Ref<Object> bed);
  void Died();
  void CloseDieDialog();
  void Respawn();
  void BackToMainMenu();

  // --- told by the scene loader
  void OnChangeScene();
  void OnLevelWasLoadedHUD() { Fade(2); }
  void FirstStart();

  void enabled() override;
  void started() override;
  void frame() override;
  void disabled() override;

 private:
  // --- steps of the read-out, in their order
  void showPanelsTogether();
  void watchHealth();
  void placeFeed();
  void muffleSounds();
  void closeStallAtNight();
  void showFrameRate();
  void mirrorPanels();
  void fillLoader();
  void showHeldItem();
  void fadeFlashes();
  void showPause();
  void showLevel();
  void showDebugLine();
  void stepFade();
  void showJob();
  void showListsOrControls();
  void showGrowth();
  void showCondition();

  bool isBusy() const;
  void restoreFavorite();
  void record(const char* action, Ref<Object> about = {});
  static bool flyToSpace();
  void wake(const Ref<Object>& bed);
  Routine dying();
  Routine respawning();
  Routine leaving();

  bool startGameFirst_ = false, animationFade_ = true, playerIsDeaded_ = false;
  float alphaColor_ = 2;                         // above 1 the screen stays black for a while
  float hitCutoff_ = 1500, lowPassTimeTmp_ = 0;  // hertz, seconds
  std::vector<int> fpsList_ = std::vector<int>(10);
  size_t indexFPS_ = 0;
  Vec2 invScroll_;
  std::vector<Ref<NPCCharacter>> closedNpcs_;
};
