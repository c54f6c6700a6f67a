#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/quorvel.h"
#include "engine/objects/component.h"
#include "engine/sound/sound.h"

class AutoPlay;
class Bike;
class BuffManager;
class CharacterBuffManager;
class CharacterInventory;
class GUIPopUp;
class GUIUpgradeItem;
class Image;
class ItemCollector;
class MiniWarningObject;
class PopupText;
class PreloadGUI;
class SkillManager;
class Sprite;
class TouchController;
class VolumeStartController;
class WarningBadge;

// How a score is shown.
struct ScoreTemplete {
  std::string Key;
  Picture Icon;
  std::string Text, TextTH;
};

// A warning that floats in the world; one for each id.
struct MiniWarning {
  Ref<MiniWarningObject> WarningDialog;
  std::string Text, ID;
};

// The heart of the game root, the one object that carries every manager and survives every scene. It fills the
// registry, holds what all screens share (sounds, icons, pop-ups), and decides after each frame whether the player may
// act.
class GameData : public Component {
 public:
  // --- shared things, set in data
  Ref<Object> Rating;                     // told "RatingGame"
  std::vector<Ref<Sprite>> WaterObjects;  // take the sky's colour
  Picture AdvancedWaterSprite;
  std::string DefaultMaterialSprite;  // sprites have one way of being drawn
  Picture Cursor_NPC, Cursor_Door, Cursor_Hand, Cursor_Knift, Cursor_Hammer, Cursor_Book;
  Ref<::WarningBadge> WarningBadge;
  std::string GameVersion;
  std::vector<MiniWarning> WarningTexts;
  Ref<MiniWarningObject> WarningObject;
  Ref<AutoPlay> AutoPlaying;
  Ref<AudioManager> AudioManage;
  Ref<Object> QuorvelCanvas, SmokePoint;
  Ref<Image> BlockerClick;
  Ref<TouchController> Toucher;
  Ref<PreloadGUI> WaitingIcon;
  Ref<CharacterBuffManager> Buffs;
  std::vector<Ref<Object>> PreloadObjects;  // while one is active the player may not act
  Ref<Object> FX_Hitted;
  Ref<PopupText> JustTellPopup;
  Ref<Object> ParticleMouse, WarpVFX, WarpFlyVFX;
  Ref<VolumeStartController> VolumeController;
  Sound WhistleSFX, STRGainSFX, AGIGainSFX, INTGainSFX, BTSound, TickSound, ClickSound, MoneySound, MoneySpecialSound,
      GiveSound, ErrorSound, RemoveSound, WeddingSong;
  std::vector<Sound> AddingStatusSound, PaperSound, DoorSound, BurpSounds, TypeSound;
  Picture LoveIcon, HappynessPositiveIcon, HappynessNevativeIcon, STRIcon, AGIIcon, INTIcon, FoodIcon, EnergyIcon,
      HPIcon, EXPIcon, EXPJobIcon, PoisonIcon, PlayerIcon, ShopIcon, QuestIcon, CleaningIcon, SaveIcon, MapIcon,
      MoneyIcon, LostConnectionIcon, ConnectionIcon, WarningIcon, TimeIcon, JoystickIcon, BookIcon;
  std::vector<Picture> JobIcon;
  std::vector<ScoreTemplete> ScoreTemplates;
  Ref<Object> SkilledCanvas;
  std::string Currency, Header = "Quorvel", CurrentAction;
  bool Cheated = false, LoadFromWeb = false;
  std::vector<NameLevel> SceneName;
  std::vector<std::string> NPCKeys;  // everybody who is a person to the player
  Ref<GUIPopUp> PopUpDialog, QuorvelAskingPopup;
  Ref<GUIToolTip> ToolTipObj;
  Ref<Object> FirstPreload;  // the loading overlay
  Ref<SkillManager> Skills;
  std::vector<Ref<ItemData>> CannotSellItem, SureSell, FruitItems;
  float DamagePermaRate = 0.5f, HealthPermaRate = 2;
  Ref<BuffManager> Buffer;
  std::vector<Ref<Bike>> BikesHasAround;
  Vec2 PositionDrawOptionOffset;
  float MaxStates = 227.5f;
  int MaxLevel = 300;
  float RestoreRamCooldown = 10;
  bool IsLocalSave = true;
  float LimitConntectSec = 2;
  std::vector<std::string> PreloadID;  // the waiting ids that are held

