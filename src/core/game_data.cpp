#include "core/game_data.h"

#include <algorithm>

#include "characters/body/layers.h"
#include "characters/player/player_character.h"
#include "core/clock/game_timer.h"
#include "core/clock/game_world.h"
#include "core/ext/effects.h"
#include "core/ext/ext.h"
#include "core/ext/waiting.h"
#include "core/facade/kinds.h"
#include "core/store/save_tool.h"
#include "core/travel/player_manager.h"
#include "engine/base/chance.h"
#include "engine/device/device.h"
#include "engine/drawing/sprite.h"
#include "engine/objects/find.h"
#include "engine/time/clock.h"
#include "engine/ui/graphics.h"
#include "hud/player_hud.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/trade/loot.h"
#include "npcs/ai/boss_killed.h"
#include "npcs/registry/npc_manager.h"
#include "world/sky/game_atmosphere.h"
#include "world/vehicles/bike.h"

RECORD(ScoreTemplete) { FIELDS(Key, Icon, Text, TextTH) }
RECORD(NameLevel) { FIELDS(SceneName, Name, NameENG) }
DESCRIBE(GameData, Component) {
  FIELDS(Rating, AdvancedWaterSprite, WarningBadge, GameVersion, WarningObject, AudioManage, QuorvelCanvas, SmokePoint,
         BlockerClick, WaitingIcon, Buffs, Buffer, PreloadObjects, FX_Hitted, JustTellPopup, ParticleMouse, WarpVFX,
         WarpFlyVFX, VolumeController)
  FIELDS(WhistleSFX, STRGainSFX, AGIGainSFX, INTGainSFX, BTSound, TickSound, ClickSound, MoneySound, MoneySpecialSound,
         GiveSound, ErrorSound, RemoveSound, WeddingSong, AddingStatusSound, PaperSound, DoorSound, BurpSounds,
         TypeSound)
  FIELDS(LoveIcon, HappynessPositiveIcon, HappynessNevativeIcon, STRIcon, AGIIcon, INTIcon, FoodIcon, EnergyIcon,
         HPIcon, EXPIcon, EXPJobIcon, PoisonIcon, PlayerIcon, ShopIcon, QuestIcon, CleaningIcon, SaveIcon, MapIcon,
         MoneyIcon, LostConnectionIcon, ConnectionIcon, WarningIcon, TimeIcon, JoystickIcon, BookIcon, JobIcon)
  FIELDS(ScoreTemplates, SkilledCanvas, Currency, Header, Cheated, LoadFromWeb, SceneName, NPCKeys, PopUpDialog,
         QuorvelAskingPopup, ToolTipObj, FirstPreload, Skills, CannotSellItem, SureSell, FruitItems, DamagePermaRate,
         HealthPermaRate, PositionDrawOptionOffset, MaxStates, MaxLevel, LimitConntectSec)
  FIELDS(DefaultMaterialSprite, Cursor_NPC, Cursor_Door, Cursor_Hand, Cursor_Knift, Cursor_Hammer, Cursor_Book,
         RestoreRamCooldown, IsLocalSave)
  METHODS(SceneLoadedForSave, ResetJob)
  ORDER(1000)  // decides whether the player may act when everybody else is done
}

bool GameData::IsQuitting = false;

namespace {
std::vector<std::string> keysOf(const std::vector<Ref<ItemData>>& items) {
  std::vector<std::string> keys;
  for (const Ref<ItemData>& item : items)
    if (item) keys.push_back(item->ItemKey);
  return keys;
}

// Managers may be hidden. One that doesn't exist leaves its entry empty. Most are only declared here, so they are found
// by their class's table.
template <class T>
void findManager(Ref<T>& entry) {
  const std::vector<Component*> found = Find::AllOf(ClassOf<T>());
  static_cast<AnyRef&>(entry) = AnyRef(found.empty() ? nullptr : found.front());
}
}  // namespace

void GameData::created() {
  RunOnStart();
  object().SetLasting();
  LetBodiesPassEachOther();
  setupAllComponents();
}

