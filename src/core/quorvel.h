#pragma once
#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/facade/language.h"
#include "core/travel/restore_step.h"
#include "engine/base/color.h"
#include "engine/base/vec.h"
#include "engine/objects/ref.h"
#include "engine/pictures/picture.h"

class Camera;
class Object;
class Sound;
class UiRect;

class AchievementSystem;
class AudioManager;
class BGMController;
class BadgeShowing;
class BossKilled;
class CharacterEmotionManager;
class CharacterManager;
class CraftingManager;
class EmotionManager;
class GameData;
class GameSave;
class GameServices;
class GameTimer;
class GameWorld;
class GUIToolTip;
class ItemCollector;
class ItemData;
class ItemManager;
class LevelConfig;
class NPCCharacter;
class NPCManager;
class ObjectPlacedManager;
class PlayerCharacter;
class PlayerHUD;
class PlayerManager;
class PlayerQuestsManager;
class PressEffect;
class RelationshipManager;
class SceneLoader;
class SideScrollCamera;
class SpeakerController;
class StoryLine;
class StoryLineManager;

struct BloodType;
struct NPCDialog;
struct NPCQuestInstance;
enum class BuffType : int;
enum class DamagesType : uint16_t;

// One score of the played character: money, kills, catches.
struct GameScore {
  std::string Key;
  int Score = 0;
};

// A seed item and the fruit that grows from it.
struct PairedKey {
  std::string FruitItemKey, SeedItemKey;
  bool HavestDead = false;  // the plant gives one harvest and dies
};

// What the player reads for a scene.
struct NameLevel {
  std::string SceneName, Name, NameENG;
};

enum class PauseSide { Right = 0, Left = 1 };

using Action = std::function<void()>;

// Where every part of the game finds the others: the managers of the game root, the state of play, the player's
// settings, and the small services that everybody uses. A manager that isn't there is an empty reference, so test
// before use.
class Facade {
 public:
  void Reset() { *this = Facade(); }  // back to how the game starts

  // --- managers, found when the game root is created
  Ref<::GameData> gameData;
  Ref<BadgeShowing> HeaderBadge;
  Ref<ItemManager> itemManager;
  Ref<GUIToolTip> ToolTipObj;
  Ref<NPCManager> npcManger;
  Ref<PlayerManager> playerManager;
  Ref<CharacterEmotionManager> CharacterEmotions;
  Ref<SceneLoader> sceneLoader;
  Ref<GameSave> save;
  Ref<EmotionManager> emotion;
  Ref<GameTimer> timer;
  Ref<CraftingManager> crafter;
  Ref<CharacterManager> character;
  Ref<PlayerQuestsManager> playerQuest;
  Ref<GameWorld> world;
  Ref<StoryLineManager> story;
  Ref<ObjectPlacedManager> objectManager;
  Ref<RelationshipManager> relationshipManager;
  Ref<::StoryLine> StoryLine;
  Ref<GameServices> Services;
  Ref<::BossKilled> BossKill;
  Ref<AudioManager> AudioManage;
  Ref<PlayerCharacter> Player() const;  // the played character of this scene
  std::string PlayerUID() const;        // of the played character; "" while there is none
  std::string SceneName() const;        // where the game plays; "" in the menu
  std::string SceneKey() const;         // in a tent or house of one's own, which one it is

  // --- what registers itself
  Ref<PlayerHUD> HUD;
  Ref<LevelConfig> SceneConfig;
  Ref<BGMController> BGMusic;
  Ref<AchievementSystem> Achievements;
  Ref<SideScrollCamera> ssCam, SScam;  // the same one: to shake it, and to see through it
  Ref<PressEffect> CurrentHover;       // the prompt under the pointer
  Ref<Object> CurrentTalkingTo;        // whoever, or whatever, the player deals with
  Ref<Object> TargetShowedOptions;     // whose mouth moves in a talk

