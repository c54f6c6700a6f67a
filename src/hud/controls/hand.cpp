#include "hud/controls/hand.h"

#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/ext/ext.h"
#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "engine/input/input.h"
#include "engine/objects/find.h"
#include "engine/time/clock.h"
#include "engine/ui/graphics.h"
#include "hud/controls/gui_interactive.h"
#include "hud/controls/gui_interactive_manager.h"
#include "hud/player_hud.h"
#include "items/definitions/item_data.h"
#include "items/pickups/item_drop.h"
#include "npcs/character/npc_character.h"
#include "npcs/character/npc_dialog_list.h"
#include "quests/log/npc_quest_list.h"
#include "world/farming/plant.h"
#include "world/interaction/interactive_trigger.h"
#include "world/interaction/teleport_on_press.h"

DESCRIBE(Hand, Component) { FIELDS(Reach, AtTheFeet, Doorway, Sign) }

static float wayTo(const Object& thing) { return Distance(thing.Position(), Quorvel.Player()->object().Position()); }

static Ref<ItemDrop> nearestDrop(float reach) {
  std::vector<Ref<ItemDrop>> drops = Find::All<ItemDrop>();
  std::erase_if(drops, [&](const Ref<ItemDrop>& drop) {
    return drop->picked || !drop->IsPickAble || wayTo(drop->object()) >= reach;
  });
  return Ext::MinBy(drops, [](const Ref<ItemDrop>& drop) { return wayTo(drop->object()); });
}

// How far it lies in the direction in which the player looks.
static float wayAhead(const Object& thing) {
  const Object& player = Quorvel.Player()->object();
  return (thing.Position().x - player.Position().x) * (player.Scale().x < 0 ? 1 : -1);
}

static bool isBehind(const GUIInteractive& prompt) {
  constexpr float kAtOnesSide = 0.7f;
  return wayAhead(prompt.Trigger->object()) < -kAtOnesSide;
}

// Somebody has something to say about an errand.
static bool hasErrand(const GUIInteractive& prompt) {
  const Ref<NPCQuestList> giver = prompt.Trigger->object().GetUpward<NPCQuestList>();
  return giver && giver->FirstQuest;
}

static bool isPassing(const GUIInteractive& prompt) {
  const Ref<NPCCharacter> npc = prompt.Trigger->Person();
  return npc && npc->moveDir.x != 0;
}

// One more step and one can talk to them: then a companion at one's heels isn't meant.
static bool somebodyIsAhead() {
  constexpr float kFewSteps = 5;
  return std::ranges::any_of(Find::All<NPCDialogList>(), [&](const Ref<NPCDialogList>& one) {
    const float way = wayAhead(one->object());
    const Ref<NPCCharacter> npc = one->Get<NPCCharacter>();
    return way > 0 && way < kFewSteps && npc && !npc->Record();
  });
}

static bool takesTime(const GUIInteractive& way) {
  const Ref<TeleportOnPress> door = way.Trigger->object().Get<TeleportOnPress>();
  return door && door->TimeTravel > 0;
}

// How little it is meant: its distance, longer behind the player's back, and by what it is. People come before things;
// and whatever the button shows already stays, as long as both shuffle about.
static float remoteness(const GUIInteractive& prompt) {
  constexpr float kBehind = 1.5f, kPerson = -1.1f, kErrand = -0.6f, kMeantAlready = -0.25f, kPassing = 0.7f;
  const float byKind = prompt.Kind() == PromptKind::Wanted      ? -1.0f
                       : prompt.Kind() == PromptKind::Wild      ? 0.6f
                       : prompt.Kind() == PromptKind::Companion ? 10
                                                                : 0;
  return wayTo(prompt.Trigger->object()) + (isBehind(prompt) ? kBehind : 0) + byKind +
         (prompt.IsPerson() ? kPerson : 0) + (isPassing(prompt) ? kPassing : 0) + (hasErrand(prompt) ? kErrand : 0) +
         (Quorvel.HUD->Interactives->Meant == &prompt ? kMeantAlready : 0);
}

// A ripe crop, or somebody with an errand: nobody who stands so near means the gate behind them.
static bool isWantedNow(const GUIInteractive& prompt) {
  constexpr float kArmsLength = 2;
  return (prompt.Kind() == PromptKind::Wanted || hasErrand(prompt)) && wayTo(prompt.Trigger->object()) < kArmsLength;
}

// The player stands right in a gate, which will ask anyway, and it is somebody or something a step off.
static bool isFarther(const GUIInteractive& thing, const GUIInteractive& way) {
  constexpr float kWithin = 0.7f, kStep = 0.5f;
  const float there = wayTo(way.Trigger->object());
  return takesTime(way) && there < kWithin && wayTo(thing.Trigger->object()) > there + kStep;
}

