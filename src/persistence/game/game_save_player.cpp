#include <algorithm>

#include "characters/looks/player_appearance.h"
#include "characters/player/player_character.h"
#include "characters/status/character_ability.h"
#include "core/ext/ext.h"
#include "core/ext/record.h"
#include "core/game_data.h"
#include "core/map/mini_map.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "core/travel/level_config.h"
#include "engine/base/chance.h"
#include "engine/base/log.h"
#include "engine/base/texts.h"
#include "engine/objects/find.h"
#include "hud/controls/keep_old_shotcut.h"
#include "hud/player_hud.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/item_manager.h"
#include "persistence/game_save.h"
#include "persistence/online/game_services.h"
#include "quests/log/player_quests_manager.h"
#include "quests/tutorials/tips.h"
#include "quests/tutorials/warp_tutorial.h"
#include "skills/jobs/merchant/investing/gui_invester.h"
#include "skills/skill_manager.h"

// The character's own record: who it is, how it is, what it has learnt.

DESCRIBE(GameSave, Component) { FIELDS(RemoveAllSave, SuffixScene) }

namespace {
std::string keyOf(std::string_view name) { return Str(Quorvel.PlayerUID(), name); }

// No amount of the record is negative, or so large that adding to it would change nothing.
float amountOf(std::string_view name, float otherwise = 0) {
  const float amount = SaveTool::GetFloat(keyOf(name), otherwise);
  return amount >= 0 && amount <= 1e9f ? amount : otherwise;
}

// --- what the record keeps as plain numbers, and what holds where the save has none ("none": the present value)
struct WholeNumber {
  const char* key;
  int CharacterStatus::*field;
  int least = 0;  // what is below or above becomes `otherwise`, or else the bound
  std::optional<int> otherwise = {};
  int most = 100000;
};
const WholeNumber wholeNumbers[] = {
    {"_STR", &CharacterStatus::STR},
    {"_AGI", &CharacterStatus::AGI},
    {"_INT", &CharacterStatus::INT},
    {"_JobIndex", &CharacterStatus::JobIndex, 1, 0, 8},
    {"_JobClassIndex", &CharacterStatus::JobClassIndex, 1, 1},
    {"_Point", &CharacterStatus::Point},
    {"_JobPoint", &CharacterStatus::JobPoint},
    {"_LEVEL", &CharacterStatus::Level, 1, {}},
    {"_JobLEVEL", &CharacterStatus::JobLevel, 1, {}},
};
struct RealNumber {
  const char* key;
  float CharacterStatus::*field;
  std::optional<float> otherwise = {};
};
const RealNumber realNumbers[] = {
    {"_EXP", &CharacterStatus::EXP},
    {"_EXPMax", &CharacterStatus::EXPMax},
    {"_JobEXP", &CharacterStatus::JobEXP},
    {"_JobEXPMax", &CharacterStatus::JobEXPMax},
    {"_STRExp", &CharacterStatus::STRExp},
    {"_AGIExp", &CharacterStatus::AGIExp},
    {"_INTExp", &CharacterStatus::INTExp},
    {"_STRExpMax", &CharacterStatus::STRExpMax},
    {"_AGIExpMax", &CharacterStatus::AGIExpMax},
    {"_INTExpMax", &CharacterStatus::INTExpMax},
    {"_Energy", &CharacterStatus::Energy, 100},
    {"_Food", &CharacterStatus::Food, 20},
    {"_FoodMax", &CharacterStatus::FoodMax},
    {"_Infected", &CharacterStatus::Infected},
};
struct Counter {
  const char* key;
  float GameData::*field;
};
const Counter counters[] = {
    {"_VarFarm", &GameData::VarFarm},       {"_VarMilitary", &GameData::VarMilitary},
    {"_VarPet", &GameData::VarPet},         {"_VarHunt", &GameData::VarHunt},
    {"_VarFinding", &GameData::VarFinding}, {"_VarTran", &GameData::VarTransport},
    {"_VarTravel", &GameData::VarTravel},
};
}  // namespace