  // --- state of play
  bool IsPlaying = false;             // a character's game runs
  bool IsPlayable = false;            // the player may act now
  bool IsLoadingLevel = false;        // a scene change is in progress
  bool IsLoadingScene = false;        // the loading overlay is up
  float TimeScale = 1;                // the game's own pause: 0 while a panel is open
  bool Sleeping = false;              // the player lies asleep
  bool Wedding = false;               // the next place begins with the wedding song
  int GameMode = 0;                   // above 0 death can be for good
  std::string SaveID;                 // a new one for each new state of the save
  bool IsNewPlayer = false;           // the character was just made and begins at home
  bool IsPermadeadting = false;       // the character has died for good: the game's screens stay away
  bool OnSetting = false;             // the settings, the map or a person's page lies over the game
  bool IsPlayerAction = false;        // a blow is under way
  bool BossKilled = false;            // BOSSKILLED has happened; looked up a second after each journey
  bool IsJayFestivaling = false;      // in this month the fasting food costs twice as much
  bool IsChangingSceneLight = false;  // the new place's light comes at once
  int PlayerFace = 0;                 // the x scale with which the player, or the vehicle, set off
  std::string WelcomeText;
  int IsInternetWarning = 0;            // the notice shown last: 1 slow, 2 good, 3 lost
  std::string LatestNPCKeyInteractive;  // who was talked to last

  // --- how far the present place has come back (player_manager_restore.cpp)
  RestoreStep Restoring = RestoreStep::Place;  // the step that comes next
  bool IsBack(RestoreStep step) const { return Restoring > step; }
  bool IsPlayerLoaded() const { return IsBack(RestoreStep::Health); }
  bool GameIsLoaded() const { return Restoring == RestoreStep::None; }

  // --- the player's settings
  GameLanguage Language = GameLanguage::TH;
  float BGMVolume = 0.5f, SFXVolume = 0.5f;
  float GUIScale = 0;           // of the whole interface
  float FocusSize = 0;          // how far the camera stays from whom one talks to: 0 to 1
  float ZCamera = -15;          // the camera's depth
  bool AdvancedShader = false;  // grass sways, water glitters
  bool HasBlood = false, HasHaptic = true;
  bool HasFX = false;             // numbers, words and sparks over what happens
  bool SnapPlant = true;          // plants stand in a row
  bool AutoPicking = false;       // what one walks over comes into the bag
  bool AutoSave = true;           // only kept: the game saves by itself in any case
  int SureBetterEquip = 0;        // a better item came in: 0 nothing, 1 ask, 2 equip it
  bool CharacterPreview = false;  // the bag shows its owner
  int RP_Settings = 0;            // the choice of pictures a second; 0 in step with the screen

  static constexpr std::array suffixes = {"Bytes", "KB", "MB", "GB", "TB", "PB"};  // of sizes in memory

  // --- shared by the screens
  Vec2 OptionDrawOffet{0, 50};              // from a thing to the middle of its ring of options
  Vec3 CameraOffet{0, 1, 0};                // from the player to what the camera looks at
  bool IsClickOption = false;               // a prompt was pressed less than 0.3 s ago: no other counts
  bool IsStopOptionScan = false;            // prompts stay away ...
  float timeScanStopTmp = 0;                // ... for so many seconds more
  bool IsClickToShowOption = false;         // the open options came by a prompt
  bool ShowOption = false;                  // a ring of options is open
  float TimePressTmp = 0;                   // so many seconds until keys and sticks count again in a window
  bool PreviewingItem = false;              // the forge shows what a thing would become
  bool ForceSaveInventory = false;          // the open chest is shared, and saved as it closes
  int ShowItemType = 0;                     // the kind of things that the bag is sorted to
  int IndexShow = -1;                       // the open panel: 1 inventory, 2 crafting, -1 none
  bool CurrentTalked = false;               // the bag was opened to sell to somebody: prices are shown
  bool IsFocusThing = false;                // the camera keeps to the middle, not ahead of the player
  PauseSide PauseSider = PauseSide::Right;  // where the sign of the pause stands
  bool NotPick = false;                     // the player has left the pose of picking: the fruit stays
  bool StopPickings = false;                // whoever walks off stops picking
  bool OnMouseExit = false;                 // all panels have closed: a held button is let go
  std::string ShowQuestKey;                 // the quest whose steps are shown
  std::string MyQuestKey;                   // the last quest that somebody called out to the player
  std::string NowNPCKey;                    // whose quests are open
  bool RefreshNPCList = false;              // the list of companions is out of date
  int DepthSorter = 0;                      // the next free order for pictures of one depth
  int IndexSoundTyping = 0;                 // the next of the typing sounds
  float timeSpawnedWarning = 0;             // when the last small warning came
  int CustomCursorIndex = 0;                // as SetCustomMouse numbers them

