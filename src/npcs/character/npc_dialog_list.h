#pragma once
#include <string>
#include <vector>

#include "quests/log/quest_records.h"

// What somebody says when the player comes to talk.
class NPCDialogList : public Component {
 public:
  std::string NPCKey;
  std::vector<NPCDialog> AllDialog;
  Ref<Object> emotion;

  const std::vector<NPCDialog>* GetDialog() const { return AllDialog.empty() ? nullptr : &AllDialog; }
  void OpenThisNPC();

  void started() override;
};

// Lines that belong together.
struct NPCDialogGroup {
  std::vector<NPCDialog> AllDialog{NPCDialog{}};
};
