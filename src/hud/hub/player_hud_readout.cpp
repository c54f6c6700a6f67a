#include <numeric>

#include "characters/player/player_character.h"
#include "core/clock/game_timer.h"
#include "core/ext/effects.h"
#include "core/ext/panels.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "core/travel/level_config.h"
#include "devtools/read_outs/console.h"
#include "engine/base/numbers.h"
#include "engine/time/clock.h"
#include "engine/ui/controls.h"
#include "hud/feedback/craft_notification.h"
#include "hud/player_hud.h"
#include "hud/widgets/rect_transform_extensions.h"
#include "hud/widgets/value_bar.h"
#include "items/crafting/crafter_system.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "items/screens/gui_items_loader.h"
#include "npcs/registry/npc_manager.h"
#include "npcs/screens/gui_npc_follower_list.h"
#include "quests/achievements/achievement_system.h"
#include "quests/log/player_quests_manager.h"
#include "skills/skill_manager.h"

// What the screen shows of the character and the world. It asks them each frame; nobody pushes values into it.

void PlayerHUD::frame() {
  tellWhatIsOpen();
  showPanelsTogether();
  placeLevelUpButton();
  watchHealth();
  placeFeed();
  muffleSounds();
  closeStallAtNight();
  showFrameRate();
  countCrafts();
  train();
  countFinishedQuests();
  fillLoader();
  showHorseCall();
  showHeldItem();
  fadeFlashes();
  showPause();
  showFavorite();
  showLevel();
  showDebugLine();
  if (!Quorvel.Player() || !IsReady) return;

  stepFade();
  showJob();
  showListsOrControls();
  showGrowth();
  showCondition();
  clearInactiveOptionOwner();
}

// --- panels and the place of others

// What has the player's attention, by the names under which the whole game asks for it.
void PlayerHUD::tellWhatIsOpen() {
  auto hasChildren = [](const AnyRef& list) {
    const auto* component = dynamic_cast<const Component*>(list.Target());
    return component && component->object().ChildCount() > 0;
  };
  IsShowTopBar = IsShown(TopBar);
  IsIngameSetting = IsOpen(InGameSetting);
  IsCrafting = IsOpen(crafter);
  OpenSome = IsOpen(inventory1) || IsOpen(inventory2);
  IsDrawOptions = hasChildren(Options);
  IsDrawOptionSomething = IsDrawOptions || hasChildren(Interactives);
  Quorvel.ShowOption = IsDrawOptions;
  Quorvel.OnSetting = IsIngameSetting || IsOpen(MiniMap) || IsShown(NPCDetail);
  Quorvel.IsShowItemDetail = IsOpen(itemDetail);
  if (InGameConsole) Quorvel.IsConsoled = InGameConsole->Show;
}

void PlayerHUD::showPanelsTogether() {
  if (Inventory && !Inventory->IsShown()) Show(MiniDetai, false);
  Open(Nortification, !OpenSome && !IsOpen(Dialog) && !IsOpen(RelationshipLoader) && !IsOpen(QuestLoader));
  if (ActionButtonsComponent && Quorvel.npcManger)
    ActionButtonsComponent->object().SetLocalRotation(Quorvel.npcManger->FollowingCount < 3 ? 0.0f : 40.0f);
  if (!PreviewCam || !PreviewCharacter || !NoPreview) return;
  Open(PreviewCam, Quorvel.CharacterPreview);
  PreviewCharacter->Show(Quorvel.CharacterPreview);
  NoPreview->Show(!Quorvel.CharacterPreview);
}

Box PlayerHUD::GetWorldRect(const UiRect& rect) { return rect.ScreenBox(); }

bool PlayerHUD::IsOverlapping(const UiRect& rectA, const UiRect& rectB) {
  const Box a = GetWorldRect(rectA), b = GetWorldRect(rectB);
  return a.min.x < b.Max().x && b.min.x < a.Max().x && a.min.y < b.Max().y && b.min.y < a.Max().y;
}

// Once a follower's picture has come under it, it stays aside until a follower is released.
void PlayerHUD::placeLevelUpButton() {
  if (!NPCLists || !LevelUpBT) return;
  for (const Ref<GUINPCFollower>& row : NPCLists->GUIFollwer)
    if (const Ref<UiRect> icon = row && row->Icon ? row->Icon->Get<UiRect>() : nullptr)
      faced_ |= IsOverlapping(*LevelUpBT, *icon);
  LevelUpBT->At = {faced_ ? -90.0f : -50.0f, 0};
  if (std::exchange(settingTmpLevelUpBT_, faced_) != faced_) LevelUpBT->object().SendUpward("SetTempSetting");
}

void PlayerHUD::watchHealth() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player) return;
  if (NotificationScreenCanvas) NotificationScreenCanvas->At.x = player->Status.JobPoint < 1 ? 60.0f : 80.0f;
  const bool isDead = player->HealthPoint <= 0;
  if (isDead && !playerIsDeaded_) Run(dying());
  if (!isDead) Close(DeadGrayScale);
  playerIsDeaded_ = isDead;
}