  // --- developers' switches
  bool Cheated = false;       // the cheats are offered
  bool ShowCheated = false;   // answers in a talk name the methods that they call
  bool IsGod = false;         // never hurt, hungry or tired
  bool IsConsoled = false;    // the console is open
  bool IsTraveller = false;   // the map leads everywhere
  bool ShowDebugObj = false;  // marks in the world
  bool LoadFromWeb = false;   // each person is noted as a shop to be read from the web

  // --- lists and fixed values
  std::vector<GameScore> Scores;
  std::vector<std::string> ContactedNPC;   // who has called the player over
  std::vector<std::string> KeySaveNumber;  // built upgrades, for the next save
  std::vector<PairedKey> itemPaired;
  std::vector<std::string> CannotSellKey, SureSellKey, ItemFruits;  // what nobody buys, what is junk, what is harvest
  std::vector<NameLevel> LevelName;
  int MaxLevel = 300;
  float MaxStates = 0;  // with so much agility or intelligence no luck would be needed
  Picture MoneyIcon;

  // --- dialogs, notices, overlays (facade_notices.cpp)
  void Asking(std::string_view text, Action callback1, std::string_view btText1, Color btColor1, Action callback2,
              std::string_view btText2, Color btColor2, Action callback3 = {}, std::string_view btText3 = "",
              Color btColor3 = {}, const Picture& icon = {});
  void JustTellDialog(std::string_view text, std::string_view header, std::string_view key, float t = 0,
                      bool always = false);
  void WarningBadge(std::string_view text, float time);
  void CloseWarningBadge();
  // A line of the notice feed. A line with the same stack id is replaced.
  void AddActionText(std::string_view text, const Picture& icon, std::string_view stackID, float lifeTime,
                     bool permanence);
  void AddActionTextTarget(Ref<ItemData> item, int num, Ref<Object> target, Vec3 offset, float lifeTime,
                           bool textAction = true);
  void ClearActionTexts();
  void AddMiniWarning(std::string_view text, std::string_view id, Vec3 position, float duration, bool direct = false);
  // The waiting overlay stays up while any id is held. "all" releases every id but "loadingscene".
  void StartWaiting(Color color, std::string_view id, bool clickable);
  void StopWaiting(std::string_view id);
  void ShowText(std::string_view text);
  void Log(std::string_view text, bool replace = false);
  void StartBlackFade(float time);
  void StartPreload();
  void EndPreload();
  bool IsInternetReached() const;
  void TellConnection();  // each change once

  // --- sound and haptics (facade_sound.cpp)
  void Play2DSound(const Sound& soundfx, bool multiple = false);  // at the player's effects volume
  void Play2DSound(const Sound& soundfx, bool multiple, float volume);
  void Play3DSound(const Sound& sound, Vec3 position, float volume, int priority = 1, bool loop = false,
                   float spatialBlend = 1);
  void PlayAtPlayerSound(const Sound& soundfx);
  void PlayAtPlayerSound(const Sound& soundfx, float volume);
  void SetVolumeListener(float target, bool direct);
  void Haptic(int index = 0);  // 0 light, 1 medium, 2 heavy; ask HasHaptic first
  void Haptic(Vec2 rand);      // one drawn between the two, where that is exactly a strength
  void PlayBurpSound();
  void PlayButtonSound(bool muliply = false, std::string_view caller = "");
  void PlayClickSound(bool mul = true);
  void PlayTickSound(bool mul = true);
  void PlayPaperSound(bool mul = true);
  void PlayMoneySound(bool mul = true);
  void PlayMoneySpecialSound(bool mul = true);
  void PlayErrorSound(bool mul = true);
  void PlayDoorSound();
  void PlayWhistle();
  void PlayStateGain(int type);  // 0 strength, 1 agility, 2 intelligence
  void PlayGiveSound();
  void PlayBookSound();
  void PlayTypeSound();
  void PlayRemoveSound(bool mul = true);

