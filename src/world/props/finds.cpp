#include "world/props/finds.h"

#include "core/clock/game_timer.h"
#include "core/ext/effects.h"
#include "core/ext/later.h"
#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "engine/base/chance.h"
#include "engine/physics/body.h"
#include "items/definitions/item_data.h"
#include "items/item_manager.h"
#include "persistence/game_save.h"
#include "world/interaction/interactive_trigger.h"

DESCRIBE(GiftBox, Component) {
  FIELDS(SoundFx, Box, show, ItemsCanDrop, BonusItems)
  METHODS(ShowBox, Break, ApplyDamage, OnHit)
}
DESCRIBE(FreeChest, Component) {
  FIELDS(Triiger, CloseChest, OpenChest, IsOpenned, OpenSound, RemoveSounds, Rig, PickFX, RemoveFX, Items, DropOffset)
  METHODS(OpenChestBox, OnDestroying)
}
DESCRIBE(RandomDrop, Component) {
  FIELDS(ItemDropKey, Pop, Num, LifeTime)
  METHODS(drop)
}

static float roll(int from, int below) { return static_cast<float>(Chance::Whole(from, below)); }

// --- the gift box

void GiftBox::started() {
  Show(Box, false);
  show = Chance::Whole(0, 3);
  Run(Later(1, [this] { ShowBox(); }));  // the calendar follows with the clock's first tick
}

void GiftBox::ShowBox() {
  constexpr int kDecember = 11;
  if (show == 1) Show(Box);
  if (!Quorvel.timer || Quorvel.timer->MonthInYear != kDecember) Show(Box, false);
}

void GiftBox::Break() {
  if (IsShown(Box)) PlayOneOf(SoundFx, object().Position());
  ApplyDamage();
}

void GiftBox::ApplyDamage() {
  if (!IsShown(Box) || !Quorvel.itemManager) return;
  Ref<ItemData> gift = Chance::Pick(ItemsCanDrop);
  int count = 1;
  for (const DropItem& row : BonusItems) {
    if (row.DropRate * 100 < roll(0, 101)) continue;
    gift = row.Item;
    if (row.ItemNumMin != row.ItemNumMax) count = row.Count();
    break;
  }
  if (!gift) return;
  Quorvel.itemManager->DropItem(gift, count, object().Position(), true, true, 20, "", {0, 1}, false, false);
  if (Quorvel.playerManager) Quorvel.playerManager->SetEvented("GIFT");
  Box->Hide();
  show = 0;
}

// --- the chest

void FreeChest::OpenChestBox() {
  if (std::exchange(IsOpenned, true)) return;
  if (Triiger) {
    Triiger->Distance = 0;
    Triiger->SetEnabled(false);
  }
  if (Rig) {
    Rig->Push({0, 5});
    Rig->AddTorque(roll(-100, 100));
  }
  PlayOneOf({OpenSound}, object().Position());
  SpawnEffect(PickFX, object().Position() + Vec3{0, 1}, 3);
  for (const DropItem& row : Items)
    if (row.DropRate * 100 > roll(0, 99)) throwOut(row);
}

void FreeChest::throwOut(const DropItem& row) const {
  if (!row.Item || !Quorvel.itemManager) return;
  for (int left = row.Count(); left > 0; --left)
    Quorvel.itemManager->DropItem(row.Item, 1, object().Position() + DropOffset, true, true, 10, "",
                                  {roll(-5, 5), roll(1, 3)}, false, true);
}

void FreeChest::frame() {
  if (!OpenChest || !CloseChest) return;
  OpenChest->Show(IsOpenned);
  CloseChest->Show(!IsOpenned);
}

void FreeChest::OnDestroying() {
  if (SpawnEffect(RemoveFX, object().Position(), 3)) PlayOneOf(RemoveSounds, object().Position());
  object().Destroy();
}

// --- by chance

void RandomDrop::started() {
  if (!GameSave::IsResumedHere()) drop();
}

void RandomDrop::drop() {
  if (ItemDropKey.empty() || !Quorvel.itemManager) return;
  const float reach = object().Scale().x;
  for (int i = 0; i < Num; ++i)
    Quorvel.itemManager->DropItem(Chance::Pick(ItemDropKey), 1,
                                  object().Position() + Vec3{Chance::Real(-reach, reach), 0}, Pop, false, LifeTime, "",
                                  true);
}