// The feed makes room for whoever talks, and for the notices of achievements.
void PlayerHUD::placeFeed() {
  if (NPCDialogObject && ActionCanvas) {
    const auto rows = static_cast<float>(Quorvel.Achievements ? Quorvel.Achievements->NotificationList.size() : 0);
    const float top = !NPCDialogObject->IsShown() ? 20 : rows == 0 ? 130 : 133.5f;
    RectTransformExtensions::SetTop(*ActionCanvas, top + 52 * rows);
  }
}

void PlayerHUD::showListsOrControls() {
  Open(NPCLists, !OpenSome);
  Show(TouchController, !OpenSome);
  if (JoyStick && !IsDrawOptions && !IsShowOption) Open(JoyStick->Ring);
  if (inventory1) inventory1->Inventory = Played::Inventory();
}

// --- sounds and flashes

void PlayerHUD::Hitting() {
  if (HittedSprite) HittedSprite->Tint = Colors::Red;
  hitCutoff_ -= 100;
  lowPassTimeTmp_ = 5;
}

void PlayerHUD::Healing(Color color) {
  if (HealSprite) HealSprite->Tint = color;
}

// After a hard blow the world sounds far away for some seconds; several blows at once make it worse.
void PlayerHUD::muffleSounds() {
  constexpr float kClear = 5000, kMuffled = 1500;  // hertz
  float cutoff = kClear;
  if (lowPassTimeTmp_ > 0) {
    cutoff = hitCutoff_;
    lowPassTimeTmp_ -= Clock::RealFrameTime();
  }
  hitCutoff_ = kMuffled;
  Audio::SetLowPass(cutoff);
}

void PlayerHUD::fadeFlashes() {
  auto fade = [](const Ref<Image>& flash, float share) {
    if (!flash) return;
    const bool isSeen = flash->Tint.a > 0.01f;
    if (isSeen) flash->Tint.a *= 1 - share;
    flash->object().Show(isSeen);
  };
  fade(HittedSprite, 0.1f);
  fade(HealSprite, 0.04f);
}

// --- the world

void PlayerHUD::closeStallAtNight() {
  if (!SellingButton) return;
  SellingButton->Usable = !IsNight();
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!SellingButton->Usable && player && player->IsSelling) {
    Notice("Out of selling time!", "เริ่มดึกเกินไปแล้ว", GameIcon(&GameData::WarningIcon));
    player->StopSelling();
    CloseShopSelling();
  }
  if (Quorvel.SceneConfig) SellingButton->object().Show(Quorvel.SceneConfig->Isvillage);
}

void PlayerHUD::countFinishedQuests() {
  const Ref<PlayerQuestsManager> quests = Quorvel.playerQuest;
  if (!NotificationQuest || !quests) return;
  const auto finished = std::ranges::count_if(quests->InCompleteQuest, [&](const QuestInProcess& running) {
    return running.QuestInstance && quests->IsObjectivePassed(running.QuestInstance);
  });
  NotificationQuest->Show(finished > 0);
  SetText(NotificationNumber, finished > 0 ? Str(finished) : "");
}

void PlayerHUD::showPause() {
  const bool isPaused = !IsOpen(Dialog) && Quorvel.TimeScale <= 0;
  Show(PausedGraphicR, isPaused && Quorvel.PauseSider == PauseSide::Right);
  Show(PausedGraphicL, isPaused && Quorvel.PauseSider == PauseSide::Left);
}

void PlayerHUD::showFrameRate() {
  if (!FPSText) return;
  FPSText->object().Show(ShowFPS);
  if (!ShowFPS || Clock::RealFrameTime() <= 0) return;
  fpsList_[indexFPS_] = Numbers::ToInt(1 / Clock::RealFrameTime());
  indexFPS_ = (indexFPS_ + 1) % fpsList_.size();
  const int mean = std::accumulate(fpsList_.begin(), fpsList_.end(), 0) / static_cast<int>(fpsList_.size());
  const int wanted = Clock::PicturesPerSecond() > 0 ? Clock::PicturesPerSecond() : 60;
  FPSText->SetText(Str(mean));
  if (mean != 30 || mean >= wanted)
    FPSText->Tint = mean < 30 ? Colors::Red : mean < wanted ? Colors::White : Colors::Green;
}

void PlayerHUD::showDebugLine() {
  const bool isOn = Quorvel.ShowDebugObj && Quorvel.gameData && Quorvel.SceneConfig;
  SetText(GameVersion, isOn ? Str("Debug Mode : Game Version (", Quorvel.gameData->GameVersion, ")\n Stay in ",
                                  Quorvel.SceneConfig->SceneName, " : ", Quorvel.SceneConfig->SceneKey)
                            : "");
  if (!Quorvel.ShowDebugObj) SetText(DPSText, "");
  if (Quorvel.SceneConfig) SetText(LevelNameText, Quorvel.SceneConfig->LevelName);
}

