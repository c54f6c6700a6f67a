#pragma once
#include <string>
#include <vector>

#include "engine/sound/sound.h"
#include "engine/ui/ui_rect.h"

// Small things that show and hide parts of the screen.

// Shows some things while none of some others is there.
class InvertSee : public Component {
 public:
  std::vector<Ref<Object>> WatchObject, DependObject;
  void frame() override;
};

// The second is shown while the first is not; or, without Enable, while it is.
class PairEnabled : public Component {
 public:
  bool Enable = true;
  Ref<Object> Object1, Object2;
  void frame() override;
};

// The sounds of a panel that opens and closes.
class OpenDialoger : public Component {
 public:
  Ref<Object> DialogPanel;
  Sound OpenSound, CloseSound;
  void frame() override;

 private:
  bool openned_ = false;
};