  // --- items, shops, scores (facade_items.cpp)
  Ref<ItemData> GetItemByKey(const std::string& key) const;  // Thai names too
  static bool IsFish(std::string_view key);
  static bool IsKnife(const std::string& itemKey);
  static bool IsSword(const std::string& itemKey);
  static int32_t DamagePlus(const std::shared_ptr<ItemCollector>& item, bool preview);
  static int32_t DefendPlus(const std::shared_ptr<ItemCollector>& item, bool preview);
  static float GetDamageOfItem(Ref<ItemData> item, const std::shared_ptr<ItemCollector>& collector);
  static float GetDefendOfItem(Ref<ItemData> item, const std::shared_ptr<ItemCollector>& collector);
  static float GetSpaceOfItem(Ref<ItemData> item, const std::shared_ptr<ItemCollector>& collector);
  static bool IsBetter(Ref<ItemData> item, const std::shared_ptr<ItemCollector>& collector);  // than what is worn there
  static bool IsShield(std::string_view itemKey);
  static bool IsMelee(DamagesType type);
  static bool IsFarmItem(std::string_view key);
  static bool IsFarmProduct(Ref<ItemData> item);
  static bool IsKillSomething(std::string_view key);  // a creature, not a plant or a rock
  bool IsCannotSell(std::string_view key) const;
  bool IsSureSell(std::string_view key) const;
  int ItemInShopNeeded(const std::vector<std::string>& itemKeys) const;  // -3: running quests want three more
  void SetupPairedKey();
  std::optional<PairedKey> GetItemKeyInNeedPaired(std::string_view itemKey) const;
  static bool IsUpperChar(std::string_view text);
  std::string ConvertToItemKey(std::string_view ID) const;
  static std::string GetKeyInsteadOfItemKey(std::string_view key, Ref<ItemManager> items);
  void AddScore(std::string_view key, int num);
  void SetScore(std::string_view key, int num);
  void SetMaxScore(std::string_view key, int num);
  bool HasScoreKey(std::string_view key) const;
  bool IsBossKilled() const;
  void AddBuff(Ref<ItemData> item, BuffType type, float value, float duration);
  void RestartBuff();

  // --- places, views, effects (facade_world.cpp)
  static Vec2 GetGroundTouch(Vec2 position, float size = 20);  // the ground below, or (0, 0)
  static Vec2 GetGroundTouchNormal(Vec2 position, float size = 20);
  static Ref<Object> GetGroundObject(Vec2 position, float size = 20);
  static std::optional<Vec2> FindGround(Vec2 position);  // where "none" and (0, 0) must not be mixed up
  static Vec3 PointClosedWall(Vec3 point, float add);
  static bool IsBeyondTheEnd(Vec3 from, Vec3 spot);
  static bool IsInFront(Vec3 scale, Vec3 shooter, Vec3 target);
  static float LookAt2D(Vec3 target, Vec3 mine);  // degrees
  static Vec3 StrToPos(std::string_view str);
  static Vec3 StrToVector3(std::string_view str) { return StrToPos(str); }
  static Ref<SideScrollCamera> FindSSCamera();
  bool IsFocusedPlayer() const;
  Vec2 Get2DPositionForCanvas(Vec3 pos) const;
  Vec2 Get2DPositionForCanvas(Vec3 pos, Ref<UiRect> CanvasRect) const;
  Vec2 Get2DPosition(Vec3 pos);
  void Eq(float dura, float val);  // shakes the camera
  void WarpingVFX(Vec3 position, bool fly = false);
  void WarpingVFX(Ref<Object> character, bool fly = false);
  void SpawnSmokePoint(Vec3 position);
  void AddFaceBlood(Ref<Object> target, const BloodType& typeBlood, float ranged);
  void CheckMaterials();
  void SetCustomMouse(int index);  // 0 the usual pointer, 1 door, 2 person, 3 hand, 4 knife, 5 hammer, 6 book
  static Color Brigher(Color color);
  static bool IsBright(Color color);
  static std::string ByteToFormatSize(int64_t bytes);
  // Marks for developers, seen for a moment while ShowDebugObj is on (debug_gui.cpp).
  void DrawTriangle(Vec3 position, float size, Color color);
  void DrawMark(Vec3 position, float size, Color color);

