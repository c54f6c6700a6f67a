#include "npcs/character/chat_box.h"

#include "characters/looks/character_emotion_manager.h"
#include "characters/looks/face_parts.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/data/templates.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/shapes.h"
#include "engine/objects/find.h"
#include "engine/time/clock.h"
#include "engine/ui/ui_rect.h"
#include "hud/player_hud.h"
#include "quests/log/npc_quest_list.h"
#include "world/interaction/interactive_trigger.h"

RECORD(ChatText) { FIELDS(Text, TextENG) }
DESCRIBE(ChatBox, Component) {
  FIELDS(Type, NormalText, Jokes, ChatDelay, CanChat, Element, ChatText, BG, Padding, SeeTime)
  METHODS(SetVisible, Notice, StartSpeaking, StopSpeaking)
}
DESCRIBE(NPCChatbox, Component) {
  FIELDS(CanChat, NPCMouth, ChatBox, offset, CanNotice, NoticeRate, ChatBoxPath, Lines)
  METHODS(NPCStartSpeaking, NPCStopSpeaking, NPCCloseAll, NPCNotice)
}

// --- the bubble

void ChatBox::started() {
  ChatDelay = static_cast<float>(Chance::Whole(2, 10));
  timeTmp = Clock::Now();
  SetVisible(false);
}

void ChatBox::frame() {
  if (!Owner) return object().Destroy();
  if (Ref<Object> parent = object().Parent())  // its text is never mirrored
    object().SetScale({parent->Scale().x == -1 ? -1.0f : 1.0f, object().Scale().y, object().Scale().z});
  if (isVisible) keepInView();
  const double now = Clock::Now();
  if (isVisible && now >= timeTmp2 + SeeTime) {
    timeTmp = now;
    ChatDelay = static_cast<float>(Chance::Whole(1, 30));
    SetVisible(false);
  } else if (!isVisible && CanChat && now >= timeTmp + ChatDelay) {
    timeTmp = now;
    SetVisible(true);
    saySomething();
  }
}

void ChatBox::SetVisible(bool visible) {
  isAnswer_ = false;
  ShowAll(Element, visible);
  isVisible = visible;
  timeTmp2 = Clock::Now();
}

void ChatBox::saySomething() {
  if (ChatText && !NormalText.empty()) speak(Chance::Pick(NormalText));
}

void ChatBox::TellJoke() {
  if (!ChatText || Jokes.empty()) return;
  timeTmp = Clock::Now();
  SetVisible(true);
  isAnswer_ = true;
  speak(Chance::Pick(Jokes));
}

void ChatBox::speak(const ::ChatText& line) {
  write(Tr(line.TextENG, line.Text));
  SeeTime = Quorvel.SpeakLength(ChatText->Text, Quorvel.Language) + 1.5f;
  if (isVisible) StartSpeaking(SeeTime);
}

void ChatBox::Notice() {
  SetVisible(true);
  if (!ChatText) return;
  write("...");
  timeTmp = Clock::Now();
  SeeTime = 1;
}

void ChatBox::write(const std::string& text) {
  ChatText->Text = text;
  if (!BG) return;
  BG->Size = {std::max(ChatText->TextSize().x + Padding.x, 0.5f), ChatText->TextSize().y + Padding.y};
  ChatText->object().SetLocalPosition({BG->Size.x / 2, -BG->Size.y / 2});
  keepInView();
}

// The paper slides along its tail, so that one can read what somebody at the edge of the screen says. Whoever can't be
// seen isn't heard, and nobody talks over another's words or behind the screen's buttons.
void ChatBox::keepInView() {
  constexpr float kMargin = 0.1f, kTail = 0.3f;
  const Ref<Camera> camera = Camera::Main();
  if (!BG || !camera) return;
  const Box view = camera->View();
  const float x = object().Position().x, scale = std::abs(BG->object().WorldScale().x), half = BG->Size.x / 2;
  const float room = view.size.x / 2 - half * scale - kMargin, middle = view.Center().x;
  const float slide = room > 0 && scale > 0 ? (std::clamp(x, middle - room, middle + room) - x) / scale : 0;
  const float most = std::max(0.0f, half - kTail);
  // The picture hangs from its upper left corner.
  float aside = std::clamp(slide, -most, most);
  BG->object().SetLocalPosition({aside - half, BG->Size.y});
  while (isAnswer_ && aside > -most && Quorvel.HUD && Quorvel.HUD->Covers(BG->Bounds()))
    BG->object().SetLocalPosition({(aside -= 0.5f) - half, BG->Size.y});
  for (const Ref<Object>& part : Element) Show(part, x > view.min.x && x < view.Max().x);
  if (!isAnswer_ && lacksRoom()) SetVisible(false);
}

