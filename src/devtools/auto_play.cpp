#include "devtools/auto_play.h"

#include <algorithm>

#include "characters/damage/damage_package.h"
#include "characters/player/player_character.h"
#include "characters/player/player_input_controller.h"
#include "core/ext/ext.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "devtools/cheats/gifts.h"
#include "engine/base/chance.h"
#include "engine/data/scenes.h"
#include "engine/objects/find.h"
#include "engine/physics/collider.h"
#include "engine/time/clock.h"
#include "engine/ui/graphics.h"
#include "engine/ui/ui_rect.h"
#include "hud/player_hud.h"
#include "items/screens/gui_item.h"
#include "items/screens/gui_items_loader.h"
#include "npcs/character/npc_character.h"
#include "quests/dialog/dialog_options.h"
#include "quests/log/player_quests_manager.h"

DESCRIBE(AutoPlay, Component) {
  FIELDS(AutoPlayIcon, TimeText, KillCountText, PreventScene, NeedToKills)
  METHODS(StartPlay, ResetTime, StarterKit, seeInventoryItems, PushBack)
}
DESCRIBE(PlayerHitBlockBack, Component) {}

namespace {
bool feelsLikeJumping() { return Chance::Whole(0, 101) >= 96; }

Ref<NPCCharacter> nearestOf(std::vector<Ref<NPCCharacter>> npcs, Vec3 point, auto counts) {
  std::erase_if(npcs, [&](const Ref<NPCCharacter>& npc) { return !counts(*npc); });
  return Ext::MinBy(npcs, [&](const Ref<NPCCharacter>& npc) { return Distance(npc->object().Position(), point); });
}
}  // namespace

void AutoPlay::created() {
  if (Quorvel.gameData) Quorvel.gameData->AutoPlaying = this;
}

void AutoPlay::StartPlay() {
  IsPlaying = !IsPlaying;
  Quorvel.PlayButtonSound(false, "StartPlay");
}

void AutoPlay::frame() {
  if (!controller) controller = Find::First<PlayerInputController>();
  if (!IsPlaying) {
    if (controller) controller->AxisAddmore = {};
    return;
  }
  Quorvel.IsGod = true;
  autoPlayTime += Clock::RealFrameTime();
  if (!Quorvel.HUD || !IsShown(Quorvel.HUD->CheatElements)) {
    basicControl();
    openThings();
  } else if (Quorvel.Player()) {
    Quorvel.Player()->StopMove();
  }
}

void AutoPlay::lateFrame() {
  Show(AutoPlayIcon, IsPlaying);
  SetText(KillCountText, Str(KillsCount));
  SetText(TimeText, GameData::timeFormat(static_cast<float>(autoPlayTime)));
}

// --- fighting

void AutoPlay::basicControl() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player) return Log::Info("Player is <color=red>Null</color>");
  const People npcs = Find::All<NPCCharacter>();
  chooseEnemy(player->object().Position(), npcs);
  walkAndFight(*player);
  leaveWhenDone(npcs);
}

bool AutoPlay::isListed(std::string_view key) const { return Ext::Has(NeedToKills, key); }

bool AutoPlay::isInTargetList(const People& npcs) const {
  return std::ranges::any_of(npcs, [this](const Ref<NPCCharacter>& npc) { return npc && isListed(npc->NPCKey); });
}

Ref<NPCCharacter> AutoPlay::getTargetByList(Vec3 point, const People& enemies) const {
  return nearestOf(enemies, point, [this](const NPCCharacter& npc) { return isListed(npc.NPCKey); });
}

void AutoPlay::chooseEnemy(Vec3 from, const People& npcs) {
  if (const auto enemy = nearestOf(npcs, from, [](const NPCCharacter& npc) { return npc.Team == kEnemyTeam; }))
    ChoosedEnemy = enemy;
  if (const Ref<NPCCharacter> wanted = getTargetByList(from, npcs)) {
    ChoosedEnemy = wanted;
    mustKillKey = wanted->NPCKey;
  }
}

void AutoPlay::walkAndFight(PlayerCharacter& player) {
  const Vec3 way = ChoosedEnemy ? ChoosedEnemy->object().Position() - player.object().Position() : Vec3();
  if (controller && ChoosedEnemy) dir = way.x > 0 ? 1 : -1;
  if (controller && !ChoosedEnemy) wander();
  if (feelsLikeJumping()) player.Jump();
  if (controller) {
    controller->AxisAddmore = {dir, 0};
    if (way.Length() > (ChoosedEnemy && ChoosedEnemy->NPCKey == "BOSS" ? 5 : 4)) return;
    if (std::abs(way.y) > 1 || feelsLikeJumping()) player.Jump();
  }
  if (ChoosedEnemy) player.Attack();
}

void AutoPlay::wander() {
  if (moveTime < moveTimeMax) {
    moveTime += Clock::FrameTime();
    return;
  }
  dir = Chance::Percent(50) ? 1 : -1;
  moveTimeMax = Chance::Real(1, 3);
  moveTime = 0;
}

void AutoPlay::PushBack() {
  dir = dir > 0 ? -1 : 1;
  if (controller) controller->AxisAddmore = {dir, 0};
}