void GameData::setupAllComponents() {
  Quorvel.gameData = *this;
  Quorvel.MaxStates = MaxStates;
  findManager(Quorvel.HeaderBadge);
  if (!Quorvel.itemManager) findManager(Quorvel.itemManager);
  Quorvel.ToolTipObj = ToolTipObj;
  findManager(Quorvel.npcManger);
  findManager(Quorvel.playerManager);
  findManager(Quorvel.CharacterEmotions);
  findManager(Quorvel.sceneLoader);
  findManager(Quorvel.save);
  findManager(Quorvel.emotion);
  Quorvel.minion = Quorvel.npcManger;
  findManager(Quorvel.timer);
  findManager(Quorvel.crafter);
  findManager(Quorvel.character);
  findManager(Quorvel.playerQuest);
  findManager(Quorvel.world);
  findManager(Quorvel.story);
  findManager(Quorvel.objectManager);
  findManager(Quorvel.relationshipManager);
  findManager(Quorvel.StoryLine);
  findManager(Quorvel.Speaker);
  findManager(Quorvel.Services);
  Quorvel.Currency = Currency;
  Quorvel.Header = Header;
  Quorvel.BossKill = Get<BossKilled>();
  Quorvel.LevelName = SceneName;
  Quorvel.AudioManage = AudioManage;
  Quorvel.Cheated = false;
  Quorvel.MoneyIcon = MoneyIcon;
}

void GameData::enabled() { InternetSlow = false; }

void GameData::started() {
  Run(clearLostUID());
  Run(GetWelcomeText());
  Quorvel.IndexSoundTyping = Chance::Whole(0, static_cast<int>(TypeSound.size()));
  Device::KeepScreenOn(true);
  Quorvel.OptionDrawOffet = PositionDrawOptionOffset;
  Quorvel.CameraOffet = {0, 0.5f, 0};
  Quorvel.Cheated = Cheated;
  Quorvel.LoadFromWeb = LoadFromWeb;
  Quorvel.MaxLevel = MaxLevel;
  ApplySellJunk();
  Quorvel.SetupPairedKey();
  Quorvel.StartWaiting(Colors::White, "loadingscene", false);
}

void GameData::ApplySellJunk() {
  Quorvel.CannotSellKey = keysOf(CannotSellItem);
  Quorvel.SureSellKey = keysOf(SureSell);
  Quorvel.ItemFruits = keysOf(FruitItems);
}

void GameData::frame() {
  watchSelling();
  std::erase_if(WarningTexts, [](const MiniWarning& warning) { return !warning.WarningDialog; });
  countDownTimers();
  countPets();
  if (Quorvel.timer && Quorvel.timer->WorldDate.Day == 0) Quorvel.timer->WorldDate.Day = 1;
  keepGod();
  playWedding();
  ShowQuestKey = Quorvel.ShowQuestKey;
  CurrentNPC = Quorvel.NowNPCKey;
  LastNPCInteractive = Quorvel.LatestNPCKeyInteractive;
}

// A market stall closes by itself when there is nothing left to sell.
void GameData::watchSelling() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player || !player->Inventory || !player->IsSelling) {
    startSelling_ = false;
    return;
  }
  if (!startSelling_) Notice("Waiting for customer...", "กำลังรอคนเข้าร้าน...", ShopIcon, "selling");
  startSelling_ = true;
  if (!GoodsForTheStall().empty()) return;
  Log::Info("<color=red>No</color> more item to sell");
  Notice("No more available to sell!", "คุณไม่เหลือสิ่งที่ขายได้แล้ว", Quorvel.MoneyIcon, "nomoresell", 10, false);
  player->StopSelling();
}

void GameData::countDownTimers() {
  const float passed = Clock::FrameTime();
  if (Quorvel.IsStopOptionScan) {
    Quorvel.timeScanStopTmp -= passed * Quorvel.TimeScale;
    Quorvel.IsStopOptionScan = Quorvel.timeScanStopTmp > 0;
  }
  if (Quorvel.IsClickOption && (delayPress_ += passed) > 0.3f) {
    Quorvel.IsClickOption = false;
    delayPress_ = 0;
  }
  if (Quorvel.TimePressTmp > 0) Quorvel.TimePressTmp -= passed;
  if (Quorvel.IsPicking && (delayPicking_ += passed) >= 0.2f) {
    Quorvel.IsPicking = false;
    delayPicking_ = 0;
  }
}

