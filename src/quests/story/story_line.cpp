#include "quests/story/story_line.h"

#include <algorithm>

#include "characters/player/player_character.h"
#include "core/clock/timers.h"
#include "core/ext/ext.h"
#include "core/ext/later.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "engine/objects/find.h"
#include "engine/time/clock.h"
#include "hud/player_hud.h"
#include "npcs/character/npc_dialog_list.h"
#include "quests/dialog/gui_dialog.h"
#include "quests/unasked.h"

RECORD(StoryDialog) { FIELDS(StoryKey, Dialogs, EventActive, EventPara, DelayShow) }
DESCRIBE(StoryLine, Component) {
  FIELDS(Storys, DelayPlayDialog)
  METHODS(RemoveWaiting, OnStartGame)
}
DESCRIBE(StoryLineManager, Component) { METHODS(SpeakUp) }
DESCRIBE(StoryTrigger, Component) { FIELDS(story, OnStart, Delay, StoryKey) }

static bool isPassed(std::string_view key) { return Quorvel.story && Quorvel.story->IsStoryPassed(key); }

NPCDialog* StoryDialog::GetNPCDialog(std::string_view id) {
  const auto found = std::ranges::find(Dialogs, id, &NPCDialog::DialogID);
  return found == Dialogs.end() ? nullptr : &*found;
}

// --- the table

bool StoryLine::IsStory(std::string_view dialogID) {
  return !dialogID.empty() &&
         std::ranges::any_of(Storys, [&](StoryDialog& story) { return story.GetNPCDialog(dialogID); });
}

StoryDialog* StoryLine::GetStory() {
  const auto found = std::ranges::find_if_not(Storys, isPassed, &StoryDialog::StoryKey);
  return found == Storys.end() ? nullptr : &*found;
}

StoryDialog* StoryLine::GetStory(std::string_view key) {
  const auto found = std::ranges::find(Storys, key, &StoryDialog::StoryKey);
  return found == Storys.end() ? nullptr : &*found;
}

std::vector<NPCDialog>* StoryLine::GetNPCDialog(std::string_view key) {
  StoryDialog* story = GetStory(key);
  return story ? &story->Dialogs : nullptr;
}

void StoryLine::frame() {
  const Ref<PlayerHUD> hud = Quorvel.HUD;
  if (!Quorvel.IsPlayerLoaded() || !hud || hud->IsDialogOpenned()) return;
  if (CountTo(TimeCounter, DelayPlayDialog)) PlayWaitingDialog();
  if (!Unasked::CanSpeakNow() || Quorvel.IsPlayerAction) return;
  if (hud->Dialog) hud->Dialog->NPCObject = {};
  watchConditions();
}

void StoryLine::watchConditions() {
  const bool isMoving = Quorvel.Player() && Quorvel.Player()->IsMoving;
  for (StoryDialog& story : Storys) {
    if (isPassed(story.StoryKey) || !story.IsDue()) continue;
    story.TimeCounter += Clock::FrameTime();
    if (story.TimeCounter < story.DelayShow && !isMoving) continue;
    AddStoryToWaiting(story);
    story.TimeCounter = 0;
  }
}

void StoryLine::ResetTimeStory() {
  for (StoryDialog& story : Storys) story.TimeCounter = 0;
}

// --- what waits

void StoryLine::AddStoryToWaiting(const StoryDialog& story) {
  if (isPassed(story.StoryKey)) return;
  Ext::AddOnce(StoryWaiting, story.StoryKey);
  if (Quorvel.story) Quorvel.story->StoryPassing(story.StoryKey);
}

void StoryLine::PlayWaitingDialog() {
  for (const std::string& key : std::vector(StoryWaiting)) {
    OpenDialog(GetStory(key));
    Quorvel.MyQuestKey.clear();
  }
}

void StoryLine::OpenDialog(const StoryDialog* story) {
  if (story && Quorvel.HUD) Quorvel.HUD->OpenOnlyDialog(story->Dialogs, story->StoryKey);
}

void StoryLine::RemoveWaiting(const std::string& key) { Ext::RemoveFirst(StoryWaiting, key); }

void StoryLine::ClearStoryWaiting() {
  for (const std::string& key : std::exchange(StoryWaiting, {}))
    if (Quorvel.story) std::erase(Quorvel.story->StoryPassed, key);
}

void StoryLine::OnStartGame() {
  StoryWaiting.clear();
  object().SendUpward("OnPlaying");
}

// --- what was seen

bool StoryLineManager::IsStoryPassed(std::string_view key) const { return Ext::Has(StoryPassed, key); }
bool StoryLineManager::IsStoryEnded(std::string_view key) const { return Ext::Has(StoryEnded, key); }
void StoryLineManager::StoryPassing(std::string_view key) { Ext::AddOnce(StoryPassed, key); }

void StoryLineManager::SpeakUp() { Unasked::MaySpeak = true; }

void StoryLineManager::ResetStory() {
  StoryPassed.clear();
  StoryEnded.clear();
  CurrentStory = {};
  CreatedStoryCount = 0;
}

std::string StoryLineManager::GetPassedStoryKey() const {
  std::string keys;
  for (const std::string& key : StoryPassed) keys += key + " , ";
  return keys;
}

void StoryLineManager::OnThingDoAction(Ref<Object> thing, std::string_view) {
  if (thing)
    for (const Ref<Object>& child : thing->Children())
      if (child) child->SendUpward("OnActivated");
  if (CurrentStory) CurrentStory->GetActiveStory();
}

void StoryLineManager::UpdateStory() {
  for (const Ref<NPCDialogList>& talker : Find::All<NPCDialogList>())
    if (talker) talker->object().SendUpward("OnStoryChanged");
}

void StoryLineManager::SaveStory() {
  if (!Quorvel.playerManager) return;
  std::vector<std::string> read = StoryPassed;
  if (Quorvel.StoryLine)
    for (const std::string& unread : Quorvel.StoryLine->StoryWaiting) std::erase(read, unread);
  SaveTool::SetString(Quorvel.PlayerUID() + "_STORY", Ext::WriteList(read));
  IsReady = false;
}

void StoryLineManager::LoadStory() {
  if (!Quorvel.playerManager) return;
  StoryPassed = StoryEnded = Ext::ReadList(SaveTool::GetString(Quorvel.PlayerUID() + "_STORY"));
  IsReady = true;
  if (Quorvel.gameData) Quorvel.gameData->object().SendUpward("OnStartGame");
}

// --- the trigger

void StoryTrigger::started() {
  if (!story) story = Get<StoryLine>();
  if (Quorvel.story) Quorvel.story->CurrentStory = *this;
  if (OnStart) Run(Later(Delay, [this] { GetActiveStory(); }));
}

void StoryTrigger::GetActiveStory() {
  if (story && Quorvel.story && story->isStoryDialog(StoryKey)) Quorvel.story->StoryPassing(StoryKey);
}
