#include "world/interaction/option_menu.h"

#include <numbers>

#include "characters/player/player_character.h"
#include "characters/player/player_input_controller.h"
#include "core/ext/ext.h"
#include "core/facade/kinds.h"
#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "core/travel/scene_loader.h"
#include "engine/base/log.h"
#include "engine/base/texts.h"
#include "engine/time/clock.h"
#include "engine/ui/key_focus.h"
#include "hud/player_hud.h"
#include "items/crafting/crafter_system.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "npcs/character/npc_character.h"
#include "npcs/relationships/relationship_manager.h"
#include "quests/log/npc_quest_list.h"
#include "quests/log/player_quests_manager.h"

DESCRIBE(GUIObjectOptions, Component) {
  FIELDS(Icon, ReadyIcon, BT, Caption, Level, HasSound, UsedItem, UsedItemNum, ShowSpeed)
  METHODS(Active)
}

DESCRIBE(GUIObjectOptionLists, Component) {
  FIELDS(OptionObject, Spacing, MaxNumber, Canvas, SizeX, SizeY, Captions)
  METHODS(ClearOption)
}

// --- what a tag allows

static bool isAtHome() {
  if (!Quorvel.sceneLoader) return false;
  const std::string& scene = Quorvel.sceneLoader->SceneLoaded;
  return Ext::Has(Kinds::Get().HomeAndFarm, scene) || (scene == "island" && Quorvel.BossKilled);
}

bool GUIObjectOptionLists::CanShowByTag(const NPCCharacter& npc, const InteractiveOption& option) {
  const Ref<NPCQuestList> giver = npc.Get<NPCQuestList>();
  if (option.CompletedQuestCount > 0 && giver && giver->QuestCompletedCount(option.CompletedQuestCount)) return true;

  const std::string &tag = option.Tag, &key = option.Evented;
  const bool isClose = Quorvel.relationshipManager &&
                       Quorvel.relationshipManager->GetRelationLevel(npc.NPCKey) >= option.RelationLevelto;
  if (tag == "evented") {
    const bool isWedding = key == "READYWEDDING" || key == "READYWEDDINGCHIN";
    return HasHappened(key) && (isClose || !isWedding);
  }
  if (tag == "quest" && Quorvel.playerQuest && Quorvel.playerQuest->IsQuestCompleted(key)) return true;
  if (tag == "OnlyHome" && isAtHome()) return true;
  if (tag == "relate") return isClose;
  if (tag == "havest") return npc.Spawned;
  if (tag == "heal") return Played::Holds(npc.HealItem) > 0;
  return std::ranges::count(Texts::Split(npc.SavedData, ','), tag) > 0;
}

// --- the ring

void GUIObjectOptionLists::created() {
  if (!Canvas) Canvas = Get<UiRect>();
}

static void turnPlayerTo(const Object& thing) {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player) return;
  if (const Ref<PlayerInputController> input = player->Get<PlayerInputController>()) input->MustStop();
  if (player->IsDriving) return;  // or a rider would sit back to front from then on
  player->FlipDirectly(thing.Position().x < player->object().Position().x ? -1 : 1);
}

void GUIObjectOptionLists::GetObjectOption(Ref<InteractiveOptionsList> list) {
  if (!list) return;
  turnPlayerTo(list->object());
  Quorvel.IsFocusThing = true;
  Quorvel.CurrentTalkingTo = list->object();
  ClearOption();
  current_ = list;
  const Ref<NPCCharacter> npc = list->Get<NPCCharacter>();
  std::vector<InteractiveOption> passing;
  for (const InteractiveOption& option : list->Options)
    if (option.Show && (option.Tag.empty() || (npc && CanShowByTag(*npc, option)))) passing.push_back(option);
  Run(drawSoon(std::move(passing), list->object()));
}

Routine GUIObjectOptionLists::drawSoon(std::vector<InteractiveOption> options, Ref<Object> owner) {
  const Ref<InteractiveOptionsList> list = current_;
  co_await Seconds(0.2f);
  if (!list || current_ != list) co_return;  // closed meanwhile
  DrawOption(options, owner);
  current_ = list;
}

float GUIObjectOptionLists::SpacingAt(float guiScale) {
  static constexpr std::pair<float, float> kFactorFrom[] = {{0.5f, 20}, {0.6f, 40}, {0.7f, 60}, {0.8f, 70},
                                                            {0.9f, 75}, {1.0f, 80}, {1.1f, 82}, {1.2f, 85},
                                                            {1.3f, 80}, {1.4f, 75}, {1.5f, 60}, {1.9f, 40}};
  float factor = 40;
  for (const auto& [from, value] : kFactorFrom)
    if (guiScale >= from) factor = value;
  return guiScale * factor;
}

