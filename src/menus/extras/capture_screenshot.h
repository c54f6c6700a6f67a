#pragma once
#include <vector>

#include "engine/objects/component.h"
#include "engine/sound/sound.h"

class EnableDelay;
class GUICharacterStart;
class Image;

// Takes a photo of the chosen character, among as much wealth as it has, and puts it into the device's gallery.
class CaptureScreenshot : public Component {
 public:
  Ref<GUICharacterStart> Starter;
  std::vector<Ref<Object>> RichObjects;  // three for each million
  std::vector<Ref<Object>> ObjectHides;  // not in the photo
  Ref<EnableDelay> EnableStarter;
  Sound ShutterSFX;
  Ref<Image> CameraFlash;
  float FlashSpeed = 0.5f;

  void Capture();

  void created() override { showWealth(0); }
  void frame() override;
  void lateFrame() override;

 private:
  Routine ask();
  Routine takePhoto();
  void toggleShow(bool show);
  void showWealth(int props);
  int money() const;

  std::vector<Ref<Object>> hiding_;
  Ref<Object> actionCanvas_;
  Running taking_;
  bool taked_ = false;
};