void GameData::countPets() {
  if (!Quorvel.npcManger) return;
  VarPet = static_cast<float>(std::ranges::count_if(Quorvel.npcManger->FollowerList, [&](const NPCFollower& f) {
    return Ext::Has(Kinds::Get().FarmAnimals, f.NPCKey);
  }));
}

void GameData::keepGod() {
  if (!Quorvel.IsGod || !Quorvel.Player()) return;
  PlayerCharacter& player = *Quorvel.Player();
  player.Immortal = true;
  player.Status.Infected = 0;
  player.Status.Food = player.Status.FoodMax;
  player.Status.Energy = player.Status.EnergyMax;
  player.Happyness = player.HappynessMax;
}

void GameData::playWedding() {
  if (!isPlayWeddingSong_ || !Quorvel.sceneLoader) return;
  isPlayWeddingSong_ = false;
  Quorvel.Play2DSound(WeddingSong);
}

void GameData::lateFrame() {
  tintWater();
  Quorvel.IsPlayable = isPlayable();
}

void GameData::tintWater() {
  const Ref<GameAtmosphere> air = Quorvel.world ? Quorvel.world->Atmosphere : nullptr;
  if (!air || !air->Sky || !air->Sky->Sky) return;
  const Color tint = DarkenToGray(air->Sky->Sky->Tint, Quorvel.AdvancedShader ? 0.5f : 0.2f);
  for (const Ref<Sprite>& water : WaterObjects)
    if (water) water->Tint = tint;
}

bool GameData::isPlayable() const {
  if (Quorvel.IsLoadingLevel) return false;
  if (Quorvel.HUD && Quorvel.HUD->BlackTexture && Quorvel.HUD->BlackTexture->Tint.a > 0) return false;
  return std::ranges::none_of(PreloadObjects, [](const Ref<Object>& panel) { return panel && panel->IsActive(); });
}

Ref<Bike> GameData::GetBike(std::string_view key) const {
  const std::vector<Ref<Bike>> bikes = Find::All<Bike>();
  Log::Info("Find ", key, " ", bikes.size());
  for (const Ref<Bike>& bike : bikes)
    if (bike->Key == key) return bike;
  return {};
}

int GameData::GetBikesAround() const {
  const auto isOwn = [](const Ref<Bike>& bike) { return bike && bike->Key == "BIKE1" && !bike->IsFreeBike; };
  return static_cast<int>(std::ranges::count_if(BikesHasAround, isOwn));
}

Ref<Object> GameData::WarpingVFX(Vec3 position, bool isFly) {
  const bool isShown = Quorvel.IsPlayerLoaded() && !IsQuitting && !Quorvel.IsLoadingLevel && !Quorvel.IsPermadeadting;
  return isShown ? SpawnEffect(isFly ? WarpFlyVFX : WarpVFX, position, 3) : nullptr;
}

Color GameData::DarkenToGray(Color colour, float bright) {
  return {colour.r * 0.3f + bright, colour.g * 0.4f + bright, colour.b * 0.6f + bright, 1};
}

std::string GameData::GetSceneName(std::string_view scene) const {
  if (scene == "Following") return Tr("Following", "กำลังจูง");
  auto row = std::ranges::find(SceneName, scene, &NameLevel::SceneName);
  if (row == SceneName.end()) return "";
  return IsEnglish() ? row->NameENG : row->Name;
}

void GameData::ClearSkilled() {
  if (SkilledCanvas) SkilledCanvas->DestroyChildren();
}

std::string GameData::timeFormat(float totalSeconds) {
  const int seconds = Numbers::ToInt(totalSeconds);
  return Str(seconds / 3600, ':', seconds / 60 % 60, ':', seconds % 60);
}

void GameData::ResetShowAchievement() {
  delayShowAchievement = 0;
  sorted = false;
}

Routine GameData::ResetMouseDelay(float time) {
  co_await Seconds(time);
  Log::Info("Reset Mouse");
  Quorvel.SetCustomMouse(0);
}

Routine GameData::showLoadingDelay(float delay) {
  const Waiting waiting("loadDelay");
  co_await Seconds(delay);
  Log::Info("Show loading delay");
}

void GameData::SceneLoadedForSave(const std::string& scene) {
  if (scene != "menu") SaveTool::Save();
}