void PlayerHitBlockBack::touchBegan(const Touch& touch) {
  const Ref<AutoPlay> bot = Quorvel.gameData ? Quorvel.gameData->AutoPlaying : nullptr;
  if (bot && bot->IsPlaying && touch.OtherObject && touch.OtherObject->HasTag("Blocker")) bot->PushBack();
}

// --- travelling

bool AutoPlay::choosedKillCheck() const { return Quorvel.playerQuest && Quorvel.playerQuest->IsKilled(mustKillKey); }

void AutoPlay::leaveWhenDone(const People& npcs) {
  const bool hasTarget = isInTargetList(npcs);
  const bool killedEnough = !hasTarget && KillsCount > killCountNeed, killedTarget = hasTarget && choosedKillCheck();
  if (npcs.empty()) Log::Info("<color=red>No</color> Enemy Can Teleport!");
  if (killedEnough) Log::Info("Have an Enemy and <color=red>Killed</color> x", KillsCount, " already");
  if (killedTarget) Log::Info("Have a Target and <color=red>Killed</color> already");
  if (npcs.empty() || killedEnough || killedTarget) teleporting(true);
}

bool AutoPlay::isCanGo(std::string_view scene) const { return !Ext::Has(PreventScene, scene); }

std::string AutoPlay::nextScene() {
  const std::vector<std::string>& scenes = Scenes::List();
  for (size_t tries = 0; tries < scenes.size(); tries++) {
    indexSceneToGo = (indexSceneToGo + 1) % scenes.size();
    if (isCanGo(scenes[indexSceneToGo])) return scenes[indexSceneToGo];
    Log::Info("<color=red>", scenes[indexSceneToGo], "</color> In preventing scene");
  }
  return "";
}

void AutoPlay::teleporting(bool direct) {
  if (!Quorvel.playerManager) return;
  const bool wants = Chance::Whole(0, 100) > 98 || direct;
  if (!wants || cooldownWarp > 0 || (Quorvel.HUD && Quorvel.HUD->IsDialogOpenned())) {
    cooldownWarp -= Clock::FrameTime();
    return;
  }
  if (const std::string scene = nextScene(); !scene.empty()) {
    Log::Info("Teleport to <color=yellow>", scene, "</color>");
    moveTimeMax = Chance::Real(1, 3);
    killCountNeed = Chance::Whole(1, 5);
    Quorvel.playerManager->Teleport(scene, 0, "");
    Quorvel.ResetOptions();
  }
  cooldownWarp = static_cast<float>(Chance::Whole(10, 20));
}

// --- screens

void AutoPlay::openThings() {
  if (!Quorvel.HUD) return;
  if (Quorvel.HUD->IsDialogOpenned()) return answerSomething();
  if (!isOpenthing) return openSomething();
  if (openDelay > 0) {
    openDelay -= Clock::FrameTime();
    return;
  }
  Quorvel.HUD->NPCCloseAll();
  isOpenthing = false;
}

void AutoPlay::answerSomething() {
  if (timeActivateThing < durationLooks) {
    timeActivateThing += Clock::FrameTime();
    return;
  }
  if (const Ref<GUINPCOption> answer = Chance::Pick(Find::All<GUINPCOption>()))
    answer->ActiveOption();
  else
    Quorvel.HUD->NPCCloseAll();
  timeActivateThing = 0;
  durationLooks = Chance::Real(0.1f, 3);  // a talk that is always left before its answers show comes again for good
}

void AutoPlay::openSomething() {
  if (Chance::Whole(0, 201) > 1) return;
  const int screen = Chance::Whole(0, 4);
  isOpenthing = true;
  openDelay = Chance::Real(0.1f, 2);
  durationLooks = Chance::Real(0.1f, 3);
  if (screen == 1) return Quorvel.HUD->OpenRelationList();
  if (screen == 2) return Quorvel.HUD->OpenQuestList();
  Quorvel.HUD->OpenPlayerInventory();
  seeInventoryItems();
}

Routine AutoPlay::sawItems() {
  co_await Seconds(0.5f);
  const Ref<GUIItemsLoader> bag = Quorvel.HUD ? Quorvel.HUD->inventory1 : nullptr;
  if (!bag || !bag->Canvas) co_return;
  co_await Until([&] { return !bag || bag->IsLoaded; });
  if (!bag) co_return;
  for (const Ref<GUIItem>& slot : bag->Canvas->object().GetAllBelow<GUIItem>()) {
    if (!slot->IsActiveAndEnabled() || !slot->Item || Chance::Whole(0, 10) >= 5) continue;
    openDelay += 1;
    slot->GetDetail();
    break;
  }
}

// --- a head start

void AutoPlay::StarterKit() {
  if (!Quorvel.Player()) return;
  Quorvel.Player()->ApplyEXP(10000000);
  Run(upStateDelay());
}

Routine AutoPlay::upStateDelay() {
  co_await Seconds(0.5f);
  if (!Quorvel.Player()) co_return;
  for (auto& status = Quorvel.Player()->Status; status.Point > 0; status.Point--) {
    const int draw = Chance::Whole(0, 7);
    (draw == 1 || draw == 5 ? status.AGI : draw == 2 ? status.INT : status.STR)++;
  }
  Gifts::Give({{"BACKPACK3", 1}, {"LONGSWORD", 1}, {"AWP3", 1}, {"AMMO", 10000}});
}
