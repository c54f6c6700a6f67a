#pragma once
#include <map>
#include <string>

#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "engine/objects/find.h"
#include "items/crafting/character_repair.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/pickups/item_drop.h"
#include "npcs/registry/npc_manager.h"
#include "persistence/game_save.h"
#include "quests/log/player_quests_manager.h"
#include "world/building/construction_object.h"
#include "world/placed/object_placed_manager.h"
#include "world/resources/resource_object.h"
#include "world/vehicles/bike.h"

// All that the played character has and has done, counted in the running game and not in its save.
class Belongings {
 public:
  static std::string Now() {
    Belongings all;
    all.countThings();
    all.countWork();
    all.countLand();
    all.countCompany();
    all.countDeeds();
    std::string text;
    for (const auto& [what, number] : all.numbers_) text += Str(what, '=', number, "; ");
    return text;
  }

 private:
  void count(const std::string& where, const ItemStack& stack) {
    if (stack && stack->Item && stack->Item->Type != EquipType::Skill)
      numbers_[Str(where, stack->Item->ItemKey, stack->Data > 0 ? Str('+', stack->Data) : "")] += stack->Num;
  }

  // What lies on the ground counts as in the bag, to which it may be flying.
  void countThings() {
    const Ref<CharacterInventory> bag = Quorvel.Player()->Inventory;
    numbers_["money"] = bag->Money;
    for (const Ref<CharacterInventory>& store : Find::All<CharacterInventory>())
      if (store == bag || (store->SelfSave && !store->character))
        for (const ItemStack& stack : store->Items) count(store == bag ? "" : "in a chest ", stack);
    for (const Ref<ItemDrop>& drop : Find::All<ItemDrop>())
      if (drop->Item && !drop->picked) numbers_[drop->Item->ItemKey] += drop->Number;
  }

  void countWork() {
    for (const Ref<CrafterSystem>& station : Find::All<CrafterSystem>())
      for (const CraftJob& job : station->MyCrafts)
        if (job->Recipe()) numbers_["ordered " + job->Recipe()->ItemKey] += job->CraftNum;
    for (const Ref<CharacterRepair>& smith : Find::All<CharacterRepair>())
      for (const CraftOffer& waiting : smith->ItemsCraftAwait) count("handed in ", waiting->ItemReference);
  }

  void countLand() {
    for (const ObjectPlacedSaved& record : Quorvel.objectManager->Objects) ++numbers_["placed " + record.ItemKey];
    for (const Ref<ConstructionObject>& site : Find::All<ConstructionObject>())
      numbers_[Str("brought to step ", site->currentForm, " of ", site->ItemKey)] += site->ItemInBuilded;
    for (const Ref<ResourceObject>& tree : Find::All<ResourceObject>())
      if (!tree->IsAlive) ++numbers_["felled"];
  }

  void countCompany() {
    for (const Ref<Bike>& bike : Find::All<Bike>()) ++numbers_[(bike->Rided ? "riding " : "parked ") + bike->Key];
    for (const BikeSaved& bike : Quorvel.save->BikeUID)
      if (!Quorvel.save->GetRealBike(bike.UID)) ++numbers_["elsewhere " + bike.Key];
    for (const NPCFollower& follower : Quorvel.npcManger->FollowerList) ++numbers_["keeps " + follower.NPCKey];
  }

  void countDeeds() {
    for (const QuestRef& quest : Quorvel.playerQuest->Running()) ++numbers_["running " + quest->QuestKey];
    for (const std::string& key : Quorvel.playerQuest->Completed)
      if (!key.empty()) ++numbers_["done " + key];
    for (const char* flag : {"UPGRADED", "BUYFIELD", "BUILDBOAT", "MYHOUSE"})
      if (Quorvel.playerManager->IsEvented(flag)) ++numbers_[flag];
    const CharacterStatus& status = Quorvel.Player()->Status;
    numbers_[Str("experience at level ", status.Level)] = Numbers::ToInt(status.EXP);
  }

  std::map<std::string, int64_t> numbers_;
};
