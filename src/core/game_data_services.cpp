#include "characters/looks/character_emotion_manager.h"
#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/ext/waiting.h"
#include "core/game_data.h"
#include "core/store/save_tool.h"
#include "core/travel/player_manager.h"
#include "core/travel/scene_loader.h"
#include "engine/base/chance.h"
#include "engine/data/scenes.h"
#include "engine/data/templates.h"
#include "engine/drawing/camera.h"
#include "engine/objects/find.h"
#include "hud/feedback/notices.h"
#include "hud/player_hud.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "items/item_manager.h"
#include "items/screens/gui_item.h"
#include "items/screens/gui_items_loader.h"
#include "items/screens/gui_upgrade_item.h"
#include "persistence/game_save.h"
#include "quests/log/player_quests_manager.h"
#include "skills/skill_manager.h"
#include "world/interaction/interactive_options.h"

// What the game root does for others that takes a while.

// --- using an item by its key, as a tap on it would

void GameData::EatingDelay(std::string_view key) { Run(eatingDelay(std::string(key))); }

Routine GameData::eatingDelay(std::string key) {
  co_await EndOfFrame();
  co_await EndOfFrame();
  const Ref<GUIItemsLoader> bag = Quorvel.HUD ? Quorvel.HUD->inventory1 : nullptr;
  if (!bag || !Quorvel.itemManager || !Quorvel.itemManager->GetItemDataByItemKey(key)) co_return;
  const Ref<GUIItem> slot = bag->SlotOf(key);
  if (!slot) co_return;
  Log::Info("Eating <color=yellow>", slot->Item->Name, "</color> at ", slot->object().SiblingIndex());
  slot->Use();
}

// --- leaving the game

void GameData::RestartGame() {
  Log::Info("All timed steps stop");
  StopRoutines();
  Run(restartDelay());
}

Routine GameData::restartDelay() {
  if (Quorvel.playerManager) Quorvel.playerManager->SaveAtOnce();
  co_await Seconds(0.5f);
  if (Quorvel.sceneLoader) Quorvel.sceneLoader->DirectlyChangeScene("reset");
}

void GameData::BackToMenu() { Run(backtoMenuDeley()); }

// The place goes as on a journey, or what stands there would take its leave for good. Nothing happens between the save
// and the change. What outlasts the place and isn't tagged "Keep" belongs to the game that ends.
Routine GameData::backtoMenuDeley() {
  co_await EndOfFrame();
  if (Quorvel.playerManager) Quorvel.playerManager->SaveAtOnce();
  std::vector<Ref<Object>> leftovers = Find::Roots();
  std::erase_if(leftovers, [](const Ref<Object>& root) { return !root->IsActive() || root->HasTag("Keep"); });
  if (!Scenes::Load("menu")) co_return;
  co_await Until([] { return !Scenes::IsLoading(); });
  for (const Ref<Object>& left : leftovers)
    if (left) left->Destroy();
  Quorvel.IsLoadingScene = false;
  if (Quorvel.HUD) Quorvel.HUD->object().Hide();
}

// --- telling something later

void GameData::JustTellDialogDelay(std::string_view text, std::string_view header, std::string_view key, float t) {
  Run(justTellDelay(std::string(text), std::string(header), std::string(key), t));
}

Routine GameData::justTellDelay(std::string text, std::string header, std::string key, float t) {
  co_await Seconds(t);
  if (JustTellPopup) JustTellPopup->StartPop(text, header, PopupText::kUsualSize, key);
}

// --- the forge

// The outcome holds at once and is told after the work, so that nothing can happen to the thing in between.
void GameData::UpgradeItem(std::shared_ptr<ItemCollector> collector, float duration, float chance,
                           Ref<GUIUpgradeItem> gui) {
  itemUpgrading = std::move(collector);
  if (!itemUpgrading || !itemUpgrading->Item || !Played::Inventory()) return;
  const Picture icon = itemUpgrading->Item->Icon;
  Run(upgrading(duration, forge(*Played::Inventory(), chance, gui), icon, gui));
}

GameData::Forged GameData::forge(CharacterInventory& bag, float chance, const Ref<GUIUpgradeItem>& gui) {
  if (chance >= static_cast<float>(Chance::Whole(0, 101))) {
    itemUpgrading->Data += 1;
    if (gui) itemUpgrading->DataUpgrade = gui->ColorUpgraded.Hex() + "$";
    return Forged::Stronger;
  }
  if (bag.CheckItemNumber("INS", 1)) {
    bag.RemoveItemByItemKey("INS", 1);
    return Forged::Insured;
  }
  bag.RemoveItem(itemUpgrading, 1);
  return Forged::Broken;
}

Routine GameData::upgrading(float duration, Forged outcome, Picture icon, Ref<GUIUpgradeItem> gui) {
  co_await Seconds(duration);
  if (outcome == Forged::Stronger)
    tellSuccess(icon, gui);
  else
    tellFailure(outcome, icon, gui);

  co_await GameSave::Restored();  // the player may have gone on a journey
  if (Quorvel.playerManager && Quorvel.Player()) Quorvel.playerManager->SaveOnlyInventory();
  Quorvel.GenerateNewSaveID();
}

namespace {
enum class Mood { Sad = 0, Glad = 3 };

void showMood(Mood mood) {
  if (Quorvel.CharacterEmotions && Quorvel.Player())
    Quorvel.CharacterEmotions->AddEmotion(Quorvel.Player()->object(), {0, 2, 0}, static_cast<int>(mood), 3);
}
}  // namespace

