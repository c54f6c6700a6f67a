#include "hud/panels/gui_status.h"

#include <optional>

#include "characters/damage/damage_package.h"
#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "engine/ui/key_focus.h"
#include "hud/panels/trained_stats.h"
#include "hud/widgets/value_bar.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/item_equip.h"
#include "items/inventory/players_belongings.h"

DESCRIBE(GUIStatus, Component) {
  FIELDS(StarsBadge, PermadeathObj, STR, AGI, INT, Name, Point, DamageText, DefendText, Level, EXP, STRbtUp, AGIbtUp,
         INTbtUp, ExpBar, HungryBar, EnergyBar, HealthyBar, STRexpBar, AGIexpBar, INTexpBar, InfectedBar1, InfectedBar2,
         Explain)
  METHODS(UpgradeSTR, UpgradeAGI, UpgradeINT)
}
DESCRIBE(GUIMiniDetail, Component) {
  FIELDS(Atk, Def, MoveSpeedNum, AtkSpeedNum, BlockRate, Happyness, Dps, Flee)
  METHODS(Show, Close)
}
DESCRIBE(StatusAdding, Component) {
  FIELDS(StateType, Value, ExpBar, NameText, IconStatus, StatusIcons)
  METHODS(Close, applyColor)
}

namespace {

using Numbers::ToInt;

// 12 or 12.5, without the dust that sums of floats gather.
std::string plain(float value) { return Numbers::Short(value, 2); }

// What the player's skills add to the things in its hands; none where a skill doesn't go with them.
struct SkillShares {
  std::optional<int32_t> ranged, blade, melee, shield;

  SkillShares(const CharacterInventory& bag, bool withLosses) {
    const auto share = [&](float percent, float of) {
      return percent > 0 || (withLosses && percent < 0) ? std::optional(ToInt(percent * of)) : std::nullopt;
    };
    const SkilledValuesData& skills = bag.SkilledValue;
    if (const Ref<ItemData> weapon = itemIn(bag.GetPrimaryEquip())) {
      const auto damage = static_cast<float>(weapon->Mod.Damage);
      if (weapon->Mod.DamageType == DamagesType::Projectile) ranged = share(skills.SkilledRangedDamagePercent, damage);
      if (Facade::IsKnife(weapon->ItemKey)) blade = share(skills.SkillKnifeDamagePercent, damage);
      if (Facade::IsSword(weapon->ItemKey)) blade = share(skills.SkillSwordPercent, damage);
      if (Facade::IsMelee(weapon->Mod.DamageType)) melee = share(skills.SkillDamageWithoutWeaponPercent, damage);
    }
    if (const Ref<ItemData> other = itemIn(bag.GetSecondaryEquip()); other && Facade::IsShield(other->ItemKey))
      shield = share(skills.SkillShieldPercent, static_cast<float>(other->Mod.Defend));
  }

 private:
  static Ref<ItemData> itemIn(const Ref<ItemEquip>& hand) {
    return hand && hand->Collector ? hand->Collector->Item : nullptr;
  }
};

float intelligenceShare(const PlayerCharacter& player) {
  return player.Inventory->IntelligentMultAll * static_cast<float>(player.Status.INT);
}

std::string attackBreakdown(const PlayerCharacter& player) {
  const SkillShares shares(*player.Inventory, true);
  const float intelligence = intelligenceShare(player);
  float base = player.Damage - player.Inventory->DamageAll, equipment = player.Inventory->DamageAll;
  for (const auto& share :
       {intelligence > 0 ? std::optional(ToInt(intelligence)) : std::nullopt, shares.ranged, shares.blade})
    if (share) equipment = std::trunc(equipment) - static_cast<float>(*share);
  base -= static_cast<float>(shares.melee.value_or(0));

  auto red = [](std::optional<int32_t> share) { return share ? Str("+<color=red>", *share, "</color>") : ""; };
  const std::string parts =
      Str(equipment == 0 ? "" : plain(equipment), red(shares.melee), red(shares.ranged),
          intelligence > 0 ? Str("+<color=blue>", plain(intelligence), "</color>") : "", red(shares.blade));
  return Str(Tr("Damage : ", "พลังโจมตี : "), "<color=#eb6e34>", plain(base), "</color>", parts.empty() ? "" : "+",
             parts);
}

std::string evasion(const PlayerCharacter& player) {
  const int32_t crowd = ToInt(player.FleeRevert);
  return Str(Tr("Evasion", "หลบหลีก"), " <color=", crowd >= 1 ? "yellow" : "#00FF4D", Tr("> ", ">"),
             std::clamp(ToInt(player.NowMissChanceAll * 100), 0, 100), "%</color>",
             crowd >= 1 ? Str("<color=red>", Tr(" Mobbed x", " โดนรุม x"), crowd, "</color>") : "");
}
}  // namespace

// --- the window

void GUIStatus::spendPoint(const char* button, void (CharacterStatus::*raise)()) const {
  Quorvel.PlayButtonSound(false, button);
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player || player->Status.Point < 1) return;
  (player->Status.*raise)();
  if (player->Status.Point < 1) KeyFocus::Lead(Explain);  // one press too many would take the tool out of the hand
}

