#include "npcs/character/chat_box.h"

#include "characters/looks/character_emotion_manager.h"
#include "characters/looks/face_parts.h"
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
}
DESCRIBE(NPCChatbox, Component) {
  FIELDS(CanChat, NPCMouth, ChatBox, offset, CanNotice, NoticeRate, ChatBoxPath, Lines)
  METHODS(NPCStartSpeaking, NPCStopSpeaking, NPCCloseAll, NPCNotice)
}

// --- the bubble

void ChatBox::started() {
  ChatDelay = static_cast<float>(Chance::Whole(2, 10));
  if (BG && BG->object().Parent()) height_ = BG->object().Parent()->LocalPosition().y;
  SetVisible(false);
}

void ChatBox::frame() {
  if (!Owner) return object().Destroy();
  if (Ref<Object> parent = object().Parent())  // its text is never mirrored
    object().SetScale({parent->Scale().x == -1 ? -1.0f : 1.0f, object().Scale().y, object().Scale().z});
  if (isVisible) keepInView();
  if (Clock::Now() < timeTmp + (isVisible ? SeeTime : ChatDelay)) return;
  if (isVisible) {
    ChatDelay = static_cast<float>(Chance::Whole(1, 30));
    SetVisible(false);
  } else if (CanChat && !NormalText.empty()) {
    say(Chance::Pick(NormalText));
  }
}

void ChatBox::SetVisible(bool visible) {
  ShowAll(Element, visible);
  isVisible = visible;
  timeTmp = Clock::Now();
}

void ChatBox::say(const ::ChatText& line) {
  const std::string text = Tr(line.TextENG, line.Text);
  write(text, Quorvel.SpeakLength(text, Quorvel.Language) + 1.5f);
  StartSpeaking(SeeTime);
}

void ChatBox::TellJoke() {
  if (!Jokes.empty()) say(Chance::Pick(Jokes));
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
  keepInView();
}

// Bars and buttons fill the upper corners of the screen. The paper slides along its tail, away from them and from the
// edges; what still lies beneath them hangs lower, closer to the head.
void ChatBox::keepInView() {
  constexpr Vec2 kCorner{0.535f, 0.4f};  // for a view of height 1
  constexpr float kMiddle = 0.04f;       // the left one is wider
  constexpr float kTail = 0.3f;
  const Ref<Camera> camera = Camera::Main();
  const Ref<Object> bubble = BG ? BG->object().Parent() : Ref<Object>();
  if (!bubble || !camera) return;
  const Box view = camera->View();
  const Vec2 at = object().Position().xy(), corner = kCorner * view.size.y, paper = BG->Size * bubble->Scale().y;
  const float scale = bubble->Scale().y, half = BG->Size.x / 2;
  const float middle = view.Center().x + kMiddle * view.size.y;
  const float room = std::max(0.0f, (view.size.x - paper.x) / 2 - corner.x), most = std::max(0.0f, half - kTail);
  const float wanted = (std::clamp(at.x, middle - room, middle + room) - at.x) / scale;
  const float slide = at.x > view.min.x && at.x < view.Max().x ? std::clamp(wanted, -most, most) : 0;
  // The picture hangs from its upper left corner.
  BG->object().SetLocalPosition({slide - half, BG->Size.y});
  const float beside = std::abs(at.x + slide * scale - middle) - room;
  const float above = at.y + height_ + paper.y - view.Max().y + corner.y;
  bubble->SetLocalPosition({0, height_ - std::clamp(std::min(2 * beside, above), 0.0f, height_)});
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
  if (Quorvel.CharacterEmotions && CanNotice && static_cast<float>(Chance::Whole(0, 99)) < NoticeRate)
    Quorvel.CharacterEmotions->AddEmotion(object(), {0, 2, 0}, kStartled, 3);
}