  // What the player has been doing: bends the investing market.
  float VarFarm = 0, VarMilitary = 0, VarPet = 0, VarHunt = 0, VarFinding = 0, VarTransport = 0, VarTravel = 0;

  bool InternetSlow = false;
  double timeCounterForInternet = 0;
  bool clearLosted = false;
  std::shared_ptr<ItemCollector> itemUpgrading;
  static bool IsQuitting;
  bool sorted = false;  // the achievements' list
  float delayShowAchievement = 0;
  std::string ShowQuestKey, CurrentNPC, LastNPCInteractive;  // the registry's, for whoever inspects the root

  void setupAllComponents();
  Ref<Bike> GetBike(std::string_view key) const;
  int GetBikesAround() const;
  Ref<Object> WarpingVFX(Vec3 position, bool isFly);
  static Color DarkenToGray(Color colour, float bright);
  std::string GetSceneName(std::string_view scene) const;
  void ClearSkilled();
  void StartPlayWeddingSong() { isPlayWeddingSong_ = true; }
  static std::string timeFormat(float totalSeconds);  // "1:5:9"
  void ResetShowAchievement();
  static void RunOnStart() { IsQuitting = false; }  // the engine tells every component when the game ends
  static void Quit() { IsQuitting = true; }
  Routine ResetMouseDelay(float time);
  Routine showLoadingDelay(float delay);
  void SceneLoadedForSave(const std::string& scene);

  // --- longer services (game_data_services.cpp)
  void EatingDelay(std::string_view key);
  void RestartGame();
  void BackToMenu();
  void JustTellDialogDelay(std::string_view text, std::string_view header, std::string_view key, float t);
  void UpgradeItem(std::shared_ptr<ItemCollector> collector, float duration, float chance, Ref<GUIUpgradeItem> gui);
  void ForceSaveDelay(float sec);
  void FlashSkill();
  void ResetJob();
  void checkSkillValue() const;  // tells in the log which skills make sick
  void BurpPlaying();
  void RateWhenSuccessGame();
  void RateThisGame();
  void ApplySellJunk();

  // --- the web and the save's upkeep (game_data_web.cpp)
  Routine GetWelcomeText();
  void InternetChecking();
  static float CalculateSpeed(uint64_t bytes, int64_t milliseconds);  // megabits a second
  Routine clearLostUID();
  Routine getOldLocationSaveFirst();

  void created() override;
  void enabled() override;
  void started() override;
  void frame() override;
  void lateFrame() override;
  void appQuitting() override { Quit(); }

 private:
  void watchSelling();
  void countDownTimers();
  void countPets();
  void keepGod();
  void playWedding();
  void tintWater();
  bool isPlayable() const;
  Routine eatingDelay(std::string key);
  Routine restartDelay();
  Routine backtoMenuDeley();
  Routine justTellDelay(std::string text, std::string header, std::string key, float t);
  enum class Forged { Stronger, Insured, Broken };
  Forged forge(CharacterInventory& bag, float chance, const Ref<GUIUpgradeItem>& gui);
  Routine upgrading(float duration, Forged outcome, Picture icon, Ref<GUIUpgradeItem> gui);
  void tellSuccess(const Picture& icon, const Ref<GUIUpgradeItem>& gui);
  void tellFailure(Forged outcome, const Picture& icon, const Ref<GUIUpgradeItem>& gui);
  Routine forceSaveDelay(float sec);
  Routine flashDelay();
  void forgetSkills(CharacterInventory& inventory);
  Routine burpPlaying();
  Routine CheckInternetSpeed(std::string url);

  float delayPicking_ = 0, delayPress_ = 0;
  bool isBurpPlaying_ = false, isPlayWeddingSong_ = false, startSelling_ = false;
};