void GUIStatus::UpgradeSTR() { spendPoint("UpgradeSTR", &CharacterStatus::UpSTR); }
void GUIStatus::UpgradeAGI() { spendPoint("UpgradeAGI", &CharacterStatus::UpAGI); }
void GUIStatus::UpgradeINT() { spendPoint("UpgradeINT", &CharacterStatus::UpINT); }

void GUIStatus::frame() {
  Show(StarsBadge, Quorvel.GameMode > 1);
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player) return;
  Show(PermadeathObj, Quorvel.GameMode > 0);
  SetText(Name, player->Name);
  showStats(player->Status);
  if (player->Inventory) showAttackAndDefence(*player);
  showBars(*player);
}

void GUIStatus::showStats(const CharacterStatus& status) {
  SetText(STR, Str(status.STR));
  SetText(AGI, Str(status.AGI));
  SetText(INT, Str(status.INT));
  SetText(Level, Str(Tr("Level ", "ระดับ "), status.Level));
  SetText(EXP, OutOf(status.EXP, status.EXPMax));
  SetText(Point, Str(status.Point));
  for (const Ref<Object>& button : {STRbtUp, AGIbtUp, INTbtUp}) Show(button, status.Point >= 1);
}

// A weapon that works by intelligence shows that share and no other.
void GUIStatus::showAttackAndDefence(const PlayerCharacter& player) {
  const float intelligence = intelligenceShare(player);
  float damage = player.Damage - intelligence;
  std::string added, shield;
  if (intelligence > 0) {
    added = Str("<color=blue> + ", plain(intelligence), "</color>");
  } else {
    const SkillShares shares(*player.Inventory, false);
    for (const auto& share : {shares.ranged, shares.blade, shares.melee}) {
      if (!share) continue;
      damage -= static_cast<float>(*share);
      added = Str("<color=#611111>+", *share, "</color>");
    }
    if (shares.shield) shield = Str("<color=#445555>+", *shares.shield, "</color>");
  }
  SetText(DamageText, plain(damage) + added);
  SetText(DefendText, plain(player.Defend) + shield);
}

void GUIStatus::showBars(const PlayerCharacter& player) {
  const CharacterStatus& status = player.Status;
  auto setWithText = [](const Ref<ValueBar>& bar, float value, float maximum) {
    SetBar(bar, value, maximum);
    if (bar) bar->CustomText = OutOf(value, maximum);
  };
  SetBar(ExpBar, status.EXP, status.EXPMax);
  SetBar(STRexpBar, status.STRExp, status.STRExpMax);
  SetBar(AGIexpBar, status.AGIExp, status.AGIExpMax);
  SetBar(INTexpBar, status.INTExp, status.INTExpMax);
  setWithText(EnergyBar, status.Energy, status.EnergyMax);
  setWithText(HungryBar, status.Food, status.FoodMax);
  setWithText(HealthyBar, player.HealthPoint, player.HealthPointMax);
  SetBar(InfectedBar1, status.Infected, 1);
  SetBar(InfectedBar2, status.Infected, 1);
}

// --- the breakdown

void GUIMiniDetail::frame() {
  constexpr float kPercentOfBestMood = 58.82353f;
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player || !player->Inventory) return;
  const CharacterInventory& bag = *player->Inventory;
  const float skilledSpeed =
      bag.SkilledValue.SkilledAtkSpeedPercent + 1 + bag.SkilledValue.SkillATKSpeedWithoutWeaponPercent;
  SetText(Atk, attackBreakdown(*player));
  SetText(Def, Str(Tr("Defend : ", "พลังป้องกัน : "), plain(player->Defend - bag.DefendAll),
                   bag.DefendAll != 0 ? "+" + plain(bag.DefendAll) : ""));
  SetText(MoveSpeedNum, Str(Tr("Move Speed : ", "ความเร็วเคลื่อนที่ : "), ToInt(player->RealMoveSpeed * 10)));
  SetText(AtkSpeedNum,
          Str(Tr("Attack Speed : ", "ความเร็วโจมตี : "), ToInt(skilledSpeed * (player->AttackSpeedMultOverAll * 10))));
  SetText(BlockRate, Str(Tr("Block Rate ", "โอกาส Block "), plain(bag.BlockRateAll * 100), "%"));
  SetText(Happyness, Str(Tr("Happiness ", "ความสุข "), ToInt(player->Happyness * kPercentOfBestMood), "%"));
  SetText(Dps, Str("DPS ", ToInt(player->DPS)));
  SetText(Flee, evasion(*player));
}

// --- training

void StatusAdding::frame() {
  const TrainedStat* stat = TrainedStat::Of(StateType);
  if (!stat) return;
  SetText(NameText, Tr(stat->name, stat->nameThai));
  if (const CharacterStatus* status = Played::Status())
    SetBar(ExpBar, status->*stat->experience, status->*stat->needed);
  applyColor(stat->color);
  if (IconStatus && StateType < std::ssize(StatusIcons))
    IconStatus->Shown = StatusIcons[static_cast<size_t>(StateType)];
}

void StatusAdding::applyColor(const std::string& hex) {
  const Ref<Object> painted = Value && Value->Bar ? Value->Bar->object().Child(0) : nullptr;
  if (!painted) return;
  if (!barImage_)
    barImage_ = painted->Get<Image>();
  else if (const std::optional<Color> color = Color::Parse(hex))
    barImage_->Tint = *color;
}
