#include "characters/status/buff_manager.h"

#include "characters/player/player_character.h"
#include "core/clock/game_timer.h"
#include "core/ext/effects.h"
#include "core/ext/record.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "engine/base/log.h"
#include "engine/base/numbers.h"
#include "engine/physics/collider.h"
#include "hud/feedback/skill_buff_display.h"
#include "hud/player_hud.h"
#include "skills/objects/caster.h"
#include "skills/skill_manager.h"

DESCRIBE(BuffManager, Component) {
  FIELDS(Ruins, BuffObject)
  METHODS(PickedBuff, OnGameSaved, OnGameLoaded)
}
DESCRIBE(BuffPicking, Component) { FIELDS(RemoveFX, PickedSound) }

static std::string ruinBuffsKey() { return Quorvel.PlayerUID() + "_BUFFED"; }

// A spoiled save may name any time.
static float secondsSince(int64_t time) {
  const int64_t now = Quorvel.timer ? Quorvel.timer->GameTime : time;
  return static_cast<float>(static_cast<double>(now) - static_cast<double>(time));
}

std::shared_ptr<SkillData> BuffManager::skillOf(int index) const {
  return isRuin(index) ? SkillManager::Find(Ruins[static_cast<size_t>(index)]) : nullptr;
}

void BuffManager::PickedBuff(int index) {
  Log::Info("Pick Buff");
  const std::shared_ptr<SkillData> skill = skillOf(index);
  const SkilledValuesData* values = skill ? skill->GetSkillValues() : nullptr;
  if (values && Quorvel.timer) begin({index, Quorvel.timer->GameTime, values->SkilledDuration, 0, {}});
}

void BuffManager::begin(Buffing buff) {
  buff.Buffer = PickedBuffObject(buff.Index);
  Buffed.push_back(buff);
  if (const std::shared_ptr<SkillData> skill = skillOf(buff.Index); skill && Quorvel.HUD && Quorvel.HUD->SkillBuffs)
    Quorvel.HUD->SkillBuffs->AddSkillIcon(skill, secondsSince(buff.TimePicked));
}

Ref<Object> BuffManager::PickedBuffObject(int index) {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player || !isRuin(index)) return {};
  const Ref<Object> worker = SpawnEffect(BuffObject, player->object().Position() + Vec3{0, 1.5f}, 0, player->object());
  if (!worker) return {};
  Log::Info("Pick Buff Object");
  if (const std::shared_ptr<SkillData> skill = skillOf(index); skill && skill->GetSkillValues()) {
    SkilledValuesData values = *skill->GetSkillValues();
    worker->SendUpward("Setup", Argument::Record(values));
  }
  return worker;
}

// One ends in a frame at most.
void BuffManager::frame() {
  if (!Quorvel.timer) return;
  for (auto buff = Buffed.begin(); buff != Buffed.end(); ++buff) {
    buff->TimeLeft = buff->Duration - secondsSince(buff->TimePicked);
    if (buff->TimeLeft > 0) continue;
    if (buff->Buffer) buff->Buffer->Destroy();
    Caster::RemoveIcon(Ruins[static_cast<size_t>(buff->Index)]);  // its own seconds don't know of a night
    Buffed.erase(buff);
    return;
  }
}

// "0|5400|300&1|6000|300&"
void BuffManager::OnGameSaved() {
  std::string text;
  for (const Buffing& buff : Buffed) text += Str(buff.Index, '|', buff.TimePicked, '|', buff.Duration, '&');
  SaveTool::SetString(ruinBuffsKey(), text);
}

void BuffManager::OnGameLoaded() {
  Buffed.clear();
  for (const Record& record : Record::AllIn(SaveTool::GetString(ruinBuffsKey()), '&', '|', 3)) {
    if (!isRuin(record.Int(0))) continue;
    begin({record.Int(0), record.Time(1), record.Float(2), 0, {}});
    Log::Info("OnGameLoaded");
  }
}

// --- where they are found

static Ref<BuffManager> ruinBuffs() { return Quorvel.gameData ? Quorvel.gameData->Buffer : nullptr; }

void BuffPicking::touchBegan(const Touch& touch) {
  if (!touch.OtherObject->HasTag("Player") || object().IsDoomed()) return;
  if (ruinBuffs()) ruinBuffs()->PickedBuff(0);
  PlayOneOf(PickedSound, object().Position());
  object().Destroy();
}

void BuffPicking::frame() {
  if (!ruinBuffs() || ruinBuffs()->Buffed.empty()) return;
  SpawnEffect(RemoveFX, object().Position() + Vec3{0, 1}, 3);
  object().Destroy();
}
