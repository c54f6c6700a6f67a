#pragma once
#include <string>
#include <vector>

#include "engine/objects/component.h"

class Mouth;
class Sprite;
class WorldText;

// Something to say, in both languages.
struct ChatText {
  std::string Text, TextENG;
};

// The bubble in which somebody talks to nobody in particular, now and then.
class ChatBox : public Component {
 public:
  std::vector<::ChatText> NormalText, Jokes;
  Ref<Object> Owner;
  bool CanChat = true;
  std::vector<Ref<Object>> Element;  // what is seen of it
  Ref<WorldText> ChatText;
  Ref<Sprite> BG;
  Vec2 Padding{0.45f, 0.25f};  // of the background around the text
  Ref<Mouth> NPCMouth;
  float ChatDelay = 5, SeeTime = 5;  // seconds until the next line, and for which this one stays
  bool isVisible = false;
  int Type = 0;

  void SetVisible(bool visible);
  void Say(const ::ChatText& line);
  void TellJoke();
  void Notice();
  void StartSpeaking(float time);
  void StopSpeaking();

  void started() override;
  void frame() override;
  void lateFrame() override;

 private:
  void write(const std::string& text, float time);

  double timeTmp = 0;  // when it was last shown or hidden
};

// Gives somebody a chat bubble and a mouth that moves.
class NPCChatbox : public Component {
 public:
  bool CanChat = true;
  Ref<Mouth> NPCMouth;
  std::string ChatBoxPath = "NPCS/ChatBox";
  std::vector<ChatText> Lines;     // its own, in place of the bubble's
  std::vector<ChatText> Protests;  // to whoever hits
  Vec3 offset{0, 3, 0};
  Ref<::ChatBox> myChatBox;
  Ref<Object> ChatBox;
  bool CanNotice = true;
  float NoticeRate = 60;  // in a hundred pushes

  void NPCStartSpeaking(float time);
  void NPCStopSpeaking();
  void NPCCloseAll() { NPCStopSpeaking(); }
  void NPCNotice();
  void TellJoke();

  void enabled() override;
  void started() override;
  void physicsStep() override;
  void disabled() override;
  void destroyed() override;
};
