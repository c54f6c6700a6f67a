/*
 * Brings the player to a level with the points, gear and provisions that belong to it. Give picks
 * one outfit from the loaded table and applies it in a fixed order: the level first, since points
 * and job level are worked out from it, then the clothes, then the quick slots. Without a player
 * or a bag nothing changes.
 */
#include "devtools/walks/outfits.h"

#include "characters/player/player_character.h"
#include "core/ext/later.h"
#include "core/quorvel.h"
#include "engine/data/templates.h"
#include "hud/controls/gui_shortcut_manager.h"
#include "hud/player_hud.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "quests/log/player_quests_manager.h"
#include "skills/skill_manager.h"

RECORD(Provision) { FIELDS(Item, Number) }
RECORD(LevelOutfit) { FIELDS(Level, Forged, Worn, Quick) }
DESCRIBE(Outfits, Component) { FIELDS(Levels) }

namespace {
// Of all points, six in ten go into strength and a quarter into agility.
void growTo(CharacterStatus& status, int32_t level) {
  status.NextLevel(level - status.Level);
  // At level 10 this makes 37 points: STR 1 + 22, AGI 1 + 9, and INT takes the rest, 7. What the
  // divisions round off thus ends up in INT, and the three always add up to points + 3.
  const int points = 10 + 3 * (status.Level - 1);
  status.STR = 1 + points * 6 / 10;
  status.AGI = 1 + points / 4;
  status.INT = 3 + points - status.STR - status.AGI;
  status.Point = 0;
}

void takeUpJob(CharacterStatus& status, int32_t job) {
  if (const Ref<SkillManager> skills = SkillManager::OfGame(); skills && skills->AddSkillByJobIndex(job, false, 1))
    Quorvel.playerQuest->AddCompleteKey("JOBBED");
  // Level 10 gives job level 7, unless JobLevelMax is lower. NextJobLevel gets only the difference
  // from the present one.
  status.NextJobLevel(std::min(status.Level * 3 / 4, status.JobLevelMax) - status.JobLevel);
}

void wearAsNew(CharacterInventory& bag, const Ref<ItemData>& item, int32_t forged) {
  if (!bag.GetItemSlot(item)) bag.AddItemByItemData(item, 1, "", {}, false);
  // Looked up afresh, as the piece may have been added just now; if there is still none, nothing
  // is put on.
  const ItemStack piece = bag.GetItemSlot(item);
  if (!piece) return;
  piece->Durability = item->DurablitiyMax;
  if (item->CanUpgrade) piece->Data = static_cast<float>(forged);
  if (!bag.IsEquiped(item)) bag.EquipItem(piece, true);
}

// What an earlier outfit brought would only weigh the bag down.
void dropOutgrown(CharacterInventory& bag, const LevelOutfit& earlier) {
  // Runs after the new clothes are on: a piece that both outfits share is worn by then and stays.
  for (const Ref<ItemData>& item : earlier.Worn)
    if (!bag.IsEquiped(item)) bag.RemoveQuietly(bag.GetItemSlot(item), 1);
}

void fillQuickSlots(CharacterInventory& bag, const std::vector<Provision>& provisions) {
  const Ref<GUIShortcutManager> bar = Quorvel.HUD ? Quorvel.HUD->shortcuts : nullptr;
  for (int slot = 0; bar && slot < std::ssize(provisions); ++slot) {
    const auto& [item, number] = provisions[static_cast<size_t>(slot)];
    // With 5 wanted and 3 held, 2 are added; a surplus is left alone.
    if (const int lacking = number - Played::Holds(item); lacking > 0)
      bag.AddItemByItemData(item, lacking, "", {}, false);
    bar->EmptySlot(slot);
    bar->AddShortCutByItemData(item, slot);
    bar->SaveShortcutKey(slot);
  }
}

void restFully() {
  // Fetched again because this runs later, when the player may be gone.
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player) return;
  player->Status.Infected = 0;
  player->Status.Energy = player->Status.EnergyMax;
  player->Status.Food = player->Status.FoodMax;
  player->HealthPoint = player->HealthPointMax;
}
}  // namespace

void Outfits::Give(int32_t level, int32_t job) {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player || !player->Inventory) return;
  const std::vector<LevelOutfit>& all = Templates::Load("Developer/Outfits")->Get<Outfits>()->Levels;
  // Stops at the last outfit not above the level: of 1, 5 and 10, level 7 gets 5. The table must
  // rise and hold at least one entry, and a level below the first still gets the first.
  auto outfit = all.begin();
  while (outfit + 1 != all.end() && outfit[1].Level <= level) ++outfit;

  growTo(player->Status, level);
  if (job > 0) takeUpJob(player->Status, job);
  for (const Ref<ItemData>& item : outfit->Worn) wearAsNew(*player->Inventory, item, outfit->Forged);
  for (auto earlier = all.begin(); earlier != outfit; ++earlier) dropOutgrown(*player->Inventory, *earlier);
  fillQuickSlots(*player->Inventory, outfit->Quick);
  RunLasting(Later(0.1f, restFully));  // by then the new limits are worked out
}