bool ChatBox::lacksRoom() const {
  const Box paper = BG->Bounds();
  if (Quorvel.HUD && Quorvel.HUD->Covers(paper)) return true;
  return std::ranges::any_of(Find::All<ChatBox>(), [&](const Ref<ChatBox>& other) {
    return other.get() != this && other->isVisible && other->timeTmp2 <= timeTmp2 && other->BG &&
           IsShown(other->BG->object().Parent()) && other->BG->Bounds().Overlaps(paper);
  });
}

void ChatBox::StartSpeaking(float time) {
  if (NPCMouth)
    NPCMouth->StartSpeaking(time);
  else
    Log::Info("<color=red>NPC Mouth is null</color>");
}

void ChatBox::StopSpeaking() {
  if (NPCMouth) NPCMouth->StopSpeaking();
}

// --- its owner

void NPCChatbox::started() {
  trigger_ = object().GetBelow<InteractiveTrigger>();
  quests_ = Get<NPCQuestList>();
  if (myChatBox || !Templates::Exists(ChatBoxPath)) return;
  const Ref<Object> bubble = Object::Copy(Templates::Load(ChatBoxPath), object().Position() + offset);
  myChatBox = bubble ? bubble->Get<::ChatBox>() : nullptr;
  if (!myChatBox) return;
  myChatBox->NPCMouth = NPCMouth;
  myChatBox->Owner = object();
  if (!Lines.empty()) myChatBox->NormalText = Lines;
}

void NPCChatbox::physicsStep() {
  if (!myChatBox) return;
  myChatBox->CanChat = CanChat;
  // The prompt, any ring of options and a quest's sign stand where the bubble would; and one listens to one at a time.
  const bool isTalk = Quorvel.HUD && Quorvel.HUD->IsTalking();
  const bool isAddressed = Quorvel.IsFocusThing && Quorvel.CurrentTalkingTo == &object();
  const bool hasSign = quests_ && IsShown(quests_->MyNotiObj);
  const bool hasPrompt = trigger_ && trigger_->ActiveTrigger;
  const bool isAnswer = myChatBox->IsAnswering();  // it stands above these
  myChatBox->object().Show(!isTalk && !Quorvel.ShowOption && (isAnswer || (!isAddressed && !hasSign && !hasPrompt)));
  const Vec3 overOffer(0, isAnswer ? 1.25f : quests_ && quests_->ShowsOffer() ? 1.0f : 0.0f);
  myChatBox->object().SetPosition(object().Position() + offset + overOffer);
}

void NPCChatbox::disabled() {
  if (myChatBox) myChatBox->object().Hide();
}

void NPCChatbox::destroyed() {
  if (myChatBox) myChatBox->object().Destroy();
}

void NPCChatbox::NPCStartSpeaking(float time) {
  if (NPCMouth) NPCMouth->StartSpeaking(time);
}

void NPCChatbox::NPCStopSpeaking() {
  if (NPCMouth) NPCMouth->StopSpeaking();
}

void NPCChatbox::TellJoke() {
  if (myChatBox) myChatBox->TellJoke();
}

void NPCChatbox::NPCNotice() {
  constexpr int kStartled = 2;
  if (Quorvel.CharacterEmotions && CanNotice && static_cast<float>(Chance::Whole(0, 99)) < NoticeRate)
    Quorvel.CharacterEmotions->AddEmotion(object(), {0, 2, 0}, kStartled, 3);
}
