#pragma once
#include <string>
#include <vector>

#include "engine/ui/graphics.h"

class GUIItem;

// The memory of the quick slots: what lay in each is shown faintly, and comes back as soon as the player has it again.
class KeepOldShotcut : public Component {
 public:
  std::vector<Ref<GUIItem>> Shortcuts;
  std::vector<Ref<Image>> Usedtos;  // the faint pictures
  Picture EmptySprite;
  std::vector<std::string> ItemKeys;  // one a slot; none at all until a game is loaded

  static Ref<KeepOldShotcut> OfHUD();  // no search would find it: the bar is hidden while the game loads

  void ApplyOnSaveGame();
  void ApplyOnLoadGame();
  void SaveNewShotcutKey(int index);
  void RemoveShotcutKey(int index);
  bool Remembers(int index) const { return has(index) && !ItemKeys[static_cast<size_t>(index)].empty(); }
  void CollectOldShortcut();
  void RestoreShorcut(const std::string& itemKey);
  void UpdateOldShortcut();
  void ClearUsedTo();
  void ClearOldShortcut();

  void frame() override;

 private:
  bool has(int index) const { return index >= 0 && index < std::ssize(ItemKeys); }
  void remember(size_t index);
  void showUsedTo(size_t index);
};