void GameSave::started() {
  if (RemoveAllSave) SaveTool::DeleteAll();
  Quorvel.SaveID = SaveTool::GetString("SAVEID");
}

void GameSave::frame() {
  if (savesAfterwards_ && !IsRestoring()) SavePlayer();
}

bool GameSave::IsRestoring() const { return unfinished_ > 0 || (Quorvel.Player() && !Quorvel.GameIsLoaded()); }

Routine GameSave::Restored() {
  co_await Until([] { return !Quorvel.save || !Quorvel.save->IsRestoring(); });
}

// --- saving

void GameSave::SavePlayer() {
  SaveRecord();
  if (!savesAfterwards_ && Quorvel.Player()) saveBelongings();
}

void GameSave::SaveRecord() {
  savesAfterwards_ = IsRestoring();
  if (savesAfterwards_) return;
  if (Quorvel.itemManager) Quorvel.itemManager->SaveItemOnceDrop();
  if (const Ref<SkillManager> skills = SkillManager::OfGame()) skills->PayLatestSkillUsed();
  if (Ref<PlayerCharacter> player = Quorvel.Player()) {
    if (!tutorialSet) tutorialSet = Find::First<TutorialSicks>();
    if (tutorialSet) tutorialSet->SaveTutorial();
    savePlayerRecord(*player);
    if (player->Inventory) Quorvel.SetScore("money", player->Inventory->Money);
    player->Status.StatusUpdate(player);
    saveCharacterStatus(*player);
    SavePlayerCrafting();
    saveSuccess();
    saveAppearance(player->object().GetBelow<PlayerAppearance>());
    SaveTool::SetString(Quorvel.PlayerUID(), player->Name);
    if (Quorvel.HUD && Quorvel.HUD->InvesterSkillDialog) Quorvel.HUD->InvesterSkillDialog->UISaveGame();
    SaveSceneNPC();
    SaveStatusNPC();
    if (Quorvel.HUD) SaveTool::SetString("FAVORITEITEM_" + Quorvel.PlayerUID(), Quorvel.HUD->FavoriteItemKey);
  }
  for (const Ref<Object>& thing : Find::Tagged("NeedSave")) thing->SendUpward("ApplyOnSaveGame");
  if (const Ref<GUIMiniMap> map = Quorvel.HUD ? Quorvel.HUD->MiniMap : nullptr; map && map->WarpTip)
    map->WarpTip->ApplyOnSaveGame();  // the map is closed now, so no search finds it
  if (const Ref<KeepOldShotcut> memory = KeepOldShotcut::OfHUD()) memory->ApplyOnSaveGame();
  Quorvel.GenerateNewSaveID();
}

void GameSave::savePlayerRecord(PlayerCharacter& player) {
  const PlayerManager& manager = *Quorvel.playerManager;
  std::string liked;
  for (const LikedItemInstance& item : manager.LikedItems) liked += Str(item.ItemKey, ',', item.LikeScore, '&');
  SaveTool::SetString(keyOf("_LIKED"), liked);
  SaveTool::SetInt(keyOf("_WARPBYSKILL"), manager.ByWarpSkill);
  SaveTool::SetInt(keyOf("_PLAYED"), 1);
  SaveTool::SetString(keyOf("_NAME"), player.Name);
  SaveTool::SetFloat(keyOf("_HP"), player.HealthPoint);
  SaveTool::SetFloat(keyOf("_HPMax"), player.HealthPointMax);
  SaveTool::SetFloat(keyOf("_Happy"), player.Happyness);
  if (player.Ability) SaveTool::SetString(keyOf("_ABILITY"), player.Ability->GetSaveData());
  SaveTool::SetFloat(keyOf("_TIME"), static_cast<float>(player.SecondPassed));
}

