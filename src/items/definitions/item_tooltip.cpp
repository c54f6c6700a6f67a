#include <cmath>

#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "engine/base/numbers.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/item_equip.h"
#include "items/inventory/players_belongings.h"
#include "skills/skill_manager.h"

// The tooltip of an item: one coloured line for each number that it has.

namespace {

std::string number(float value) { return Numbers::Short(value, 2); }
std::string signedNumber(float value) { return (value > 0 ? "+" : "") + number(value); }
float whole(float value) { return std::trunc(value); }

// Most numbers read the same way: a label, the number, its unit.
struct StatRow {
  float ItemEquipData::*value;
  const char *color, *english, *thai, *before;
  float times;
  const char* after;
};
constexpr StatRow kGains[] = {
    {&ItemEquipData::HealthPointRegen, "#005500", "Health Regeneration", "ฟื้นฟูพลังชีวิต", " ", 1, " "},
    {&ItemEquipData::EnergyRegen, "#555555", "Energy Regeneration", "ฟื้นฟูกำลัง", " ", 1, " "},
    {&ItemEquipData::FoodRegen, "#2b2807", "Food Regeneration", "ฟื้นฟูความหิว", " ", 1, " "},
    {&ItemEquipData::FoodMax, "#2b2807", "Maximum Food", "ความอิ่มสูงสุด", " + ", 1, ""},
    {&ItemEquipData::FoodMaxPercent, "#2b2807", "Maximum Food", "ความอิ่มสูงสุด", " + ", 100, "%"},
    {&ItemEquipData::HealthPointRegenPercent, "#005500", "Health Regeneration", "ฟื้นฟูพลังชีวิต", " ", 100, " %"},
    {&ItemEquipData::EnergyRegenPercent, "#555555", "Energy Regeneration", "ฟื้นฟูกำลัง", " ", 100, " %"},
    {&ItemEquipData::FoodRegenPercent, "#2b2914", "Food Regeneration", "ฟื้นฟูความหิว", " ", 100, " %"},
    {&ItemEquipData::Camo, "#2b2914", "Camouflage", "โอกาสพรางตัว", " ", 100, " %"},
    {&ItemEquipData::DamageBack, "#555555", "Reflects Back", "สะท้อนการโจมตีกลับ", " ", 100, " %"},
    {&ItemEquipData::NockBack, "#555555", "Push Back Chance", "โอกาสผลักกลับ", " ", 100, " %"},
    {&ItemEquipData::MoneyGain, "#574B18", "Gold", "เงิน", " +", 1, ""},
    {&ItemEquipData::LifeSteal, "#0E652A", "Life Steal", "ดูดเลือด", " ", 100, " %"},
    {&ItemEquipData::MissChance, "#0E652A", "Evasion Chance", "โอกาสหลบ", " +", 100, "%"}};

class Tooltip {
 public:
  Tooltip(ItemEquipData& mod, EquipType type, const ItemStack& stack)
      : mod_(mod), item_(mod.CurrentItem), stack_(stack), player_(Quorvel.Player()), inventory_(Played::Inventory()) {
    isWorn_ = type != EquipType::Loot && type != EquipType::Eatable && type != EquipType::Skill;
    learnSkillLevel();
    if (const Ref<ItemEquip> slot = item_ && inventory_ ? inventory_->GetItemEquipByType(item_->Type) : nullptr)
      worn_ = slot->Collector;
  }

  std::vector<std::string> Lines() {
    describeSkill();
    if (isWorn_) {
      damage();
      defend();
      stat(mod_.BlockRate > 0, "#555555",
           Tr("Block chance", "โอกาส Block") + " " + number(mod_.BlockRate * 100) + "% " +
               worn(&ItemEquipData::BlockRate, 100, "%"));
    }
    happiness();
    health();
    if (isWorn_) speedsAndGains();
    foodAndEnergy();
    infection();
    cookingSpeed();
    if (isWorn_) ammunition();
    riding();
    return std::move(lines_);
  }

