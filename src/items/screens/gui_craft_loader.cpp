#include "items/screens/gui_craft_loader.h"

#include "core/quorvel.h"
#include "engine/base/log.h"
#include "engine/ui/rows.h"
#include "hud/player_hud.h"
#include "hud/widgets/signs_and_switches.h"
#include "items/crafting/crafter_system.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"

DESCRIBE(GUICraftLoader, Component) {
  FIELDS(RecipeObject, RecipeBlack, Canvas, ShowSlot, CanvasLoader, EmptyNote, Spacing)
  METHODS(OpenCraftor, LoadRecipes, Closing)
}
DESCRIBE(GUICraftItemNeed, Component) {
  FIELDS(Canvas, GuiItem, Ok, NotEnough, Selector, SwitchButton, ToolMark)
  METHODS(SwitchOption, Clear)
}
DESCRIBE(GUICraftMode, Component) {
  FIELDS(ButtonCraft, CanMake, CannotMake, NumInput, NumObject, LabelNormal, LabelPrice, Mode)
}
DESCRIBE(GUIItemOptional, GUIItem) { FIELDS(NeedNum, ActualNum, Checked) }

// --- the window

void GUICraftLoader::OpenCraftor(Ref<CrafterSystem> station) {
  Crafter = station;
  if (IsActiveAndEnabled()) enabled();
}

void GUICraftLoader::enabled() {
  LoadRecipes();
  if (CanvasLoader) CanvasLoader->SetPosition({0, 1});
}

void GUICraftLoader::LoadRecipes() {
  if (!Crafter || !Canvas) return;
  Rows::Clear(Canvas->object());
  recipesdisplay.clear();
  Crafter->RestoreNow();
  Crafter->LoadCrafted();
  Recipes = Crafter->GetCraftAble();
  lastupdate_ = Crafter->UpdateCount;
  for (const CraftOffer& offer : Recipes) {
    if (!offer->Recipe || !offer->Recipe->ItemResult) continue;
    const Ref<GUICraftRecipe> row = Rows::Add(Canvas->object(), RecipeObject);
    if (!row) break;
    row->object().SetName("Recipe_" + offer->Recipe->ItemKey);
    row->Crafter = Crafter;
    row->Inventory = Crafter->PreInventory;
    if (row->VisibleCheck && CanvasLoader) row->VisibleCheck->CanvasInside = CanvasLoader->Get<UiRect>();
    row->LoadRecipe(offer);
    row->frame();  // whole in this very picture
    recipesdisplay.push_back(row);
  }
  Show(EmptyNote, recipesdisplay.empty());
  stackRows();
}

void GUICraftLoader::lateFrame() {
  if (Crafter && Crafter->UpdateCount != lastupdate_) LoadRecipes();
  stackRows();
}

void GUICraftLoader::stackRows() {
  float height = 0;
  for (const Ref<GUICraftRecipe>& row : recipesdisplay) {
    const Ref<UiRect> rect = row ? row->Get<UiRect>() : nullptr;
    if (!rect) continue;
    rect->At.y = -height;
    height += rect->Height() + row->needhigh + Spacing;
  }
  if (CanvasLoader)
    CanvasLoader->SetContentHeight(height);
  else if (Canvas)
    Canvas->SetHeight(height);
}

void GUICraftLoader::Closing() {
  Log::Info("Closing Craft");
  Quorvel.PlayButtonSound(false, "Closing");
  if (Quorvel.HUD) Quorvel.HUD->NPCCloseAll();
}

// --- one ingredient

void GUICraftItemNeed::Clear() {
  if (Canvas) Rows::Clear(Canvas->object());
}

void GUICraftItemNeed::SetOptionalItem(std::shared_ptr<ItemInNeed> slot) {
  constexpr float kGap = 15;
  if (!GuiItem || !Canvas || !GUIRecipe) return;
  Need = std::move(slot);
  const int count = Need->RemoveAfterUsed ? GUIRecipe->CraftNum : 1;
  int32_t index = 0;
  Rows::Build(Canvas->object(), GuiItem, Need->Optional,
              [&](GUIItemOptional& shown, const ItemStack& alternative) {
                shown.GUIItemNeed = this;
                shown.Index = index++;
                shown.SetupItem(alternative->Item);
                SetText(shown.Num, Str(alternative->Num));
                shown.Inventory = GUIRecipe->Inventory;
                shown.Need = alternative->Num;
                shown.Crafter = std::make_shared<Crafting>(nullptr, nullptr, GUIRecipe->Inventory, count);
              },
              {.gap = kGap, .columns = 0});
  Show(SwitchButton, Need->Optional.size() > 1);
  Show(ToolMark, !Need->RemoveAfterUsed);
}

void GUICraftItemNeed::SwitchOption() {
  if (!Need || Need->Optional.empty()) return;
  Need->UsedIndex = (Need->UsedIndex + 1) % static_cast<int>(Need->Optional.size());
  if (GUIRecipe) GUIRecipe->NumberConfig();
}

void GUICraftItemNeed::frame() {
  if (!GUIRecipe || !GUIRecipe->Inventory || !Need) return;
  const ItemStack chosen = Need->Chosen();
  const bool isEnough = chosen && GUIRecipe->Inventory->CheckItemNumber(chosen->Item, chosen->Num);
  Show(Selector, false);
  Show(Ok, isEnough);
  Show(NotEnough, !isEnough);
}

void GUIItemOptional::lateFrame() {
  if (Inventory && Item && NeedNum) {
    Show(Checked, GUIItemNeed && GUIItemNeed->Need && GUIItemNeed->Need->UsedIndex == Index);
    const int32_t have = Inventory->GetItemNumber(Item->ItemKey);
    SetText(ActualNum, Str(Need));
    NeedNum->SetText(Str(int64_t{Need} * std::max(1, Crafter ? Crafter->CraftNum : 1), " (", have, ")"));
    NeedNum->Tint = have < Need ? Colors::White : Colors::Green;
  }
  UpdateItem();
  GUIItem::lateFrame();
}
