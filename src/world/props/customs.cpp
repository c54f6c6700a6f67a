#include "world/props/customs.h"

#include <algorithm>

#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "engine/base/chance.h"
#include "engine/data/scenes.h"
#include "engine/drawing/shapes.h"
#include "engine/time/clock.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "npcs/registry/npc_manager.h"
#include "quests/log/player_quests_manager.h"
#include "world/interaction/interactive_trigger.h"

DESCRIBE(DropLane, Component) {
  FIELDS(SellPriceRate, SellSound)
  METHODS(Drop)
}
DESCRIBE(FloatKratong, Component) {
  FIELDS(FloatSound, Kratong, Floating, Water, Wishes)
  METHODS(Float)
}

namespace {
struct PalmReserve {
  int count = 0;
  std::string quest;  // the name of the last that needs some
};

PalmReserve palmForQuests() {
  PalmReserve reserve;
  if (!Quorvel.playerQuest) return reserve;
  for (const QuestRef& quest : Quorvel.playerQuest->Running())
    for (const QuestObjective& objective : quest->Objective)
      if (objective.AsksFor("PALM")) reserve = {reserve.count + objective.Num, quest->NameNow()};
  return reserve;
}
}  // namespace

void DropLane::started() { trigger = Get<InteractiveTrigger>(); }

void DropLane::Drop() {
  const PalmReserve reserve = palmForQuests();
  const Ref<CharacterInventory> bag = Played::Inventory();
  int64_t total = 0;
  bool isAllReserved = false;
  if (trigger && bag)
    for (const PetFood& wanted : trigger->RequiredHas) {
      if (!wanted.Item) continue;
      const int held = bag->GetItemNumber(wanted.Item);
      isAllReserved = held > 0 && held <= reserve.count;
      if (held > reserve.count) total += sell(wanted.Item, held - reserve.count);
    }
  if (isAllReserved)
    return Notice("Quest <color=#222222>" + reserve.quest + "</color> need Palm",
                  "ภารกิจ <color=#222222>" + reserve.quest + "</color> ต้องการลูกปาล์ม!", GameIcon(&GameData::WarningIcon),
                  "stillneed");
  PopWord(" + " + Numbers::Grouped(total), object().Position(), Colors::Yellow, 7);
  for (size_t i = 0; i < SellSound.size(); ++i) PlayOneOf(SellSound, object().Position());
}

int DropLane::sell(const Ref<ItemData>& item, int count) const {
  CharacterInventory& bag = *Played::Inventory();
  const float rate = SellPriceRate + bag.SkilledValue.SkilledSellFarmPercent;
  const int money = Numbers::ToInt(rate * static_cast<float>(item->Price) * static_cast<float>(count));
  bag.AddMoney(money);
  bag.RemoveItemData(item, count);
  Quorvel.Player()->ApplyHappyness(Chance::Real(0, 0.01f) * static_cast<float>(count));
  return money;
}

void FloatKratong::Float() {
  const Ref<PlayerManager> life = Quorvel.playerManager;
  if (!life) return;
  PlayOneOf(FloatSound, object().Position());
  life->SetEvented("KRATONG_ME");
  if (Quorvel.npcManger)
    for (const NPCFollower& follower : Quorvel.npcManger->FollowerList)
      if (follower.SceneStay == Scenes::Current() || follower.SceneStay == "Following")
        life->SetEvented("KRATONG_" + follower.NPCKey);
  Log::Info("Float!!!");
  if (const Ref<CharacterInventory> bag = Played::Inventory(); bag && Kratong) bag->RemoveItemByItemData(Kratong, 1);
  PopWord(Tr("Float Kratong", "ลอยกระทง"), object().Position(), {0, 1, 1}, 5);
  setAfloat();
}

static Routine drift(Ref<Object> float_) {
  constexpr float kSpeed = 0.12f;
  while (float_) {
    float_->SetPosition(float_->Position() + Vec3(kSpeed * Clock::FrameTime(), 0, 0));
    co_await NextFrame();
  }
}

void FloatKratong::setAfloat() {
  constexpr float kUntilOutOfSight = 22;
  if (!Water) return;
  const Ref<Object> afloat = SpawnEffect(Floating, Water->Position(), kUntilOutOfSight);
  if (!afloat) return;
  if (const Ref<WorldText> words = afloat->GetBelow<WorldText>(); words && !Wishes.empty()) {
    const ChatText& wish = Wishes[static_cast<size_t>(Chance::Whole(0, static_cast<int>(Wishes.size())))];
    words->Text = Tr(wish.TextENG, wish.Text);
  }
  Run(drift(afloat));
}
