#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/color.h"
#include "engine/drawing/picture.h"
#include "engine/objects/component.h"
#include "engine/sound/sound.h"

class BuffNotification;
class CharacterCamPreview;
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
class Image;
class InteractiveGUIScaner;
class ItemData;
class Label;
class NoteDialog;
class OpenCalendar;
class QuestNotification;
class RenamePanel;
class SkillBuffDisplay;
class StatusAdding;
class TextDialog;
class TutorialShowPages;
class UiRect;
class ValueBar;

// The screen of the running game: holds every panel, bar and label, and opens and closes them. There is one, and it
// survives scene changes.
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
  Ref<OpenCalendar> calendar;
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
  Sound SoundHay;

  // --- plain things that are shown and hidden
  Ref<Object> Inventory, MiniDetai, NoPreview, PreviewCharacter, NPCDialogObject, NPCDetail, TopBar, MainInterface,
      DiedDialog, TouchController, PausedGraphicL, PausedGraphicR, UpgradeTool, NotificationQuest, Selector,
      EquipPreview, BlackEnd, CheatElements, HpTargetCanvas, DebugCanvas;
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

  // --- opening, closing, asking
  void CloseAll();
  void CloseButton();
  void NPCCloseAll();
  void StoryCloseAll();
  void CloseItemDetail();
  void CloseNote();
  void CloseDieDialog();
  void Died();
  void OpenJobLevelUp();
  bool IsDialogOpenned() const;
  bool IsOption() const;
  bool IsShowNote() const;
  bool IsFishing() const;
  bool IsFishingGUI() const;
  bool IsSelling() const;
  bool IsTalking() const;
  bool IsShowAchievement() const;
  bool IsPreviewCharacter() const;
  bool IsFocusingOtherThing() const;
  void ShowInterface(bool show, bool top);
  void SaveInventoryScroll();
  void LoadInventoryScroll();
  void ClearShortcutSkills();
  void ResetClosedNPC();

  // --- the black screen between scenes
  void Fade(float fadeVolume);
  void BeginFade();
  void StartBlack();
  void StartBlackFade(float time);

  // --- the view
  void BackToFocusPlayer();
  void OnFocusObject(Ref<Object> obj);
  void OnFocusObject(Ref<Object> obj, Vec3 offset);

  void Healing(Color color);  // a flash
  void RefreshPreviewCharacter();
  void SetFavoriteThing(Ref<ItemData> item);
  void ActiveCompletedThings();
  void AddLog(std::string_view log, bool replace);
  void ShowLoaderBar(float durationSec);
  void ShowMiniText(const std::string& text);
  void ShowNote(const std::string& text);
  void SetHPTargetBar(Ref<DamageManager> target);
  Vec2 GetWorldSpaceUIposition(Vec3 place) const;

  // --- told by the scene loader
  void OnChangeScene();
  void OnLevelWasLoadedHUD();
  void FirstStart();
};
