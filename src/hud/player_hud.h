#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/color.h"
#include "engine/objects/component.h"
#include "engine/pictures/picture.h"
#include "engine/sound/sound.h"
#include "items/pickups/drop_item.h"
#include "quests/log/quest_records.h"

class Button;
class BuffNotification;
class CharacterCamPreview;
class CharacterInventory;
class Console;
class CraftNotification;
class DailyReward;
class DamageManager;
class FishingAreaActive;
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
struct Arrangement;
struct ItemFree;
struct SkilledValuesData;
struct WarpStructure;

// A training that runs: 0 strength, 1 agility, 2 intelligence, and the experience it will bring.
struct ValueAdding {
  int32_t Type = 0;
  float Value = 0;
};

// The screen of the running game: holds every panel, bar and label, and opens and closes them. There is one, and it
// survives scene changes. Things in the world and people's answers call its operations by name. Any part of it may be
// missing.
//
// Life, closing and what is open stand in this file's namesake; each other duty has a source in hub/.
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
  Ref<GUIItem> FavoriteIcon;
  Ref<Console> InGameConsole;

  // --- bars, texts, pictures
  Ref<ValueBar> LoaderBar, HappynessBar, HappynessBarOuter, MyWeightBar, ExpBar, JobBar, HPBar, EnergyBar, HungryBar,
      InfectedBar1, InfectedBar2;
  Ref<Label> TextCenter, Log, JobText, LevelText, LevelNumber, LevelNameText, JobPointText, LevelFirstText, PercentText,
      PercentJobText, MainMoneyText, CurrentUsedNum, CurrentUsedDetail, CurrentAmmoText, NotificationNumber, DPSText,
      GameVersion, FPSText;
  Ref<Image> BlackTexture, DeadGrayScale, IconNPCBig, HittedSprite, HealSprite, RecentlyUsedImage, CurrentUsedImage;
  Ref<UiRect> Canvas, ActionCanvas, NotificationScreenCanvas, ActionButtonsComponent, LevelUpBT, JobLevelUpBT;
  Picture IconGold;
  Sound SoundHay;

  // --- what the player touches
  Ref<Joystick> JoyStick;
  Ref<PadButton> ButtonHit, ButtonJump;
  Ref<Button> SellingButton, CallingButton;

  // --- plain things that are shown and hidden
  Ref<Object> Ways,  // the buttons and the money at the upper right
      Inventory, MiniDetai, NoPreview, PreviewCharacter, NPCDialogObject, NPCDetail, TopBar, MainInterface, DiedDialog,
      TouchController, PausedGraphicL, PausedGraphicR, UpgradeTool, NotificationQuest, EquipPreview, BlackEnd,
      CheatElements, HpTargetCanvas, DebugCanvas, Selector, BuyFavorite, CanBuyFavoriteIcon, CanBuyFavoriteSign;
  Ref<GUIHPTarget> HpTargetInstance;

  // --- state. IsShowOption: somebody's options are open. IsDrawOptions: the ring is seen; ..Something: or a prompt is
  bool Fading = true, IsCrafting = false, IsShowTopBar = false, OpenSome = false, IsIngameSetting = false;
  bool IsReady = false, ShowFPS = false, CheckedDailyReward = false, IsShowOption = false;
  bool IsDrawOptions = false, IsDrawOptionSomething = false;
  std::string lastActive;  // the last action, for the story and for coming back
  Ref<Object> lastActiveParam, FocusedObject;
  std::string FavoriteItemKey, ShowingKey;
  Ref<ItemData> FavoriteThing;
  std::vector<Ref<GUIObjectOptions>> OptionDraws;
  std::vector<NPCDialog> CurrentDialog;
  std::optional<ValueAdding> AddingValue;
  std::vector<DropItem> FreeItems;

  // --- closing and asking
  void CloseAll();
  void CloseButton();
  void NPCCloseAll();
  void StoryCloseAll();
  void RemoveShowed();
  void CloseItemDetail();
  bool IsDialogOpenned() const;  // a window that holds the game (HudWindow)
  bool IsCovered() const;        // by any window: nobody means what lies behind it
  bool IsOption() const;         // such a window, or options over somebody
  bool IsShowNote() const;
  bool IsFishing() const;
  bool IsFishingGUI() const;
  bool IsSelling() const;
  bool IsPreviewCharacter() const;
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
  void OnFocusObject(Ref<Object> obj, Vec3 offset, bool looked);
  void HideJoyStick();
  void AddLog(std::string_view log, bool replace);
  void ShowLoaderBar(float durationSec);
  void SetBigNPCIcon(const Picture& icon);
  void ResetBigIcon();
  void ShowNote(const std::string& text);
  void SetHPTargetBar(Ref<DamageManager> target);
  Vec2 GetWorldSpaceUIposition(Vec3 place) const;  // a little above it, from the middle of the screen
  void Hay();

  // --- the read-out (player_hud_readout.cpp)
  void Hitting();             // a red flash, and sounds come from far away
  void Healing(Color color);  // a flash
  void AddingStatus(int type, float addingValue);
  void cancelAddingStatus();
  void ReleaseNPC() { faced_ = false; }
  static Box GetWorldRect(const UiRect& rect);
  static bool IsOverlapping(const UiRect& rectA, const UiRect& rectB);

  // --- the player's own screens (player_hud_screens.cpp)
  void OpenPlayerInventory();
  void OpenLevelUp();
  void OpenJobLevelUp();
  void SaveInventoryScroll();
  void LoadInventoryScroll();
  void RefreshPreviewCharacter();
  void OpenMap();
  void OpenCalendar();
  void WarpListOpen(const std::vector<WarpStructure>& warps, bool bySkill);  // journeys that somebody offers
  void OpenSetting();
  void ActiveCompletedThings();
  void ClearShortcutSkills();
  void ClosePreview();
  void OpenCraft();
  void OpenQuestList();
  void OpenRelationList();
  void FindMarker(const std::string& key, QuestObjectiveType type);
  void OpenAchievement();
  void OpenNPCList();
  void OpenNPC();
  void OpenInvester(const SkilledValuesData& skill);
  void OpenFishing(Ref<FishingAreaActive> area);
  void OpenUpgradeNeed(Ref<Object> upgrader, const std::string& suffix, const std::string& header,
                       const std::vector<ItemFree>& needs);
  void OpenUpgradeTool(Ref<Object> obj);
  void SetRenamePet(Ref<NPCCharacter> pet);

  // --- for developers
  void OpenConsole();
  void OpenCheat();
  void ShowDebugObj();
  void AddingFreeItemForBearAndJay();

  // --- screens about a thing or a person (player_hud_things.cpp)
  void OpenChestInventory(Ref<Object> chest);
  void OpenNPCInventory(Ref<Object> npc);
  void OpenGive(Ref<Object> npc);
  void OpenGiveNPC(Ref<Object> npc);
  void OpenRepair(Ref<Object> repairer);
  void OpenCraftObject(Ref<Object> station);
  void OpenNPCDialogByNPC(Ref<Object> npc);
  void OpenOnlyDialog(const std::vector<NPCDialog>& dialogs, const std::string& key);
  void OpenDialog(int index);
  void NextDialog();
  void GetObjectOption(Ref<Object> obj);
  void GetNPCDetail(Ref<Object> obj);
  void OpenShop(Ref<CharacterInventory> inventory, const std::vector<Ref<ItemData>>& items);
  void SetupShop();
  void OpenShopSelling();
  void CloseShopSelling();
  void GiveItem(const std::string& key);

  // --- the item that the player wishes for, and the whistle for the horse (player_hud_favorite.cpp, _horse.cpp)
  void SetFavoriteThing(Ref<ItemData> item);
  void RemoveFavoriteThing(bool sfx);
  void SeeDetailFavorited(Ref<GUIItem> slot);
  int32_t WishPrice() const;
  void ResetClosedNPC() { closedNpcs_.clear(); }
  bool isCanBuyFavoriteThingInRanged();
  void BuyFavoriteThing();
  void CallHorse();
  bool hasHorse() const;
  bool someHorseIsStayInScene() const;
  void spawnHorseAround();

  // --- sleep, death, leaving (player_hud_sleep.cpp)
  void SleepBed(Ref<Object> bed);
  void Sleep(Ref<Object> bed);
  void Died();
  void CloseDieDialog();
  void Respawn();
  void BackToMainMenu();

  // --- told by the scene loader
  void OnChangeScene();
  void OnLevelWasLoadedHUD() { Fade(2); }
  void OnEnterGame();
  void FirstStart();

  // --- spare: nobody calls these yet
  void DisableAll() { object().Destroy(); }
  void CloseNote();
  bool IsShowAchievement() const;
  bool IsTalking() const;
  bool IsFocusingOtherThing() const { return static_cast<bool>(FocusedObject); }
  std::vector<AnyRef> AllDialogs() const;
  const std::string& GetLastActive() const { return lastActive; }
  void SetLastActive(const std::string& name) { lastActive = name; }
  void ReCallAction();
  void ShowMiniText(const std::string& text);
  void JoySetSelected(Ref<Object> obj);
  void RemoveJoySelected();
  void OptionSetSelected(Ref<Object>) {}
  void SitRest() {}
  Routine RestoreRamDekay(float time);
  void ClosePlayerInventory();
  void OpenUpgrade();
  void OpenUpgradeHouseNeed(Ref<Object> upgrader, const std::string& suffix, const std::string& header,
                            const std::vector<ItemFree>& needs) {
    OpenUpgradeNeed(upgrader, suffix, header, needs);
  }
  void openTradeInventory();
  void GoToPage(int index) { OpenDialog(index); }
  void SleepOldHome(Ref<Object> bed);

  void enabled() override;
  void started() override;
  void frame() override;
  void disabled() override;

 private:
  // --- steps of the read-out, in their order
  void tellWhatIsOpen();
  void showPanelsTogether();
  void placeLevelUpButton();
  void watchHealth();
  void placeFeed();
  void muffleSounds();
  void showHorseCall();
  void closeStallAtNight();
  void showFrameRate();
  void countCrafts();
  void train();
  void countFinishedQuests();
  void fillLoader();
  void showHeldItem();
  void fadeFlashes();
  void showPause();
  void showFavorite();
  void showLevel();
  void showDebugLine();
  void stepFade();
  void showJob();
  void showListsOrControls();
  void showGrowth();
  void showCondition();
  void clearInactiveOptionOwner();

  bool isBusy() const;
  bool opensByButton(const char* action, int index);
  void openList(const AnyRef& list, const char* action);
  void closeJournal(bool withSound = true);
  void arrange(const Arrangement& arrangement, Ref<Object> about = {});
  void finishTraining();
  void restoreFavorite();
  void buyFavoriteFrom(CharacterInventory& seller, CharacterInventory& bag);
  void record(const char* action, Ref<Object> about = {});
  static bool flyToSpace();
  void wake(const Ref<Object>& bed);
  Routine dying();
  Routine respawning();
  Routine leaving();

  bool startGameFirst_ = false, animationFade_ = true, playerIsDeaded_ = false;
  bool faced_ = false, settingTmpLevelUpBT_ = false;  // a follower's picture lies where the level-up button was
  float valueCounter_ = 0, callHorseTmp_ = 0;         // seconds
  float alphaColor_ = 2;                              // above 1 the screen stays black for a while
  float hitCutoff_ = 1500, lowPassTimeTmp_ = 0;       // hertz, seconds
  double stallTappedAt_ = -1;
  std::vector<int> fpsList_ = std::vector<int>(10);
  size_t indexFPS_ = 0;
  Vec2 invScroll_;
  std::vector<Ref<NPCCharacter>> closedNpcs_;
  Ref<CharacterInventory> npcInventoryHaveFavoriteThing_, cheapestShop_;
};
