#include <algorithm>

#include "characters/player/player_character.h"
#include "characters/status/character_buff_manager.h"
#include "engine/data/templates.h"
#include "engine/drawing/painter_frame.h"
#include "figures.h"
#include "hud/controls/gui_shortcut_manager.h"
#include "hud/player_hud.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/screens/gui_items_loader.h"
#include "visit.h"

using bench::Measure, bench::OwnFrame, bench::Usual;

namespace {
void fillBag(size_t stacks) {
  CharacterInventory& bag = *Quorvel.Player()->Inventory;
  bag.SpaceLimitBase = 1e6f;
  for (const Ref<ItemData>& item : Templates::All<ItemData>("Items"))
    if (bag.Items.size() < stacks && item->Type >= EquipType::Loot && item->Type <= EquipType::AccesoryEquip)
      bag.AddItemByItemData(item, 1, "", {}, false);
  const Ref<ItemData> axe = Templates::Load<ItemData>("Items/AXE");
  while (bag.Items.size() < stacks) bag.AddItemByItemData(axe, 1, "", {}, false);
}

// Shortcuts, states and notices, as many as there is room for.
void fillHud() {
  PlayerHUD& hud = *Quorvel.HUD;
  fillBag(20);
  for (const ItemStack& stack : Quorvel.Player()->Inventory->Items)
    hud.shortcuts->AddShortCutByItemData(stack->Item, -1);
  for (BuffType type : {BuffType::Damage, BuffType::Defend, BuffType::SickPrevent}) Quorvel.AddBuff({}, type, 1, 100);
  for (int i = 0; i < 4; ++i) Quorvel.AddActionText("A notice of the usual length", hud.IconGold, "", 100, true);
}

double screensOfFullHud() {
  const Visit visit("myhouse", 7, false);
  fillHud();
  Painter::MeasureScreens(true);
  for (int i = 0; i < 120; ++i) Frame::Run(true);
  return Painter::LastCounts().screens;
}

double fullHud() {
  const Visit visit("myhouse", 7, false);
  fillHud();
  std::vector<Ref<Object>> parts = Quorvel.HUD->object().Children();
  std::erase_if(parts, [](const Ref<Object>& part) { return !part->IsActive(); });
  auto frames = [&](bool hasHud) {
    Quorvel.HUD->SetEnabled(hasHud);
    for (const Ref<Object>& part : parts) part->Show(hasHud);
    OwnFrame();
    return Usual(10, [] { return OwnFrame(); });
  };
  return Usual(100, [&] { return frames(true) - frames(false); });
}

double bagOpens() {
  const Visit visit("myhouse", 7, false);
  fillBag(300);
  OwnFrame();
  double worst = bench::TimeOf([] { Quorvel.HUD->OpenPlayerInventory(); }) + OwnFrame();
  for (int i = 0; i < 30; ++i) worst = std::max(worst, OwnFrame());
  return worst;
}

double bagScrolls() {
  const Visit visit("myhouse", 7, false);
  fillBag(300);
  Quorvel.HUD->OpenPlayerInventory();
  for (int i = 0; i < 120; ++i) OwnFrame();
  return Usual(1200, [at = 0.0f]() mutable {
    at = std::fmod(at + 1 / 120.0f, 1.0f);
    Quorvel.HUD->inventory1->CanvasLoader->SetPosition({0, 1 - at});
    return OwnFrame();
  });
}

[[maybe_unused]] const bool hudFigures =
    Measure{"what the full screen adds to a frame", "ms", fullHud, 0.36}.Add() &&
    Measure{"what a picture with it fills", "screens", screensOfFullHud, 2.4}.Add() &&
    Measure{"the longest frame while a bag of 300 stacks opens", "ms", bagOpens, 10}.Add() &&
    Measure{"a frame while it scrolls", "ms", bagScrolls, 1.2}.Add();
}  // namespace