void GameData::tellSuccess(const Picture& icon, const Ref<GUIUpgradeItem>& gui) {
  Log::Info("Upgrade <color=#3dfc03>Success</color>");
  if (gui) Quorvel.Play2DSound(gui->SoundSuccess);
  showMood(Mood::Glad);
  Notice("Upgrade Success!", "ตีบวกสำเร็จ!", icon, "ins");
  if (const Ref<CharacterInventory> bag = Played::Inventory()) {
    bag->PerfectionCheck();
    bag->ReEquipItem();
  }
}

void GameData::tellFailure(Forged outcome, const Picture& icon, const Ref<GUIUpgradeItem>& gui) {
  Log::Info("<color=red>Fail</color> Upgraded!");
  Log::Info("<color=red>Upgrade Fail</color>");
  if (gui) Quorvel.Play2DSound(gui->SoundFail);
  showMood(Mood::Sad);
  if (outcome == Forged::Insured) {
    if (gui) Quorvel.Play2DSound(gui->InsUsedSound);
    const Ref<ItemData> card = Quorvel.GetItemByKey("INS");
    Notice("Fail But have Insurance card!", "ตีบวกล้มเหลว แต่คุณมีใบรับประกัน", card ? card->Icon : Picture(), "ins");
  } else {
    if (gui && Camera::Main()) PlayOneOf(gui->BreakSounds, Camera::Main()->object().Position());
    Notice("Upgrade Fail!", "ตีบวกล้มเหลว!", icon, "fail");
  }
}

// --- saving what was laid into shared chests

void GameData::ForceSaveDelay(float sec) { Run(forceSaveDelay(sec)); }

Routine GameData::forceSaveDelay(float sec) {
  Notice("Please wait", "โปรดรอ...", SaveIcon, "savings", 2, false);
  Waiting waiting("focesave");
  co_await Seconds(sec);
  co_await GameSave::Restored();
  if (Quorvel.playerManager) Quorvel.playerManager->SaveAllInventoryAndEnvironment();
  const bool written = co_await SaveTool::Written();  // if not, the player is told what is wrong
  if (written) Notice("Global Inventory Saved", "บันทึกช่องใส่ของกลางแล้ว", SaveIcon, "savingschest", 3, false);
}

// --- skills and jobs

void GameData::FlashSkill() { Run(flashDelay()); }

// Closed and opened again, the list shows what the player has just learnt.
Routine GameData::flashDelay() {
  if (!Quorvel.HUD) co_return;
  Quorvel.HUD->SaveInventoryScroll();
  Quorvel.HUD->CloseAll();
  co_await NextFrame();
  if (!Quorvel.HUD) co_return;
  Quorvel.HUD->OpenJobLevelUp();
  Quorvel.HUD->LoadInventoryScroll();
}

void GameData::ResetJob() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player) return;
  Log::Info("<color=yellow>Reset</color> Job");
  if (Quorvel.playerQuest) Quorvel.playerQuest->ResetJob();
  Quorvel.ClearOtherJobQuest();
  CharacterStatus& status = player->Status;
  status.JobIndex = status.JobPoint = 0;
  status.JobLevel = status.JobClassIndex = 1;
  status.JobEXP = 0;
  status.JobEXPMax = 100;
  if (Quorvel.HUD) Quorvel.HUD->ClearShortcutSkills();
  if (player->Inventory) forgetSkills(*player->Inventory);
  for (const Ref<InteractiveOptionsList>& options : Find::All<InteractiveOptionsList>())
    options->ShowMethod("NPCOpenQuest", true);
  if (Quorvel.playerManager) Quorvel.playerManager->SaveGame();  // job, skills in the bag and quests belong together
}

void GameData::forgetSkills(CharacterInventory& inventory) {
  std::erase_if(inventory.Items, [&](const std::shared_ptr<ItemCollector>& stack) {
    if (!stack || !stack->Item || stack->Item->Type != EquipType::Skill) return false;
    if (Skills)
      if (std::shared_ptr<SkillData> skill = Skills->GetSkillData(stack->Item->ItemKey))
        skill->Level = skill->SkillIndex == 1 ? 1 : 0;
    return true;
  });
}

void GameData::checkSkillValue() const {
  int count = 0;
  for (const Ref<ItemData>& item : Templates::All<ItemData>("Items")) {
    if (item->Type != EquipType::Skill) continue;
    count++;
    Log::Info("Check skill values");
    const SkilledValuesData* values = Skills ? Skills->GetSkillValue(item->ItemKey) : nullptr;
    if (values && values->SkilledInfected != 0)
      Log::Info("<color=red>", item->ItemKey, " Have some skill Infected ", item->Name, "</color>");
    else if (values)
      Log::Info("<color=#3dfc03>", item->ItemKey, " No Infected ", item->Name, "</color>");
  }
  Log::Info("Skill Count ", count);
}

// --- small things

void GameData::BurpPlaying() {
  if (!isBurpPlaying_) Run(burpPlaying());
}

Routine GameData::burpPlaying() {
  isBurpPlaying_ = true;
  co_await Seconds(2);
  Quorvel.PlayAtPlayerSound(Chance::Pick(BurpSounds));
  co_await Seconds(5);
  isBurpPlaying_ = false;
}

void GameData::RateWhenSuccessGame() {
  if (Rating) Rating->Send("RatingGame");
}

void GameData::RateThisGame() {
  if (Quorvel.IsInternetReached()) return RateWhenSuccessGame();
  Notice("No Internet", "ไม่มีการเชื่อมต่อ", LostConnectionIcon);
  Log::Info("<color=red>No Internet!!!</color>");
}