void PlayerHUD::fillLoader() {
  if (!LoaderBar) return;
  LoaderBar->Value += Clock::FrameTime();
  if (LoaderBar->Value >= LoaderBar->ValueMax) LoaderBar->object().Hide();
}

// --- things

void PlayerHUD::countCrafts() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!CraftingNotification || !player || !player->Crafter) return;
  const std::vector<CraftJob>& jobs = player->Crafter->MyCrafts;
  const auto complete = std::ranges::count_if(jobs, [](const CraftJob& job) { return job && job->IsComplete; });
  CraftingNotification->SetCompleted(static_cast<int>(complete));
  CraftingNotification->IsCrafting = complete < std::ssize(jobs);
}

void PlayerHUD::showHeldItem() {
  const Ref<CharacterInventory> bag = Played::Inventory();
  if (!bag) return;
  SetText(MainMoneyText, Numbers::Grouped(bag->Money));
  SetBar(MyWeightBar, bag->SpaceUsed, bag->FullSpaceLimited);

  const ItemStack& before = bag->RecentlyItem;
  const bool hasBefore = before && before->Item;
  if (RecentlyUsedImage) {
    if (hasBefore) RecentlyUsedImage->Shown = before->Item->Icon;
    RecentlyUsedImage->object().Show(hasBefore);
  }

  const ItemStack held = bag->GetPrimaryEquipCollector();
  const bool hasHeld = held && held->Item;
  if (CurrentUsedImage) {
    if (hasHeld) CurrentUsedImage->Shown = held->Item->Icon;
    CurrentUsedImage->object().Show(hasHeld);
  }
  SetText(CurrentUsedNum, hasHeld && held->Num > 1 ? Str("x", held->Num) : "");
  SetText(CurrentUsedDetail, hasHeld && !held->Item->CanUpgrade && held->Data > 0 ? Numbers::Shortest(held->Data) : "");
  const bool shoots = hasHeld && held->Item->AmmoMax > 0 && !held->Item->IsOwnAmmunition();
  SetText(CurrentAmmoText, shoots ? Str(held->Ammo, "/", held->Item->AmmoMax) : "");
}

// --- the character

void PlayerHUD::showLevel() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player) return;
  const CharacterStatus& status = player->Status;
  if (LevelFirstText) LevelFirstText->SetText(Str(IsEnglish() ? "Level. " : "ระดับ ", status.Level));
  auto percent = [](float value, float maximum) { return Numbers::Fixed(Ratio(value, maximum) * 100, 1) + "%"; };
  if (PercentText) PercentText->SetText(percent(status.EXP, status.EXPMax));
  if (!PercentJobText) return;
  PercentJobText->object().Show(status.JobIndex != 0);
  PercentJobText->SetText(status.IsMaster() ? "Max" : percent(status.JobEXP, status.JobEXPMax));
}

void PlayerHUD::showJob() {
  const CharacterStatus& status = Quorvel.Player()->Status;
  if (JobPointText) {
    JobPointText->object().Show(status.JobIndex != 0);
    JobPointText->SetText(status.JobPoint < 1 ? "" : Str(status.JobPoint));
  }
  if (!JobText) return;
  if (status.JobIndex < 1) return JobText->SetText("");
  if (!Quorvel.gameData || !Quorvel.gameData->Skills) return;
  const std::string job = Quorvel.gameData->Skills->GetJobName();
  const char* level = IsEnglish() ? " Level <color=#444444>" : " ระดับ <color=#444444>";
  const int before = (status.JobClassIndex - 1) * CharacterStatus::kJobLevelsAClass;
  JobText->SetText(Str(job, before > 0 ? " ||" : "", level, status.JobLevel - before, "</color>"));
}

void PlayerHUD::showGrowth() {
  const CharacterStatus& status = Quorvel.Player()->Status;
  if (LevelText) LevelText->SetText(Str("Level ", status.Level));
  SetText(LevelNumber, Str(status.Level));
  SetBar(ExpBar, status.EXP, status.EXPMax);
  SetBar(JobBar, status.JobEXP, status.JobEXPMax);
  if (LevelUpBT) LevelUpBT->object().Show(status.Point >= 1 && !IsDialogOpenned());
  if (JobLevelUpBT) JobLevelUpBT->object().Show(status.JobIndex >= 1 && status.JobPoint >= 1 && !IsDialogOpenned());
}

void PlayerHUD::showCondition() {
  const PlayerCharacter& player = *Quorvel.Player();
  const CharacterStatus& status = player.Status;
  SetBar(HPBar, player.HealthPoint, player.HealthPointMax);
  if (HPBar) HPBar->CustomText = "HP " + OutOf(player.HealthPoint, player.HealthPointMax);
  SetBar(HappynessBar, player.Happyness, player.HappynessMax);
  SetBar(HappynessBarOuter, player.Happyness, player.HappynessMax);
  SetBar(InfectedBar1, status.Infected, 1);
  SetBar(InfectedBar2, status.Infected, 1);
  SetBar(EnergyBar, status.Energy, status.EnergyMax);
  SetBar(HungryBar, status.Food, status.FoodMax);
}
