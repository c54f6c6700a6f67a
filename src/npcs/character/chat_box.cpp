#include "npcs/character/chat_box.h"

#include "characters/damage/damage_manager.h"
#include "characters/looks/character_emotion_manager.h"
#include "characters/looks/face_parts.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/data/templates.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/shapes.h"
#include "engine/time/clock.h"

RECORD(ChatText) { FIELDS(Text, TextENG) }
DESCRIBE(ChatBox, Component) {
  FIELDS(Type, NormalText, Jokes, ChatDelay, CanChat, Element, ChatText, BG, Padding, SeeTime)
  METHODS(SetVisible, Notice, StartSpeaking, StopSpeaking)
  ORDER(950)  // after what moves the camera
}
DESCRIBE(NPCChatbox, Component) {
  FIELDS(CanChat, NPCMouth, ChatBox, offset, CanNotice, NoticeRate, ChatBoxPath, Lines, Protests)
  METHODS(NPCStartSpeaking, NPCStopSpeaking, NPCCloseAll, NPCNotice)
}

// --- the bubble

void ChatBox::started() {
  ChatDelay = static_cast<float>(Chance::Whole(2, 10));
  SetVisible(false);
}

void ChatBox::frame() {
  if (!Owner) return object().Destroy();
  if (Ref<Object> parent = object().Parent())  // its text is never mirrored
    object().SetScale({parent->Scale().x == -1 ? -1.0f : 1.0f, object().Scale().y, object().Scale().z});
  if (Clock::Now() < timeTmp + (isVisible ? SeeTime : ChatDelay)) return;
  if (isVisible) {
    ChatDelay = static_cast<float>(Chance::Whole(1, 30));
    SetVisible(false);
  } else if (CanChat && !NormalText.empty()) {
    Say(Chance::Pick(NormalText));
  }
}

void ChatBox::SetVisible(bool visible) {
  ShowAll(Element, visible);
  isVisible = visible;
  timeTmp = Clock::Now();
}

void ChatBox::Say(const ::ChatText& line) {
  const std::string text = Tr(line.TextENG, line.Text);
  write(text, Quorvel.SpeakLength(text, Quorvel.Language) + 1.5f);
  StartSpeaking(SeeTime);
}

void ChatBox::TellJoke() {
  if (!Jokes.empty()) Say(Chance::Pick(Jokes));
}

void ChatBox::Notice() { write("...", 1); }

void ChatBox::write(const std::string& text, float time) {
  SetVisible(true);
  SeeTime = time;
  if (!ChatText) return;
  ChatText->Text = text;
  if (!BG) return;
  BG->Size = {std::max(ChatText->TextSize().x + Padding.x, 0.5f), ChatText->TextSize().y + Padding.y};
  ChatText->object().SetLocalPosition({BG->Size.x / 2, -BG->Size.y / 2});
}

// Read in whole or not at all: the paper slides along its tail while the speaker is in view, and hides with whoever is
// outside, and while the player talks to somebody from close by.
void ChatBox::lateFrame() {
  constexpr float kTail = 0.3f;
  const Ref<Camera> camera = Camera::Main();
  if (!isVisible || !BG || !camera) return;
  const Box view = camera->View();
  const float scale = BG->object().WorldScale().y, half = BG->Size.x / 2;
  const float room = std::max(0.0f, view.size.x / 2 - half * scale), aside = object().Position().x - view.Center().x;
  const float slide = (std::clamp(aside, -room, room) - aside) / scale;
  BG->object().SetLocalPosition({slide - half, BG->Size.y});  // it hangs from its upper left corner
  ShowAll(Element, std::abs(slide) < half - kTail && !Quorvel.CurrentTalkingTo);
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
  myChatBox->object().SetPosition(object().Position() + offset);
}

void NPCChatbox::enabled() {
  if (myChatBox) myChatBox->object().Show();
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
  if (!CanNotice) return;
  if (Quorvel.CharacterEmotions && static_cast<float>(Chance::Whole(0, 99)) < NoticeRate)
    Quorvel.CharacterEmotions->AddEmotion(object(), {0, 2, 0}, kStartled, 3);
  if (const Ref<DamageManager> body = Get<DamageManager>()) PlayOneOf(body->HitedSound, object().Position(), 1, 0);
  if (myChatBox && !myChatBox->isVisible && !Protests.empty()) myChatBox->Say(Chance::Pick(Protests));
}