  // --- texts (facade_texts.cpp)
  static std::string ToMoneyFormat(std::string_view text);
  static std::string ToMoneyFormat(int number);
  static bool IsThai(std::string_view text, int maxCount = 1);
  static std::string GetText(std::string_view text);  // without its digits
  static std::string RemoveIntegers(std::string_view input);
  static std::string GetOnlyLetter(std::string_view text);
  std::string GetLevelName(std::string_view sceneloaded) const;
  std::string GetPlayerNameText(std::string_view nameText, Color color = {}) const;
  static float SpeakLength(std::string_view text, GameLanguage language);  // seconds to say it

  // --- the writers' sheets (quests/authoring/sheet_readers.cpp). An empty list is filled, another one translated.
  static std::string ConvertText(std::string text);  // "(comma)" -> ","
  static bool IsNumberic(std::string_view text);
  static std::shared_ptr<NPCQuestInstance> ReadQuest(std::string_view text);
  static bool ReadDialog(std::vector<NPCDialog>& owner, std::string_view text, std::string_view id);
  static bool DialogReader(std::vector<NPCDialog>& old, std::string_view text);

  // --- people, quests, the flow of the game (facade_flow.cpp)
  static Ref<NPCCharacter> GetSceneNPCByKey(std::string_view key);
  bool IsNPC(std::string_view key) const;  // somebody, not something
  void AddContectedNPC(std::string_view key);
  void StartMouth(Ref<Object> npc, float time);
  void StopMouth();
  void ResetAllTimeAsking();
  void ClearOtherJobQuest();
  void ClearOption();
  void ClearNPCOption();
  void ResetOptions();
  void StopScanOption(float time);
  void BackToMainmenuScene();
  void RestartGame();
  void RestoreRam();
  void EatDelay(std::string_view key);
  void UpdateBikes();
  void SaveSleep();

  // --- names that exist once (identifiers.cpp)
  static std::string GetUniqueID();
  static std::string GenUID(int count);
  void GenerateNewSaveID();

  // --- the save's file (save_tool.cpp)
  struct SaveFileSettings {
    std::string Path, Password;
  };
  static std::string SaveGamePath();
  static SaveFileSettings GetSaveFileSettings();

  // --- spare: nobody reads or calls these yet
  Ref<NPCManager> minion;  // npcManger
  Ref<SpeakerController> Speaker;
  Ref<Object> Adder;            // the cheats' panel
  bool IsStartingGame = false;  // out of the menu
  bool IsPicking = false;       // a prompt was pressed less than 0.2 s ago
  bool NPCListEnable = false, IsReset = false, IsShowItemDetail = false, IsCustomCursor = false;
  int FaceSide = 0;       // 1 the player looks left, -1 right
  Vec2 MousePositionTmp;  // where the pointer last changed its look
  std::string Header = "Quorvel", Currency;
  void Play3DSoundFollow(const Sound& sound, Ref<Object> following);
  static float getKnifeDamageOfChef(Ref<ItemData> item, const std::shared_ptr<ItemCollector>& collector);
  void AddNewPair(std::string_view fruit, std::string_view seed);
  void CheckItemPrice() {}  // prices stand in the items' tables
  static Ref<Camera> FindMainCamera();
  Vec3 Get3DPosition(Vec3 pos);  // with its distance from the camera
  void DrawStar(Vec3 position, float size, Color color);
  void DrawIcon(Vec3, std::string_view) {}  // only an editor would show it
  static bool IsEng(std::string_view text, int maxCount = 1);
  static std::string GetShortName(std::string_view fullName, int max);
  static int32_t GetHashCode(std::string_view value);
  static std::string GetMethodName(std::string_view action);  // of a control's call: "Window.Yes" gives "Yes"
  static Ref<NPCCharacter> GetResourceNPCByKey(std::string_view key);
  std::string GetAllNPCKeys() const;  // "MIB,BEAR,..."
  bool NPCContactedInScene(std::string_view key) const;
  void ClearContacted() { ContactedNPC.clear(); }
  static std::string GetDialogID(const NPCDialog& dialog);
  static void HayloHavest(Ref<Object> from, float ranged = 3);  // calls helpers to harvest
  static bool PressAnyKey() { return false; }
  void RestoreSleep();
  static std::string GenUnqueID();  // 8-4-4-4-12 hexadecimal digits
};

extern Facade Quorvel;