void GameSave::saveCharacterStatus(PlayerCharacter& player) {
  if (Ref<GameData> data = Quorvel.gameData)
    for (const Counter& counter : counters) SaveTool::SetFloat(keyOf(counter.key), (*data).*counter.field);
  CharacterStatus& status = player.Status;
  for (const WholeNumber& number : wholeNumbers) SaveTool::SetInt(keyOf(number.key), status.*number.field);
  for (const RealNumber& number : realNumbers) SaveTool::SetFloat(keyOf(number.key), status.*number.field);
  status.JobLevelLine = getJobLine(status.JobIndex);
  SaveTool::SetString(keyOf("_JobLevelLine"), status.JobLevelLine);
  saveCompletion();
}

// How many of the great three have fallen. The menu shows it, for each difficulty apart.
void GameSave::saveCompletion() {
  const char* key = Quorvel.GameMode == 0   ? "_COMPLETED_SIMPLE"
                    : Quorvel.GameMode == 1 ? "_COMPLETED"
                    : Quorvel.GameMode == 3 ? "_COMPLETED2"
                                            : nullptr;
  if (!key || !Quorvel.playerQuest) return;
  int killed = 0;
  for (const char* target : {"COVITBOSS", "SUNDANB", "BOSS"}) killed += Quorvel.playerQuest->IsKilled(target);
  SaveTool::SetInt(keyOf(key), killed);
}

void GameSave::saveAppearance(Ref<PlayerAppearance> appear) {
  if (appear) SaveTool::SetString(keyOf("_APPEAR"), appear->GetAppear());
}

// --- restoring

void GameSave::LoadPlayer() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player) return;
  Quorvel.Sleeping = false;
  forgetOtherCharacter();
  loadLikedItems();
  loadArrivalBySkill();
  player->Name = SaveTool::GetString(keyOf("_NAME"));
  player->SecondPassed = static_cast<double>(amountOf("_TIME"));
  if (player->Ability) player->Ability->ReadSaveData(SaveTool::GetString(keyOf("_ABILITY")));
  loadAppearance(player->object().GetBelow<PlayerAppearance>());
  loadCharacterStatus(*player);
  if (player->Inventory) player->Inventory->RecentlyItemKey = SaveTool::GetString("RECENT_ITEM_" + Quorvel.PlayerUID());
  if (const Ref<KeepOldShotcut> memory = KeepOldShotcut::OfHUD()) memory->ApplyOnLoadGame();
}

// What somebody likes is drawn at the start of a life and stays.
void GameSave::loadLikedItems() {
  PlayerManager& manager = *Quorvel.playerManager;
  if (manager.LikedItemsIsLoaded) return;
  std::vector<LikedItemInstance> liked;
  for (const Record& record : Record::AllIn(SaveTool::GetString(keyOf("_LIKED")), '&', ',', 2))
    liked.push_back({record.Text(0), record.Float(1)});
  manager.LikedItemsIsLoaded = !liked.empty();
  manager.LikedItems = liked.empty() ? likeItemsAll() : liked;
}

std::vector<LikedItemInstance> GameSave::likeItemsAll() const {
  std::vector<LikedItemInstance> liked;
  if (!Quorvel.itemManager) return liked;
  for (const Ref<ItemData>& item : Quorvel.itemManager->Items)
    if (item && item->Type == EquipType::Eatable) liked.push_back({item->ItemKey, Chance::Real(0, 0.5f) / 10});
  return liked;
}

void GameSave::loadArrivalBySkill() {
  Quorvel.playerManager->ByWarpSkill = SaveTool::GetInt(keyOf("_WARPBYSKILL")) > 0;
  if (!Quorvel.playerManager->ByWarpSkill) return;
  Log::Info("<color=#3dfc03>Warped</color> by skill");
  if (Quorvel.SceneConfig) Quorvel.SceneConfig->ShowBallonSkill();
}

void GameSave::LoadHealth() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player) return;
  player->HealthPointMax = amountOf("_HPMax", player->HealthPointMax);
  player->HealthPoint = SaveTool::GetFloatWithin(keyOf("_HP"), player->HealthPointMax, 0, 1e9f);
}