Ref<GUIInteractive> Hand::meantPrompt(bool& isBesideDoor) const {
  constexpr float kNear = 1.4f;
  std::vector<Ref<GUIInteractive>> things = Quorvel.HUD->Interactives->InteractiveGUISpawned, ways;
  const bool pressesOn = Quorvel.HUD->Interactives->HasJustUsed();
  std::erase_if(things, [&ways, pressesOn](const Ref<GUIInteractive>& prompt) {
    if (!prompt || !prompt->Trigger || prompt->StandsAside() || (pressesOn && isBehind(*prompt))) return true;
    const bool isWay = prompt->Kind() == PromptKind::Way;
    if (isWay) ways.push_back(prompt);
    return isWay;
  });
  std::erase_if(things, [](const auto& one) { return one->Kind() == PromptKind::Companion && somebodyIsAhead(); });
  const Ref<GUIInteractive> thing = Ext::MinBy(things, [](const auto& prompt) { return remoteness(*prompt); });
  const Ref<GUIInteractive> way = Ext::MinBy(ways, [](const auto& prompt) { return wayTo(prompt->Trigger->object()); });
  const bool isMeant = thing && (remoteness(*thing) < kNear || isWantedNow(*thing));
  if (thing && (!way || (isMeant && !isFarther(*thing, *way)))) return thing;
  const float width = Doorway + (Quorvel.Player()->object().Parent() ? 1.0f : 0.0f);  // riders stop less exactly
  const float aside = way ? way->Trigger->object().Position().x - Quorvel.HUD->Interactives->PlayerPosition.x : 0;
  if (way && std::abs(aside) <= width && !hasJustArrived()) return way;
  const bool isPassed = thing && way && isBehind(*thing) && wayTo(thing->Trigger->object()) > std::abs(aside);
  isBesideDoor = way && (!thing || isPassed);
  return isPassed ? Ref<GUIInteractive>() : thing;
}

Hand::Meant Hand::findMeant() const {
  Meant meant;
  if (Quorvel.HUD->Interactives) meant.prompt = meantPrompt(meant.isBesideDoor);
  const bool isThing = meant.prompt && meant.prompt->Kind() != PromptKind::Way;
  const float reach =
      isThing ? std::clamp(wayTo(meant.prompt->Trigger->object()), AtTheFeet, std::max(AtTheFeet, Reach)) : Reach;
  meant.drop = nearestDrop(reach);
  return meant;
}

void Hand::frame() {
  if (Quorvel.HUD && Quorvel.HUD->IsTalking()) busyAt_ = Clock::Now();
  if (!Quorvel.HUD || Quorvel.HUD->IsOption() || !Quorvel.Player()) return;
  if (Quorvel.HUD->IsFishing()) return;  // the same key pulls at the line, beside many a door
  constexpr int kGlance = 6;             // frames between two looks around
  const bool isPressed = Input::WasPressed("Pick");
  if (!isPressed && Clock::Frame() % kGlance != 0) return;
  const Meant meant = findMeant();
  const bool isNewWay = isWay(meant) && watchWay(*meant.prompt);
  showSign(meant);
  if (Quorvel.HUD->Interactives) Quorvel.HUD->Interactives->Meant = meant.drop ? Ref<GUIInteractive>() : meant.prompt;
  if (!isPressed) return;
  constexpr double kSameWork = 1;  // whoever presses on and on doesn't mean the door that comes next
  const bool isBusy = Clock::Now() - busyAt_ < kSameWork;
  if (isBusy || !isWay(meant)) busyAt_ = Clock::Now();
  const bool mustAsk = isNewWay || (isWay(meant) && takesTime(*meant.prompt));
  if (isWay(meant) && (isBusy || (mustAsk && meant.prompt->AsksAgain()))) return;
  if (meant.drop)
    meant.drop->Select(Quorvel.Player()->object());
  else if (meant.prompt)
    meant.prompt->Select();
  else
    refuse(meant);
}

bool Hand::isWay(const Meant& meant) { return !meant.drop && meant.prompt && meant.prompt->Kind() == PromptKind::Way; }

// True as long as the player has hardly come to it.
bool Hand::watchWay(GUIInteractive& way) {
  constexpr double kGlanceAtIt = 0.25;
  if (way_ != &way || Clock::Now() - waySeenAt_ > kGlanceAtIt) wayBegan_ = Clock::Now();
  way_ = &way;
  waySeenAt_ = Clock::Now();
  return Clock::Now() - wayBegan_ < kGlanceAtIt;
}

void Hand::showSign(const Meant& meant) {
  if (!Sign) return;
  if (!empty_) empty_ = Sign->Shown;
  const Ref<ItemData> lying = meant.drop ? meant.drop->Item : Ref<ItemData>();
  const Picture offered = lying ? lying->Icon : meant.prompt ? meant.prompt->Icon : Picture();
  Sign->Shown = offered ? offered : empty_;
}

// Who presses then means what lies behind the door, not to go back.
bool Hand::hasJustArrived() { return Quorvel.playerManager && Quorvel.playerManager->StandsAtArrival(); }

// Nothing can be used, but something nearly could.
void Hand::refuse(const Meant& meant) {
  constexpr float kArmsLength = 1.3f;
  const Ref<Plant> plant = Ext::MinBy(Find::All<Plant>(), [](const auto& one) { return wayTo(one->object()); });
  if (plant && wayTo(plant->object()) < kArmsLength) return plant->TellUnripe();
  if (meant.isBesideDoor && hasJustArrived())
    return Notice("To go back, tap the sign or take a step first", "จะกลับไป ให้แตะป้าย หรือก้าวออกมาก่อนสักก้าว", {},
                  "besidedoor");
  if (meant.isBesideDoor) Notice("Step right up to it to go in", "ก้าวไปให้ตรงทางเข้าก่อน", {}, "besidedoor");
}
