#include "quests/story/story_line.h"

#include "core/ext/later.h"
#include "core/ext/lists.h"
#include "core/quorvel.h"

DESCRIBE(StoryLine, Component) { FIELDS(DelayPlayDialog) }
DESCRIBE(StoryLineManager, Component) {}
DESCRIBE(StoryTrigger, Component) { FIELDS(story, OnStart, Delay, StoryKey) }

void StoryLineManager::StoryPassing(std::string_view key) { Lists::AddOnce(StoryPassed, key); }

void StoryLineManager::OnThingDoAction(Ref<Object> thing, std::string_view) {
  if (thing)
    for (const Ref<Object>& child : thing->Children())
      if (child) child->SendUpward("OnActivated");
  if (CurrentStory) CurrentStory->GetActiveStory();
}

void StoryTrigger::started() {
  if (!story) story = Get<StoryLine>();
  if (Quorvel.story) Quorvel.story->CurrentStory = *this;
  if (OnStart) Run(Later(Delay, [this] { GetActiveStory(); }));
}

void StoryTrigger::GetActiveStory() {
  if (!story || !Quorvel.story) return;
  for (const StoryDialog& piece : story->Storys)
    if (piece.StoryKey == StoryKey) return Quorvel.story->StoryPassing(StoryKey);
}
