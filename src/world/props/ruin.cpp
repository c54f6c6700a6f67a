#include "world/props/ruin.h"

#include "characters/body/layers.h"
#include "characters/player/player_character.h"
#include "characters/status/character_buff_manager.h"
#include "core/ext/effects.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/base/log.h"
#include "engine/drawing/particles.h"
#include "engine/physics/collider.h"

ENUM(RuinType, None, Damage, Defend, MoveSpeed, AttackSpeed)
RECORD(RuinPickerType) { FIELDS(Type, Value, Duration, PickSound) }
DESCRIBE(Ruin, Component) {
  FIELDS(PickType, Icons, IconShow, PickFX, TypeOfRuin, BreakSound)
  METHODS(OnStart, SetType)
}

namespace {
struct Blessing {
  RuinType kind;
  BuffType buff;  // its number is that of the icon too
  const char *name, *english, *thai;
};
constexpr Blessing kBlessings[] = {
    {RuinType::Damage, BuffType::Damage, "Damage", "Maximum Strength", "พลังช้างสาร"},
    {RuinType::Defend, BuffType::Defend, "Defend", "Maximum Armor", "ข..แข็งแกร่ง"},
    {RuinType::MoveSpeed, BuffType::MoveSpeed, "MoveSpeed", "Maximum Speed", "ไปให้สุดขอบฟ้า"},
    {RuinType::AttackSpeed, BuffType::AttackSpeed, "AttackSpeed", "Fast Hands", "ความไวแสง"},
};

const Blessing* blessingOf(const RuinPickerType& row) {
  const Blessing* found = std::ranges::find(kBlessings, row.Type, &Blessing::kind);
  return found == std::end(kBlessings) ? nullptr : found;
}
}  // namespace

void Ruin::OnStart() {
  const Ref<CharacterBuffManager> buffs = Quorvel.gameData ? Quorvel.gameData->Buffs : nullptr;
  if (!buffs) return;
  auto isRunning = [&](const RuinPickerType& row) {
    return blessingOf(row) && buffs->IsStacked(blessingOf(row)->buff);
  };
  TypeOfRuin = Chance::Pick(PickType);
  if (!isRunning(TypeOfRuin) || buffs->Buffeds.size() >= std::size(kBlessings)) return;
  Log::Info("<color=yellow>", blessingOf(TypeOfRuin)->name, "</color> Already Buffed");
  std::vector<RuinPickerType> others = PickType;
  std::erase_if(others, isRunning);
  if (!others.empty()) TypeOfRuin = Chance::Pick(others);
}

void Ruin::SetType() {
  if (PickType.empty()) return;
  const int rows = static_cast<int>(std::min(PickType.size(), std::size(kBlessings)));
  TypeOfRuin = PickType[static_cast<size_t>(Chance::Whole(0, rows))];
}

void Ruin::frame() {
  if (const Ref<PlayerCharacter> player = Quorvel.Player())
    object().SetLayer(player->object().Parent() ? kRuinForRidersLayer : kRuinForWalkersLayer);
  if (const Blessing* blessing = blessingOf(TypeOfRuin))
    if (const auto index = static_cast<size_t>(blessing->buff); index < Icons.size()) icon_ = Icons[index];
  if (IconShow) IconShow->Image = icon_;
}

void Ruin::touchBegan(const Touch& touch) {
  if (!touch.OtherObject->HasTag("Player") || object().IsDoomed()) return;
  if (PickFX) {
    bless();
    Object& shards = PickFX->object();
    shards.Show();
    shards.SetParent({});
    shards.Destroy(3);
  }
  object().Destroy();
}

void Ruin::bless() const {
  Quorvel.Play2DSound(TypeOfRuin.PickSound);
  PlayOneOf(BreakSound, object().Position());
  const Blessing* blessing = blessingOf(TypeOfRuin);
  if (!blessing) return;
  Quorvel.AddBuff({}, blessing->buff, TypeOfRuin.Value, TypeOfRuin.Duration);
  Notice(blessing->english, blessing->thai, icon_, "ruin", 5);
}
