#pragma once
#include <string>

#include "engine/objects/component.h"

class Image;
class Label;
class TextField;
class UiRect;

// Screens that talk to the web service of whoever publishes the game. Its host is a setting; without one they stay
// closed and the game plays on.

// The news of the day on the menu's first page: a text, perhaps with a picture and links.
class WelcomeDialog : public Component {
 public:
  Ref<Label> TextContent;
  Ref<UiRect> ContentSize;
  Ref<Object> Dialog;
  Ref<Image> ImageLoaded;
  bool DialogWasClosed = false;
  float OffsetY = 0;  // the room of the picture above the text

  void ClickLoadWWW();
  void Close(bool sound);
  void OpenLink(const std::string& id);

  void enabled() override;
  void frame() override;

 private:
  std::string getWelcomText();
  Routine showDelay(float t);
  Routine showDialog();
  Routine getImage(std::string url);
  Routine countLine();
  static Routine openURL(std::string url);

  bool isRead_ = false;  // closed by the player, not for want of news
  std::string taken_;    // the text as it came, so that its picture is fetched once
};

// Thanks whoever has finished the game, and takes their comment.
class WinnerPanel : public Component {
 public:
  Ref<TextField> CommentText;
  Ref<Object> BTPost;
  int selectedCount = 0;

  void Selected();
  void Comment();
  void Rate();
  void VisitSite();
  void Close();
  static void ShowPreload(bool show);

  void enabled() override;

 private:
  Routine getFirstText();
  Routine upload(std::string text);
};