 private:
  void add(std::string text) { lines_.push_back("\n" + std::move(text)); }
  void stat(bool holds, const char* color, const std::string& text) {
    if (holds) add(Str("<color=", color, ">", text, "</color>"));
  }

  void learnSkillLevel() {
    if (const auto skill = item_ ? SkillManager::Find(item_->ItemKey) : nullptr) mod_.levelSkill = skill->Level;
  }

  void describeSkill() {
    if (!item_ || item_->Type != EquipType::Skill) return;
    const int level = mod_.levelSkill;
    if (level < 1 || level > static_cast<int>(item_->DescriptionsSkill.size())) return;
    const DescriptionSkill& text = item_->DescriptionsSkill[static_cast<size_t>(level - 1)];
    add(Tr(text.EngText, text.ThaiText));
  }

  // What upgrades add; the forge shows in red what the next level would.
  std::string upgrade(int32_t (*plus)(const ItemStack&, bool)) const {
    if (!stack_) return "";
    if (Quorvel.PreviewingItem) return Str("<color=red>+", plus(stack_, true), "</color>");
    const int32_t now = plus(stack_, false);
    return now > 0 ? Str("<color=#527a7a>+", now, "</color>") : "";
  }

  // What the player wears there now, in grey.
  std::string worn(float ItemEquipData::*value, float times, const char* unit) const {
    if (!worn_ || !worn_->Item) return "";
    const float now = worn_->Item->Mod.*value;
    if (now == 0 || mod_.*value == 0 || now == mod_.*value) return "";
    return Str(" <color=grey>(", number(now * times), unit, ")</color>");
  }

  std::string wornDamage() const {
    if (!worn_ || !worn_->Item || !item_ || item_->Mod.Damage == 0) return "";
    const SkilledValuesData& skill = inventory_->SkilledValue;
    const ItemEquipData& other = worn_->Item->Mod;
    const float base = static_cast<float>(other.Damage);
    const float sum = other.IntMult * static_cast<float>(player_->Status.INT) +
                      (1 + skill.SkillKnifeDamagePercent + skill.SkilledRangedDamagePercent) * base +
                      skill.SkillknifeDamage + skill.SkilledRangedDamage +
                      static_cast<float>(Facade::DamagePlus(worn_, false));
    return Str(" <color=grey>(", number(sum), ")</color>");
  }

  void damage() {
    if (mod_.Damage == 0) return;
    const float base = static_cast<float>(mod_.Damage);
    const std::string plus = upgrade(Facade::DamagePlus);
    std::string byMind;
    if (item_ && inventory_ && mod_.IntMult > 0)
      byMind = Str("<color=blue>+", Numbers::ToInt(mod_.IntMult * static_cast<float>(player_->Status.INT)), "</color>");
    const std::string label = Tr("Damage", "โจมตี");
    const size_t before = lines_.size();
    if (inventory_ && item_) {
      const SkilledValuesData& skill = inventory_->SkilledValue;
      const std::tuple<bool, float, const char*> shares[] = {
          {Facade::IsSword(item_->ItemKey), skill.SkillSwordPercent, " +"},
          {Facade::IsKnife(item_->ItemKey), skill.SkillKnifeDamagePercent, " +"},
          {mod_.DamageType == DamagesType::Projectile, skill.SkilledRangedDamagePercent, " +"},
          {Quorvel.IsMelee(mod_.DamageType), skill.SkillDamageWithoutWeaponPercent, "+"}};
      for (const auto& [holds, share, joint] : shares)
        if (holds && share > 0)
          add(Str("<color=#962920>", label, joint, "</color><color=grey>(</color><color=#962920>", mod_.Damage,
                  "</color>", plus, "<color=#611111>+", number(whole(share * base)), "</color>", byMind,
                  "<color=grey>)</color>", wornDamage()));
    }
    if (lines_.size() == before)
      add(Str("<color=#962920> ", label, " +</color><color=#962920>", mod_.Damage, "</color>", plus, byMind,
              wornDamage()));
  }