void GUIObjectOptionLists::DrawOption(const std::vector<InteractiveOption>& options, Ref<Object> owner) {
  ClearOption();
  if (!OptionObject || !Canvas) return;
  Spacing = SpacingAt(Quorvel.GUIScale);
  for (int i = 0; i < std::ssize(options); ++i) addButton(options[i], i, owner);
  if (!buttons_.empty()) KeyFocus::Lead(buttons_.front()->BT);
  lateFrame();
}

void GUIObjectOptionLists::addButton(const InteractiveOption& option, int index, const Ref<Object>& owner) {
  const Ref<Object> made = Object::Copy(OptionObject->object(), Canvas->object());
  if (!made) return;
  made->SetName(Str("option_", index));
  const Ref<GUIObjectOptions> button = made->Get<GUIObjectOptions>();
  button->Index = index;
  button->Option = option;
  button->HasSound = option.HasSound;
  button->Owner = owner;
  if (const auto caption = Captions.find(option.Method); caption != Captions.end())
    SetText(button->Caption, Tr(caption->second[0], caption->second[1]));
  buttons_.push_back(button);
  if (Quorvel.HUD) Quorvel.HUD->OptionDraws.push_back(button);
}

// The camera is still closing in while the buttons appear, so they follow their owner.
void GUIObjectOptionLists::lateFrame() {
  if (Canvas && current_) Canvas->At = {};
  for (const Ref<GUIObjectOptions>& button : buttons_)
    if (button && button->Owner) place(*button);
}

void GUIObjectOptionLists::place(GUIObjectOptions& button) const {
  const Ref<UiRect> rect = button.Get<UiRect>();
  if (!rect) return;
  const float scale = Quorvel.GUIScale;
  const float fromTop = static_cast<float>(button.Index) - static_cast<float>(std::ssize(buttons_) - 1) / 2;
  const float degrees = fromTop * 360 / static_cast<float>(std::max(MaxNumber, 1));
  const float angle = degrees * std::numbers::pi_v<float> / 180;
  const Vec2 radius = rect->DrawnSize() + Vec2(SizeX, SizeY) * (Spacing * scale);
  const Vec3 above = button.Owner->Position() + Vec3(0, button.Option->PositionOffsetY);
  rect->At = Quorvel.Get2DPositionForCanvas(above) + Quorvel.OptionDrawOffet +
             Vec2(std::sin(angle) * radius.x, std::cos(angle) * radius.y - 5 * scale);
  button.object().SetLocalRotation(-degrees);
}

void GUIObjectOptionLists::ClearOption() {
  if (!Canvas) return;
  current_ = {};
  buttons_.clear();
  Canvas->object().DestroyChildren();
  if (Quorvel.HUD) Quorvel.HUD->OptionDraws.clear();
}

// --- one button

void GUIObjectOptions::started() {
  scale_ = object().Scale();
  object().SetScale(0);
  setAlpha(0);
  if (!Icon || !Option) return;
  Icon->Shown = Option->Icon;
  Icon->object().Show(bool(Option->Icon));
  Icon->object().SetScale(Option->IconSize);
}

void GUIObjectOptions::lateFrame() {
  if (object().IsDoomed()) return;
  if (!Option || !Option->ActionTarget) {
    Log::Info("Target is <color=red>Null</color>");
    if (Quorvel.HUD) Quorvel.HUD->CloseAll();
    return;
  }
  object().SetScale(Lerp(object().Scale(), scale_, 0.3f));
  if (Level) Level->SetLocalRotation(-object().LocalRotation());
  if (!shown_) {
    waited_ += Clock::FrameTime();
    if (waited_ >= ShowSpeed * static_cast<float>(Index)) appear();
    return;
  }
  alpha_ = std::min(1.0f, alpha_ + 10 * Clock::FrameTime());
  setAlpha(alpha_);
}

void GUIObjectOptions::appear() {
  shown_ = true;
  const Ref<CharacterCrafter> station = Owner ? Owner->Get<CharacterCrafter>() : nullptr;
  if (ReadyIcon && station && Option->Method == "OpenCraftObject")
    ReadyIcon->object().Show(IsShown(station->FinishedIcon));
}

void GUIObjectOptions::setAlpha(float alpha) { object().Need<UiGroup>()->Alpha = alpha; }

void GUIObjectOptions::Active() {
  if (!Option || object().IsDoomed()) return;
  if (!Option->IsAffordable() || (UsedItem && Played::Holds(UsedItem) < UsedItemNum)) return Quorvel.PlayErrorSound();
  if (UsedItem) Played::Inventory()->RemoveItemByItemData(UsedItem, UsedItemNum);
  if (HasSound) Quorvel.PlayButtonSound(false, "Active");
  Option->Active();
  object().SendUpward("CloseOptions");
  Quorvel.ResetOptions();
}
