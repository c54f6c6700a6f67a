#include "world/building/construction_object.h"

#include <algorithm>

#include "core/ext/effects.h"
#include "core/ext/record.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "engine/base/chance.h"
#include "engine/drawing/shapes.h"
#include "engine/objects/find.h"
#include "engine/ui/key_focus.h"
#include "hud/panels/gui_pop_up.h"
#include "hud/player_hud.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "world/building/needs.h"
#include "world/building/upgrades.h"
#include "world/farming/water.h"
#include "world/interaction/interactive_trigger.h"
#include "world/interaction/teleport_on_press.h"

RECORD(ConstructionProcess) { FIELDS(ItemNeed, Number) }
DESCRIBE(ConstructionObject, ObjectPlaced) {
  FIELDS(Processing, currentForm, BuildTrigger, BuildForm, CompleteForm, FrameForm, SoundBuilding, SoundDryBuild,
         SoundBuilded, RemoveSFX, BuildFX, BuildDryFX, RemoveEffect, RemoveOffset)
  METHODS(RemoveThis, ClearOption, clearOption, ApplyData, PrepareData)
}
DESCRIBE(ConstructionUpgraded, Component) {
  FIELDS(Upgraded)
  METHODS(ApplyKey)
}
DESCRIBE(BuildingObject, ObjectPlaced) {
  FIELDS(Level, Exp, ExpMax)
  METHODS(ApplyData, PrepareData)
}

// --- building

void ConstructionObject::BuildProcess() {
  const Ref<CharacterInventory> bag = Played::Inventory();
  if (IsComplete() || !step().ItemNeed || !bag) return;
  const auto [material, number] = step();
  const int32_t brought = std::min(bag->GetItemNumber(material), number - ItemInBuilded);
  if (brought > 0 && bag->RemoveItemByItemData(material, brought)) ItemInBuilded += brought;

  const bool isEnough = ItemInBuilded >= number;
  if (isEnough)
    finishStep();
  else
    Needs::TellLack(*material);
  Quorvel.Play2DSound(Chance::Pick(isEnough ? SoundBuilding : SoundDryBuild), true);
  SpawnEffect(isEnough ? BuildFX : BuildDryFX, object().Position() + Vec3(0, 1), 3);
  ClearOption();
  if (!IsComplete()) return;
  PlayOneOf(SoundBuilded, object().Position());
  object().SendUpward("Builded");
}

void ConstructionObject::finishStep() {
  ItemInBuilded = 0;
  ++currentForm;
  PrepareData();
}

void ConstructionObject::ClearOption() {
  for (const Ref<Object>& option : Find::Tagged("Option")) option->Destroy();
}

void ConstructionObject::frame() {
  if (!IsComplete() && BuildTrigger) showNeed();
  ShowLatestForm();
  ObjectPlaced::frame();
}

void ConstructionObject::showNeed() {
  if (BuildTrigger->NeedText) BuildTrigger->NeedText->Text = Str('x', step().Number - ItemInBuilded);
  if (step().ItemNeed) BuildTrigger->Icon = step().ItemNeed->Icon;
  BuildTrigger->HeaderText = Str('(', ItemInBuilded, " / ", step().Number, ')');
}

void ConstructionObject::ShowLatestForm() {
  if (IsComplete() && CompleteForm && !std::exchange(BuildedReady, true))
    for (const Ref<Object>& part : object().Children()) callComponentToChild(part, "BuildedCompleted");
  Show(CompleteForm, IsComplete());
  Show(BuildForm, !IsComplete());
  Show(FrameForm, currentForm > 0);
}

void ConstructionObject::callComponentToChild(const Ref<Object>& part, const std::string& message) {
  for (const Ref<Object>& child : part->Children()) child->SendUpward(message);
}

// --- tearing down

std::string ConstructionObject::whatBecomesOfIt() const {
  if (!IsComplete()) return Tr("\nThe plan and what you brought will be lost.", "\nแบบแปลนกับของที่ขนมาจะหายไปด้วย");
  if (!Get<TeleportOnPress>()) return "";
  if (const Ref<ConstructionUpgraded> farm = Get<ConstructionUpgraded>())
    return IsShown(farm->Upgraded)
               ? Tr("\nIts feeder and the feed will be lost.", "\nเครื่องให้อาหารกับอาหารข้างในจะหายไปด้วย")
               : Tr("\nThe feed in its trough will be lost.", "\nอาหารในรางจะหายไปด้วย");
  return Tr("\nWhat stands inside waits in your next one.", "\nของที่ตั้งไว้ข้างในจะไปรออยู่ในหลังต่อไป");
}

void ConstructionObject::RemoveThis() {
  AskToDestroy(whatBecomesOfIt(), [site = Ref<ConstructionObject>(this)] {
    if (site) site->tearDown();
  });
}

void ConstructionObject::AskToDestroy(const std::string& consequence, const std::function<void()>& destroy) {
  if (!Quorvel.HUD || !Quorvel.HUD->PopUp) return;
  Quorvel.HUD->PopUp->Asking(
      Tr("Are you sure \nDo you want to destroy this?", "คุณแน่ใจแล้วหรอ \nว่าต้องการทำลายสิ่งก่อสร้างนี้?") + consequence,
      destroy);
  const Ref<Object> no = Quorvel.HUD->PopUp->ButtonCancel;
  KeyFocus::Lead(no ? no->Get<Control>() : nullptr);  // whoever brings materials presses on and on
}

void ConstructionObject::tearDown() {
  SpawnEffect(RemoveEffect, object().Position() + RemoveOffset, 3);
  PlayOneOf(RemoveSFX, object().Position());
  object().Destroy();
}

// --- what it remembers

// A tank's water follows the steps.
void ConstructionObject::PrepareData() {
  Data = Record::Of(currentForm, Form, ItemInBuilded);
  if (const Ref<WellObject> tank = object().GetBelow<WellObject>(); tank && IsComplete()) Data += ',' + tank->State();
}

void ConstructionObject::ApplyData(const std::string& data) {
  if (data.empty()) return;
  if (const Record state(data); state.Size() >= 2) {
    size_t field = 0;
    for (int32_t* value : {&currentForm, &Form, &ItemInBuilded}) {
      state.Read(field++, *value);
      *value = std::max(*value, 0);
    }
    if (const Ref<WellObject> tank = object().GetBelow<WellObject>(); tank && state.Size() > field + 2)
      tank->ApplyData(Str(state.Text(field), ',', state.Text(field + 1), ',', state.Text(field + 2)));
  }
  tellKey();
}

// --- its relatives

void ConstructionUpgraded::ApplyKey(const std::string& key) {
  Show(Upgraded, SaveTool::HasKey(FarmUpgrader::SaveKeyOf(key)));
}

void BuildingObject::PrepareData() { object().SendUpward("SaveData", Record::Of(ItemKey, Exp, ExpMax)); }

void BuildingObject::ApplyData(const std::string& data) {
  const Record state(data);
  if (!state.Text(0).empty()) object().SendUpward("ApplyItemKey", state.Text(0));
  state.Read(1, Exp);
  state.Read(2, ExpMax);
}