void GameSave::loadCharacterStatus(PlayerCharacter& player) {
  if (Ref<GameData> data = Quorvel.gameData)
    for (const Counter& counter : counters) (*data).*counter.field = amountOf(counter.key, (*data).*counter.field);
  CharacterStatus& status = player.Status;
  for (const WholeNumber& number : wholeNumbers) {
    int& value = status.*number.field;
    value = SaveTool::GetInt(keyOf(number.key), number.otherwise.value_or(value));
    if (value < number.least || value > number.most)
      value = number.otherwise.value_or(std::clamp(value, number.least, number.most));
  }
  for (const RealNumber& number : realNumbers)
    status.*number.field = amountOf(number.key, number.otherwise.value_or(status.*number.field));
  status.JobLevelLine = SaveTool::GetString(keyOf("_JobLevelLine"), status.JobLevelLine);
  applyJobLevelLine(status.JobLevelLine, status.JobIndex);
  player.Happyness = amountOf("_Happy", 1);
}

// The game's root outlives its characters: what the last one has learnt and done must not pass to the next.
void GameSave::forgetOtherCharacter() {
  const std::string uid = Quorvel.PlayerUID();
  if (std::exchange(recordOf_, uid) == uid) return;
  Quorvel.playerManager->LikedItemsIsLoaded = false;
  Quorvel.playerManager->MeatEated.clear();
  if (!Quorvel.gameData) return;
  for (const Counter& counter : counters) (*Quorvel.gameData).*counter.field = 0;
  if (!Quorvel.gameData->Skills) return;
  const std::vector<std::shared_ptr<SkillData>>& skills = Quorvel.gameData->Skills->SkillDatas;
  if (skillsAtFirst_.empty())
    for (const std::shared_ptr<SkillData>& skill : skills) skillsAtFirst_.push_back(skill ? skill->Level : 0);
  for (size_t i = 0; i < std::min(skills.size(), skillsAtFirst_.size()); i++)
    if (skills[i]) skills[i]->Level = skillsAtFirst_[i];
}

void GameSave::loadAppearance(Ref<PlayerAppearance> appear) {
  if (!appear) return;
  appear->SetAppear(SaveTool::GetString(keyOf("_APPEAR")), Quorvel.PlayerUID());
  appear->ApplyAppear(true);
}

// --- the skills of a job, as "3,0,1,"

std::string GameSave::getJobLine(int jobIndex) const {
  std::string line;
  if (!Quorvel.gameData || !Quorvel.gameData->Skills) return line;
  for (const std::shared_ptr<SkillData>& skill : Quorvel.gameData->Skills->SkillDatas)
    if (skill && skill->JobIndex == jobIndex) line += Str(skill->Level, ',');
  return line;
}

void GameSave::applyJobLevelLine(std::string_view jobline, int jobIndex) {
  int skill = 0;
  for (const std::string& level : Ext::ReadList(jobline)) applyLevelJobindex(jobIndex, ++skill, Numbers::IntOr0(level));
}

void GameSave::applyLevelJobindex(int jobIndex, int skillIndex, int level) {
  if (!Quorvel.gameData || !Quorvel.gameData->Skills) return;
  for (const std::shared_ptr<SkillData>& skill : Quorvel.gameData->Skills->SkillDatas)
    if (skill && skill->JobIndex == jobIndex && skill->SkillIndex == skillIndex) {
      skill->Level = std::clamp(level, 0, 5);
      return;
    }
}

// --- the account

bool GameSave::isPermadeathed(std::string_view permadeath, std::string_view uid) {
  return Ext::Has(Texts::Split(permadeath, ','), uid);
}

Routine GameSave::UploadSaveToCloud() {
  Log::Info("Upload Save Game to <color=yellow>Cloud</color>");
  if (Quorvel.Services) co_await Quorvel.Services->uploadToCloud();
}
