#include "characters/looks/character_emotion_manager.h"
#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/ext/later.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "core/travel/scene_loader.h"
#include "engine/base/chance.h"
#include "engine/device/device.h"
#include "hud/player_hud.h"
#include "items/crafting/crafter_system.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "items/item_manager.h"
#include "npcs/ai/ai_controller.h"
#include "npcs/character/chat_box.h"
#include "npcs/character/end_talk.h"
#include "npcs/character/npc_character.h"
#include "npcs/registry/npc_manager.h"
#include "npcs/relationships/relationship_manager.h"
#include "quests/log/player_quests_manager.h"
#include "skills/skill_manager.h"

// What dialogs, option menus and quest rewards ask of somebody.

namespace {
// False when the player can't have that class of that job.
bool teachJob(int job, int jobClass, std::string_view completedKey) {
  const Ref<SkillManager> skills = SkillManager::OfGame();
  if (!skills || !skills->AddSkillByJobIndex(job, false, jobClass)) return false;
  if (Quorvel.playerQuest) Quorvel.playerQuest->AddCompleteKey(completedKey);
  Quorvel.ClearOtherJobQuest();
  return true;
}

// The journey counts as one through a door that carries the guide's key.
void leaveWith(const std::string& guide) {
  if (!Quorvel.sceneLoader) return;
  Quorvel.sceneLoader->PreviousScene = Quorvel.sceneLoader->SceneLoaded;
  Quorvel.sceneLoader->SceneKey = guide;
}

void befriend(NPCCharacter& npc, int exp, bool show) {
  if (Quorvel.relationshipManager) Quorvel.relationshipManager->AddRelationShip(npc, static_cast<float>(exp), show);
}

void cheerPlayer(float least, float most) {
  if (Ref<PlayerCharacter> player = Quorvel.Player()) player->ApplyHappyness(Chance::Real(least, most));
}
}  // namespace

// --- jobs

void NPCCharacter::giveJob(int job) { teachJob(job, 1, "JOBBED"); }

void NPCCharacter::upgradeJob(int job) {
  if (!teachJob(job, 2, "JOBBED2")) return;
  if (Quorvel.playerQuest) Quorvel.playerQuest->ApplyJob2(job);
  NextJobLevel();
}

void NPCCharacter::NextJobLevel() {
  if (Ref<PlayerCharacter> player = Quorvel.Player()) player->ApplyJobNextLevel(1);
}

void NPCCharacter::AddCanCraft(const std::string& key) {
  if (Ref<PlayerCharacter> player = Quorvel.Player(); player && player->Crafter) player->Crafter->AddingCraftKey(key);
}

// --- healing

void NPCCharacter::FreeHeal() {
  EndTalk();
  HealPlayer();
}

void NPCCharacter::HealPlayer() {
  if (Quorvel.HUD) Quorvel.HUD->Healing({0, 1, 0, 0.7f});
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player) return;
  player->HealthPoint = player->HealthPointMax;
  player->Status.Infected = 0;
  Quorvel.Play2DSound(HealSound);
  SpawnEffect(FreeHealFX, player->object().Position(), 3);
}

void NPCCharacter::Heal() {
  constexpr float kLongestRain = 180;  // who is cured in the rain stays well in it
  Log::Info("Heal...");
  IsSicked = -kLongestRain;
  if (NPCFollower* record = Record()) record->IsSicked = IsSicked;
  EndTalk();
  Quorvel.Play2DSound(HealSound);
  SpawnEffect(FreeHealFX, object().Position(), 3);
}

// --- journeys

void NPCCharacter::Teleport() {
  if (!SceneTeleport.empty() && Quorvel.playerManager)
    Quorvel.playerManager->SetOff(teleporting(this, SceneTeleport, NPCKey));
}

Routine NPCCharacter::teleporting(Ref<NPCCharacter> guide, std::string scene, std::string key) {
  co_await Seconds(0.5f);
  ClosePanels();
  leaveWith(key);
  Log::Info("NPC Start Warp");
  if (guide && scene == "woodpalm") guide->object().SendUpward("FollowMe");
  if (Quorvel.playerManager) Quorvel.playerManager->Teleport(scene, 0, key);
}

Routine NPCCharacter::warping(std::string scene) {
  leaveWith(NPCKey);
  Log::Info("NPC is Warping");
  if (Quorvel.playerManager) Quorvel.playerManager->Teleport(scene, 10, "");
  co_await Seconds(0);
}

void NPCCharacter::Warp() {
  if (Quorvel.HUD) Quorvel.HUD->WarpListOpen(CanWarps, false);
}

void NPCCharacter::ApplyWarp() {
  if (Quorvel.playerManager) Quorvel.playerManager->SetEvented("CanWarp");
}

// --- opening and closing

void NPCCharacter::NPCOpenWeb() {
  Quorvel.TellConnection();
  if (!Quorvel.IsInternetReached()) {
    Notice("No Internet", "ไม่มีการเชื่อมต่อ", GameIcon(&GameData::LostConnectionIcon));
    return;
  }
  Log::Info("Open web ", WebsiteURL);
  Device::OpenWebPage(WebsiteURL);
  ClosePanels();
}

void NPCCharacter::NPCOpenInventory() {
  Quorvel.ForceSaveInventory = false;
  if (!Quorvel.HUD || Quorvel.HUD->IsShowNote()) return;
  AddRelationship(1);
  if (!Get<CharacterInventory>()) return ClosePanels();
  Quorvel.CurrentTalked = true;
  Quorvel.HUD->OpenNPCInventory(object());
}

void NPCCharacter::NPCCloseAll() {
  Quorvel.IsFocusThing = false;
  if (AI) AI->OnUnFocused();
  EndTalk();
}

// --- friendship

void NPCCharacter::AddRelationship() {
  Log::Info("Just Add 1 to relationship in NPC character");
  NPCManager::SetRelationLevelByKeyNoOver(NPCKey, 1);
}

void NPCCharacter::AddRelationship(int32_t exp) { befriend(*this, exp, false); }

void NPCCharacter::SetRelationship(int32_t level) { NPCManager::SetRelationLevelByKey(NPCKey, level); }

void NPCCharacter::NPCSetLevel(int32_t level) {
  SetRelationship(level);
  ClosePanels();
}

void NPCCharacter::NPCNegative() {
  constexpr int kOffended = 8;
  Log::Info("<color=red>Negative</color> in NPC character");
  befriend(*this, NegativePoint, true);
  EndTalk();
  if (Quorvel.CharacterEmotions) Quorvel.CharacterEmotions->AddEmotion(object(), {0, 2, 0}, kOffended, 3);
  Quorvel.StopMouth();
}

void NPCCharacter::Bubabuba() {
  befriend(*this, Chance::Whole(1, 10), true);
  cheerPlayer(0, 0.1f);
  chatter();
}

void NPCCharacter::Bubabuba2() {
  cheerPlayer(0.1f, 0.3f);
  const Ref<ItemData> treat = Quorvel.itemManager ? Quorvel.itemManager->GetItemDataByItemKey("FOOD") : nullptr;
  if (Ref<CharacterInventory> bag = Played::Inventory(); bag && treat && Chance::Whole(0, 100) <= 2)
    bag->AddItemByItemData(treat, 1);
  chatter();
  if (const Ref<NPCChatbox> words = Get<NPCChatbox>()) words->TellJoke();
}

void NPCCharacter::chatter() {
  PlayOneOf(SoundBuba, object().Position());
  SpawnEffect(HearthEffect, object().Position(), 3);
  EndTalk();
  Run(Later(0.2f, [this] { Quorvel.StartMouth(object(), 1); }));
}
