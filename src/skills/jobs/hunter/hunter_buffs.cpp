#include "skills/jobs/hunter/hunter_buffs.h"

#include "characters/body/targets.h"
#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/facade/kinds.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/drawing/particles.h"
#include "engine/physics/collider.h"
#include "engine/time/clock.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "npcs/character/npc_character.h"
#include "skills/objects/caster.h"
#include "skills/objects/skill_steps.h"

DESCRIBE(HunterBuffReload, SkillBase) { FIELDS(FX) }
DESCRIBE(HunterBuffWW, StealthBuff) { FIELDS(PassCanHeal, FX, Offset) }
DESCRIBE(HunterNoReload, TimedBuff) {}
DESCRIBE(HunterBounty, SkillBase) { FIELDS(BountyAim, CanRandom) }

namespace {
std::string fittingAmmunition(const CharacterInventory& inventory) {
  const ItemStack weapon = inventory.GetPrimaryEquipCollector();
  if (!weapon || !weapon->Item || weapon->Item->Mod.UseType != DoActionType::Throw || weapon->Item->IsOwnAmmunition())
    return Chance::Pick(Kinds::Get().Ammunition);
  return weapon->Item->Mod.Consume ? weapon->Item->Mod.Consume->ItemKey : "";
}
}  // namespace

void HunterBuffReload::started() {
  beginOnce();
  const std::string key = Played::Inventory() ? fittingAmmunition(*Played::Inventory()) : "";
  if (key.empty()) return;
  Caster::Give(key, Numbers::ToInt(Values().SkilledPointPlus));
  const auto isIts = [&](const Ref<Particles>& effect) { return effect && effect->object().Name() == key; };
  if (const auto fitting = std::ranges::find_if(FX, isIts); fitting != FX.end())
    showFX(static_cast<size_t>(fitting - FX.begin()));
}

void HunterBuffReload::showFX(size_t index) {
  Log::Info("Must show ", index);
  for (size_t i = 0; i < FX.size(); ++i)
    if (FX[i]) FX[i]->object().Show(i == index);
}

void HunterBuffWW::started() {
  StealthBuff::started();
  PlaySoundFXAtPlayer();
}

void HunterBuffWW::touchBegan(const Touch& touch) {
  const Ref<Object> other = touch.OtherObject;
  if (Player && other && other->HasTag("Enemy") && other->Get<NPCCharacter>()) Heal(*Player, Values().SkilledHealth);
}

void HunterBuffWW::lateFrame() {
  if (PassCanHeal && Player && Player->IsAlive && Quorvel.TimeScale > 0) feast();
  if (object().IsDoomed()) Log::Info("No <color=yellow>WW</color>, time is out!!!");
  StealthBuff::lateFrame();
}

void HunterBuffWW::feast() {
  for ([[maybe_unused]] const Ref<Object>& enemy :
       Targets::Enemies().Within(Values().SkilledRanged, Player->object().Position())) {
    Heal(*Player, Values().SkilledHealth);
    if (CountTo(timeTmp, 0.2f, Clock::FrameTime())) SpawnEffect(FX, object().Position() + Offset, 3);
  }
}

void HunterNoReload::started() {
  TimedBuff::started();
  Log::Info("Duration <color=yellow>", LifeTime, "</color>");
  if (Player) Player->ReloadSpeed = 0;
}

void HunterNoReload::disabled() {
  if (Player) Player->ReloadSpeed = 1;
}

void HunterBounty::started() {
  beginOnce(3);
  for (const Ref<Object>& creature : Targets::Creatures()) {
    const Ref<NPCCharacter> npc = creature->Get<NPCCharacter>();
    const float price = npc->HealthPointMax * Values().SkilledPointPlus;
    npc->ApplyBounty(BountyAim, CanRandom ? Chance::Real(price / 2, price) : price);
  }
}