  void defend() {
    if (mod_.Defend == 0) return;
    const std::string plus = upgrade(Facade::DefendPlus), label = Tr("Defend", "ป้องกัน");
    std::string other;
    if (worn_ && worn_->Item)
      other = Str(" <color=grey>(", worn_->Item->Mod.Defend + Facade::DefendPlus(worn_, false), ")</color>");
    const float shield =
        inventory_ && item_ && Quorvel.IsShield(item_->ItemKey) ? inventory_->SkilledValue.SkillShieldPercent : 0;
    if (shield > 0)
      add(Str("<color=#962920>", label, " +</color><color=grey>(</color><color=#962920>", mod_.Defend, "</color>", plus,
              "<color=#611111>+", number(whole(shield * static_cast<float>(mod_.Defend))),
              "</color><color=grey>)</color>", other));
    else
      add(Str("<color=#423b24>", label, " +", mod_.Defend, "</color>", plus, other));
  }

  void happiness() {
    const float liked = player_ && item_ ? player_->GetLikeScore(item_->ItemKey) : 0;
    const float joy = whole(liked * (1 + Played::CookMastery()) * 100);
    stat(joy > 0, "#880067", Tr("Happiness", "ความสุข") + " +" + number(joy) + "% ");
  }

  // "(20+5)": what is in it, and what the eater's skill adds.
  std::string withExtra(float value, const char* extraColor) const {
    return Str("(", number(value), "</color><color=", extraColor, ">+", number(extra(value)), ")");
  }
  float extra(float value) const { return whole(food_ * value - value) + 0; }

  void health() {
    const float points = static_cast<float>(mod_.HP), gain = whole(food_ * points);
    const std::string label = Tr("Health", "พลัง");
    if (points < 0) return stat(true, "#880000", label + " -" + number(-gain));
    const bool hasExtra = food_ > 1 && extra(points) != 0;
    stat(gain != 0, "#005511", label + " +" + (hasExtra ? withExtra(points, "blue") : number(gain)));
  }

  void speedsAndGains() {
    if (mod_.AtkSpeed != 0)
      add(Str("<color=#005511>", Tr("Attack Speed", "ความเร็วโจมตี"), " ", signedNumber(mod_.AtkSpeed * 100),
              "% </color>", worn(&ItemEquipData::AtkSpeed, 100, "%")));
    stat(mod_.Lucky != 0, "#555555", Tr("Lucky", "โชคลาภ") + " " + number(mod_.Lucky * 100) + " %");
    if (mod_.MoveSpeed != 0)
      add(Str("<color=#006664>", Tr("Move Speed", "ความเร็วเคลื่อนที่"), " ", signedNumber(mod_.MoveSpeed * 10),
              "% </color> ", worn(&ItemEquipData::MoveSpeed, 10, "%")));
    rainproof();
    for (const StatRow& row : kGains)
      stat(mod_.*row.value != 0, row.color,
           Str(Tr(row.english, row.thai), row.before, number(mod_.*row.value * row.times), row.after));
    if (mod_.SpacePlus != 0)
      add(Str("<color=#153F5F>", Tr("Spaces", "ช่องใส่ของ"), " +", number(mod_.SpacePlus), "</color>",
              worn(&ItemEquipData::SpacePlus, 1, "")));
  }

  // The share that it keeps off of what the rain does to the player.
  void rainproof() {
    const float rain = player_ && player_->RainInfected > 0 ? player_->RainInfected : 0.001f;
    stat(mod_.SickPrevent != 0, "#20237C",
         Tr("Rainproof", "กันฝน") + " " + number(mod_.SickPrevent / rain * 100) + " %");
  }

