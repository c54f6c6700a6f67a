#pragma once
#include <string>
#include <vector>

#include "engine/objects/component.h"
#include "engine/pictures/picture.h"

class NPCCharacter;
class StoryLine;
class TextField;
struct InteractiveOption;
struct StoryDialog;

// Tools for writers: they fetch a sheet from an address and try its content in the running game. They change templates
// and people in memory and save nothing. An empty address means the settings' page of that sheet.

// Reads a file of stories into the template of the game's root.
class LoadStoryLineSet : public Component {
 public:
  Routine RequestStory(std::string url);
};

// Reads names, options, quests, talk and stories.
class QuestAdderManager : public Component {
 public:
  Ref<StoryLine> Story;
  std::vector<Picture> Icons;  // that options name by their number
  std::string Who;

  Routine LoadStoryText(std::string url);
  Routine LoadName(std::string url);
  Routine LoadOptionText(std::string url);  // for the people of this scene
  Routine LoadOptionTextResource(std::string url);
  Routine LoadQuestText(std::string url);

  static void ClearOption();
  static void ApplyingTalkingDialog(std::string_view payload);
  static void ApplyingQuestDialog(std::string_view payload);
  void ApplyOption(const std::vector<Ref<NPCCharacter>>& npcs, const std::vector<std::string>& records) const;
  bool CheckStoryHas(std::string_view key) const { return GetStoryHas(key); }
  StoryDialog* GetStoryHas(std::string_view key) const;
  static std::string GetQuestKey(std::string_view) { return ""; }

  // A game in players' hands takes nothing from the sheets.
  void LoadAllFormWeb() {}
  void LoadNameAll() {}
  void LoadingOptionsAll() {}
  void LoadAllQuests() {}
  void LoadEnabled() {}

 private:
  InteractiveOption readOption(std::string_view text, Object& owner) const;
};

// The control with which a writer, by name, starts the import.
class LoaderQuest : public Component {
 public:
  Ref<TextField> WhoText;
  Ref<QuestAdderManager> questadd;

  void Adder();
};
