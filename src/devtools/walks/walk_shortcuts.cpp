#include "characters/player/player_character.h"
#include "core/clock/game_timer.h"
#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "devtools/walks/outfits.h"
#include "engine/base/texts.h"
#include "engine/data/templates.h"
#include "engine/objects/find.h"
#include "engine/ui/ui_rect.h"
#include "hud/controls/gui_shortcut_manager.h"
#include "hud/player_hud.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "items/item_manager.h"
#include "quests/log/player_quests_manager.h"
#include "skills/skill_manager.h"
#include "world/scene/side_scroll_camera.h"

// Spares a written walk what it isn't about:
//   send Game Grant WOOD:12,NAIL:10
//   send Game Hold HOE
//   send Game StandAt 45
class WalkShortcuts : public Component {
 public:
  void Grant(const std::string& items) {
    for (const std::string& entry : Texts::Split(items, ',')) {
      const std::vector<std::string> parts = Texts::Split(entry, ':');
      const Ref<ItemData> item = Quorvel.itemManager->GetItemDataByItemKey(parts[0]);
      if (item && Played::Inventory())
        Played::Inventory()->AddItemByItemData(item, parts.size() > 1 ? Numbers::IntOr0(parts[1]) : 1, "", {}, false);
    }
  }

  void GrantMoney(int32_t money) {
    if (Played::Inventory()) Played::Inventory()->AddMoney(money);
  }

  // As the slider "GUI Size" does.
  void GUISize(int32_t percent) { Quorvel.GUIScale = static_cast<float>(percent) / 100; }

  // The same for "Camera Distance".
  void CameraDistance(int32_t distance) {
    Quorvel.ZCamera = static_cast<float>(distance) - 15;
    if (const Ref<SideScrollCamera> camera = Facade::FindSSCamera())
      camera->CameraOffset.z = camera->PlayingOffset.z = Quorvel.ZCamera;
  }

  void GrantEvent(const std::string& flag) { Quorvel.playerManager->SetEvented(flag); }

  // "BOX1,BOX2": these quests count as done.
  void Finish(const std::string& quests) {
    for (const std::string& key : Texts::Split(quests, ',')) Quorvel.playerQuest->AddCompleteKey(key);
  }

  // What the bag lacks is granted first.
  void Hold(const std::string& key) {
    const Ref<CharacterInventory> bag = Played::Inventory();
    if (!bag || bag->IsEquiped(key)) return;
    if (!bag->GetCollector(key)) Grant(key);
    if (const ItemStack stack = bag->GetCollector(key)) bag->EquipItem(stack, true);
  }

  // "35", or "35:2" with that job: a player as one would be at this level.
  void Outfit(int32_t level) { Outfits::Give(level); }
  void Outfit(const std::string& levelAndJob) {
    const std::vector<std::string> parts = Texts::Split(levelAndJob, ':');
    if (parts.size() == 2) Outfits::Give(Numbers::IntOr0(parts[0]), Numbers::IntOr0(parts[1]));
  }

  // Both classes of this job, with every skill open and at its last level; or, by "7:1", at that one.
  void Master(int32_t job) { Master(Str(job, ":5")); }
  void Master(const std::string& jobAndLevel) {
    const std::vector<std::string> parts = Texts::Split(jobAndLevel, ':');
    if (parts.size() != 2) return;
    const int job = Numbers::IntOr0(parts[0]);
    SkillManager& skills = *SkillManager::OfGame();
    for (const int jobClass : {1, 2}) skills.AddSkillByJobIndex(job, true, jobClass);
    Quorvel.Player()->Status.JobLevel = 2 * CharacterStatus::kJobLevelsAClass;
    for (const std::shared_ptr<SkillData>& skill : skills.SkillDatas)
      if (skill->JobIndex == job) skill->Level = Numbers::IntOr0(parts[1]);
  }

  // "SOLDIER1", or "SOLDIER1:3" for that quick slot, usually the last: it lies there and needs no more rest; nor does
  // the player.
  void Ready(const std::string& skillAndSlot) {
    const std::vector<std::string> parts = Texts::Split(skillAndSlot, ':');
    const ItemStack skill = Played::Inventory()->GetCollector(parts[0]);
    if (!skill) return;
    const int slot = parts.size() > 1 ? Numbers::IntOr0(parts[1]) - 1 : 4;
    skill->CooldownInUse = 0;
    Quorvel.Player()->Status.Energy = Played::Status()->EnergyMax;
    Quorvel.HUD->shortcuts->EmptySlot(slot);
    Quorvel.HUD->shortcuts->AddShortCutByItemData(skill->Item, slot);
  }

  void Wish(const std::string& key) {
    if (Quorvel.HUD) Quorvel.HUD->SetFavoriteThing(Quorvel.itemManager->GetItemDataByItemKey(key));
  }

  // "dock:market_dock": to that place, by the door with that key.
  void Visit(const std::string& way) {
    const std::vector<std::string> parts = Texts::Split(way, ':');
    if (parts.size() == 2 && Quorvel.playerManager) Quorvel.playerManager->Teleport(parts[0], parts[1]);
  }

  // A creature or a vehicle, three steps to the right.
  void Bring(const std::string& path) {
    if (const Ref<PlayerCharacter> player = Quorvel.Player())
      Object::Copy(Templates::Load(path), player->object().Position() + Vec3(3, 1));
  }

  // "RAT:10": so many of them come and fall.
  void Defeat(const std::string& foes) {
    const std::vector<std::string> parts = Texts::Split(foes, ':');
    const Ref<PlayerCharacter> player = Quorvel.Player();
    for (int left = player && parts.size() == 2 ? Numbers::IntOr0(parts[1]) : 0; left > 0; --left)
      if (const Ref<Object> foe = Object::Copy(Templates::Load("NPCS/" + parts[0]), player->object().Position()))
        foe->Send("Dead");
  }

  // The clock goes on to the next such hour.
  void WaitUntil(float hour) {
    if (const Ref<GameTimer> timer = Quorvel.timer)
      timer->TimeTravel(std::fmod(hour + 24 - timer->WorldDate.deltaHour, 24.0f) / 24 * timer->SecPerDay);
  }

  // For pictures of the place alone.
  void HideInterface() {
    for (const Ref<Canvas>& canvas : Find::All<Canvas>()) canvas->SetEnabled(false);
  }

  void StandAt(float x) {
    if (const Ref<PlayerCharacter> player = Quorvel.Player())
      player->object().SetPosition(Facade::GetGroundTouch({x, 6}) + Vec2(0, 0.05f));
  }
};

DESCRIBE(WalkShortcuts, Component) {
  METHODS(CameraDistance)
  METHODS(GUISize, Grant, GrantMoney, GrantEvent, Finish, Hold, Wish, Visit, Bring, Defeat, StandAt)
  METHODS(Ready)
  METHOD(Master, int32_t)
  METHOD(Master, const std::string&)
  METHOD(Outfit, int32_t)
  METHOD(Outfit, const std::string&)
  METHODS(WaitUntil, HideInterface)
}
