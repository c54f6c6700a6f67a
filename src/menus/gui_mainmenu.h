#pragma once
#include <string_view>

#include "engine/drawing/picture.h"
#include "engine/objects/component.h"

class GUIPopUp;

// The main menu. It has a notice feed of its own.
class GUIMainmenu : public Component {
 public:
  Ref<GUIPopUp> AskingPopup;

  void AddActionText(std::string_view text, const Picture& icon, std::string_view stackid, float lifeTime);
  void ClearMenuActionTexts();
  void OpenPage(std::string_view page);
  void Preloading(bool show);
};
