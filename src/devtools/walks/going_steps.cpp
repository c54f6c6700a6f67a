#include "characters/player/player_character.h"
#include "core/clock/game_timer.h"
#include "core/map/mini_map.h"
#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "devtools/walks/hands.h"
#include "engine/drawing/camera.h"
#include "engine/objects/find.h"
#include "engine/ui/touch_test.h"
#include "engine/ui/ui_place.h"
#include "hud/controls/gui_interactive.h"
#include "hud/player_hud.h"
#include "npcs/character/npc_character.h"
#include "quests/dialog/gui_dialog.h"
#include "quests/log/player_quests_manager.h"
#include "world/interaction/interactive_trigger.h"
#include "world/interaction/option_menu.h"
#include "world/interaction/teleport_on_press.h"

// Steps of written walks that go somewhere by the controls, in either language, and deal with what comes in the way.
//
//   walk BoatRibs 2 only walks there, to within so many units (usually 0.4), and never jumps; puts off who asks first
//   use BoatRibs    walks to this thing and taps its prompt
//   talk FRM        the same with somebody, then asks for their task; until the talk is open
//   enter village   the same with the door to that place; until one can play there
//   travel lab      there by the map
//   sail dock       there by the open list of the raft's journeys
//   arrive raft     only waits until one can play there
//   hour 21         passes the time until then, reading and putting off what comes in the way
namespace {
using Words = const std::vector<std::string>&;
const Walk::Progress kDone{Walk::Progress::Done, ""};

// What lasts beyond the scene, as the points of a map do, stands nowhere in it.
Ref<Object> thingOfTheScene(const std::string& name) {
  for (const Ref<Object>& top : Find::Roots())
    if (top->IsActive() && !top->IsLasting() && top->Name() == name) return top;
  return Find::Named(name);
}

Walk::TaughtStep walkTo(Words words) {
  const float near = words.size() > 1 ? Numbers::FloatOr0(words[1]) : 0.4f;
  return [name = words.at(0), near, hands = std::make_shared<Hands>()]() -> Walk::Progress {
    const Ref<Object> goal = thingOfTheScene(name), player = Find::FirstTagged("Player");
    if (!goal || !player) return {.why = goal ? "there is no player" : "there is no such thing"};
    if (hands->Continue() || DealWithInterruption(*hands)) return {.why = "something else is open"};
    const float way = goal->Position().x - player->Position().x;
    if (std::abs(way) < near) return kDone;
    hands->Hold({way > 0 ? "D" : "A"});
    return {.why = Str("still ", Numbers::Short(std::abs(way), 1), " units away")};
  };
}

Walk::Progress tapPromptOf(const Ref<Object>& thing, Hands& hands) {
  const Ref<InteractiveTrigger> trigger = thing ? thing->GetBelow<InteractiveTrigger>() : nullptr;
  if (!trigger) return {.why = "it is not here"};
  const float x = trigger->object().Position().x;
  if (!hands.WalkTo(x, 0.5f))
    return {.why = Str("the player stands at ", Numbers::Short(Quorvel.Player()->object().Position().x, 1))};
  if (!trigger->ActiveTrigger) return {.why = "it shows no prompt"};
  const Vec2 pixel = Camera::Main()->ToScreen(trigger->ActiveTrigger->object().Position());
  if (const Ref<Object> cover = TouchTest::At(pixel)) return {.why = "its prompt is covered by " + cover->Name()};
  hands.Tap(pixel);
  return kDone;
}

Walk::Progress Use(Words words, Hands& hands) {
  if (!CanPlay() || DealWithInterruption(hands)) return {.why = "the game is held up"};
  return tapPromptOf(Find::Named(words[0]), hands);
}

Walk::Progress askForTask(const NPCCharacter& npc, Hands& hands) {
  for (const Ref<GUIObjectOptions>& button : Quorvel.HUD->OptionDraws) {
    if (!button || button->Option->Method != "NPCOpenQuest" || button->Owner != &npc.object()) continue;
    hands.Tap(button->object().Name());
    return {.why = "the talk doesn't open"};
  }
  if (!Quorvel.HUD->OptionDraws.empty()) hands.Hold({"Escape"});  // a neighbour's prompt lay on top
  return {.why = "there is no option for a task"};
}

Walk::Progress talkTo(Words words, Hands& hands) {
  if (!CanPlay()) return {.why = "the game is held up"};
  const std::vector<Ref<NPCCharacter>> people = Find::All<NPCCharacter>();
  const auto npc = std::ranges::find_if(people, [&](const auto& one) { return one->NPCKey == words[0]; });
  if (npc == people.end()) return {.why = "nobody here has this key"};
  if (Quorvel.HUD->Dialog->ReadedDialog && Quorvel.playerQuest->CurrentNPC == *npc) return kDone;
  if (DealWithInterruption(hands)) return {.why = "something else is open"};
  if (Quorvel.HUD->IsShowOption) return askForTask(**npc, hands);
  return {.why = tapPromptOf((*npc)->object(), hands).why};
}

Walk::Progress Arrive(Words words, Hands&) {
  return CanPlay() && Quorvel.SceneName() == words[0] ? kDone : Walk::Progress{.why = "it is " + Quorvel.SceneName()};
}

Walk::Progress Enter(Words words, Hands& hands) {
  if (!CanPlay() || Quorvel.SceneName() == words[0]) return hands.Hold({}), Arrive(words, hands);
  if (DealWithInterruption(hands)) return {.why = "something else is open"};
  for (const Ref<TeleportOnPress>& door : Find::All<TeleportOnPress>())
    if (door->EnterScene == words[0]) return {.why = tapPromptOf(door->object(), hands).why};
  return {.why = "no door leads there from " + Quorvel.SceneName()};
}

Walk::Progress Travel(Words words, Hands& hands) {
  if (!CanPlay() || Quorvel.SceneName() == words[0]) return Arrive(words, hands);
  if (DealWithInterruption(hands)) return {.why = "something else is open"};
  const Ref<GUIMiniMap> map = Quorvel.HUD->MiniMap;
  if (!map->object().IsActive()) return hands.Tap("MapButton"), Walk::Progress{.why = "the map doesn't open"};
  const Ref<MapPoint> point = map->GetMapPoint(words[0]);
  if (!point || !IsShown(point->ButtonCanvarp)) return {Walk::Progress::Failed, "the map offers no such place"};
  const Vec2 pixel = UiPlaces::OnScreen(*point->ButtonCanvarp).Around().Center(), middle = Screen::Size() / 2;
  if (const Ref<Object> met = TouchTest::At(pixel); met && met->IsBelow(point->ButtonCanvarp))
    hands.Tap(pixel);
  else
    hands.Swipe(middle, middle - (pixel - middle) * 0.4f);
  return {.why = "the journey doesn't begin"};
}

Walk::Progress Sail(Words words, Hands& hands) {
  if (CanPlay() && Quorvel.SceneName() == "raft") hands.Tap(Quorvel.GetLevelName(words[0]));
  return Arrive(words, hands);
}

Walk::Progress passTimeUntil(Words words, Hands& hands) {
  DealWithInterruption(hands);
  const float left = Numbers::FloatOr0(words[0]) - Quorvel.timer->WorldDate.deltaHour;
  return left <= 0 ? kDone : Walk::Progress{.why = Str("it is ", Quorvel.timer->WorldDate.Clock())};
}

const bool goingIsTaught = Walk::Teach("walk", walkTo) && TeachErrand("use", Use) && TeachErrand("talk", talkTo) &&
                           TeachErrand("enter", Enter) && TeachErrand("travel", Travel) && TeachErrand("sail", Sail) &&
                           TeachErrand("arrive", Arrive) && TeachErrand("hour", passTimeUntil);
}  // namespace