  void foodAndEnergy() {
    const std::string energy = Tr("Energy", "กำลัง"), food = Tr("Food", "ความอิ่ม");
    stat(mod_.Energy != 0, "#786b49",
         energy +
             (food_ > 1 ? " " + withExtra(whole(mod_.Energy), "#888888") : " +" + number(whole(mod_.Energy * food_))));
    stat(mod_.EnergyPercent != 0, "#786b49", energy + " +" + number(mod_.EnergyPercent * 100) + "%");
    stat(mod_.HPPercent != 0, mod_.HPPercent < 0 ? "#880000" : "#005511",
         Tr("Health", "พลัง") + " +" + number(mod_.HPPercent * 100) + "%");
    stat(mod_.Food != 0, "#524226", food + " +" + (food_ > 1 ? withExtra(mod_.Food, "#450b00") : number(mod_.Food)));
    stat(mod_.FoodPercent != 0, "#524226", food + " +" + number(mod_.FoodPercent * 100) + "%");
  }

  // Eaten it changes the infection, worn it protects: both are good news when negative.
  void infection() {
    const bool eaten = stack_ && stack_->Item && stack_->Item->Type == EquipType::Eatable;
    stat(mod_.Infected > 0, "#491b7d",
         (eaten ? Tr("Infect", "ติดเชื้อ") : Tr("Sicken", "ทำให้ป่วย")) + " +" + number(mod_.Infected * 100) + "%");
    stat(mod_.Infected < 0, "#145202",
         (eaten ? Tr("Treat", "รักษา") : Tr("Resistances", "ต้านทานพิษ")) + " " + number(mod_.Infected * -100) + "%");
  }

  // Cooking times are divided by the factor.
  void cookingSpeed() {
    stat(mod_.FoodCraftSpeed > 0, "#4f0d33",
         " " + Tr("Cooking Speed", "ความเร็วในการทำอาหาร") + " " +
             signedNumber(std::round((mod_.FoodCraftSpeed - 1) * 100)) + "%");
  }

  void ammunition() {
    if (item_ && item_->AmmoMax != 0 && mod_.Consume && mod_.ConsumeNum > 0 && !item_->IsOwnAmmunition())
      stat(true, "#222222", Str(Tr("Needs", "ต้องใช้"), " : ", mod_.Consume->NameNow(), " x ", number(item_->AmmoMax)));
  }

  void riding() {
    if (!item_ || item_->Type != EquipType::PrimaryHandEquip) return;
    if (mod_.CanUseOnRide)
      add("<color=green>✓</color><color=#292929> " + Tr("Available on ride", "ใช้ได้ตอนขับขี่") + "</color>");
    else
      add("<color=red>✕</color><color=#665353> " + Tr("Unavailable on ride", "ไม่สามารถใช้ได้ตอนขับขี่") + "</color>");
  }

  ItemEquipData& mod_;
  Ref<ItemData> item_;
  ItemStack stack_, worn_;
  Ref<PlayerCharacter> player_;
  Ref<CharacterInventory> inventory_;
  bool isWorn_ = false;
  const float food_ = Played::WorthOfFood();
  std::vector<std::string> lines_;
};

std::string requirement(int has, int needed, const std::string& label, const char* color) {
  if (has >= needed) return "";
  return Str("\n<i><color=#555555> (", label, " <color=", color, ">", needed, "</color>)</color></i>");
}
}  // namespace

std::vector<std::string> ItemEquipData::GetModLine(EquipType type, const ItemStack& collector) {
  return Tooltip(*this, type, collector).Lines();
}

std::string ItemEquipData::GetModText(EquipType type, const ItemStack& collector) {
  const CharacterStatus* status = Played::Status();
  if (!status) return "";
  std::string text;
  for (const std::string& line : GetModLine(type, collector)) text += line;
  text += requirement(status->STR, STRRequired, Tr("Strength Required", "ความแข็งแรง ที่ต้องการ"), "#9c0825");
  text += requirement(status->AGI, AGIRequired, Tr("Agility Required", "ความว่องไวที่ต้องการ"), "#069658");
  text += requirement(status->INT, INTRequired, Tr("Intelligent Required", "สติปัญญา ที่ต้องการ"), "#005eff");
  text += requirement(status->Level, LevelRequired, Tr("Level Required", "ระดับ ที่ต้องการ"), "#734d1c");
  return text + "\n";
}
