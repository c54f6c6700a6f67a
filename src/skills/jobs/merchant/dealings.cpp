#include "skills/jobs/merchant/dealings.h"

#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/facade/kinds.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/objects/find.h"
#include "items/definitions/item_data.h"
#include "items/item_manager.h"
#include "items/pickups/item_drop.h"
#include "skills/objects/caster.h"
#include "skills/objects/skill_spawn_things.h"
#include "skills/objects/skill_steps.h"

DESCRIBE(MixPotion, SkillBase) {}
DESCRIBE(MerchantPromotion, SkillBase) { FIELDS(BillboardPromotion) }
DESCRIBE(SaleBoard, Component) {
  FIELDS(VFX)
  METHODS(ApplyValues)
}
DESCRIBE(MerchantRandomItem, SkillBase) {}
DESCRIBE(MerchantSlaver, SkillBase) { FIELDS(Slave, Size) }
DESCRIBE(MerchantSuckEverything, SkillBase) {}

void MixPotion::started() {
  beginOnce();
  Caster::Give(Chance::Pick(Kinds::Get().Potions), Numbers::ToInt(Values().SkilledPointPlus));
}

void MerchantPromotion::started() {
  beginOnce(3);
  const Ref<Object> board = SpawnEffect(BillboardPromotion, OnGround(object().Position(), 1));
  if (!board) return;
  board->SendUpward("ApplyValues", Argument::Record(Values()));
  board->SetUp(GroundNormal(board->Position() + Vec3(0, 1)));
}

void SaleBoard::ApplyValues(const SkilledValuesData& skilled) {
  mySkill = skilled;
  timeTmp = 0;
  if (Quorvel.Player()) Quorvel.Player()->BonusSellingShop += skilled.SkilledPointPlus;
}

void SaleBoard::playVFX() { SpawnEffect(VFX, object().Position(), 3); }

void SaleBoard::frame() {
  if (!mySkill || !CountTo(timeTmp, mySkill->SkilledDuration, GameFrameTime())) return;
  playVFX();
  if (Quorvel.Player()) Quorvel.Player()->BonusSellingShop -= mySkill->SkilledPointPlus;
  object().Destroy();
}

void MerchantRandomItem::started() {
  beginOnce(3);
  if (!Caster::Carrier() || !Quorvel.itemManager) return;
  std::vector<Ref<ItemData>> loot = Quorvel.itemManager->Items;
  std::erase_if(loot, [](const Ref<ItemData>& item) { return !item || item->Type != EquipType::Loot; });
  for (int dropped = 0; dropped < Count(Values().SkilledPointPlus) && !loot.empty(); ++dropped) {
    const Ref<ItemData> item = Chance::Pick(loot);
    std::erase(loot, item);
    const Vec2 toss(static_cast<float>(Chance::Whole(-3, 3)), static_cast<float>(Chance::Whole(2, 5)));
    Quorvel.itemManager->DropItem(item, 1, Caster::Carrier()->Position(), true, false, 60, "", toss, true, false);
  }
}

void MerchantSlaver::started() {
  beginOnce(3);
  for (int hired = 0; hired < Count(Values().SkilledPointPlus); ++hired) {
    const Ref<Object> helper = SpawnEffect(Slave, GroundBeside(object().Position(), Chance::Real(-Size, Size)));
    if (!helper) return;
    helper->Need<NPCFriend>()->Duration = Values().SkilledDuration;
    if (Quorvel.Player()) helper->SendUpward("SetLeader", Quorvel.Player()->object());
  }
}

void MerchantSuckEverything::started() {
  beginOnce(3);
  if (!Quorvel.Player()) return;
  for (const Ref<ItemDrop>& drop : Find::All<ItemDrop>())
    if (Distance(drop->object().Position(), object().Position()) <= Values().SkilledPointPlus)
      drop->Select(Quorvel.Player()->object());
}
