#include "menus/extras/capture_screenshot.h"

#include "core/behaviours/timed.h"
#include "core/ext/effects.h"
#include "core/game_data.h"
#include "core/store/save_tool.h"
#include "engine/device/device.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/sprite.h"
#include "engine/objects/find.h"
#include "engine/pictures/sheets.h"
#include "engine/time/clock.h"
#include "engine/time/frame.h"
#include "engine/ui/graphics.h"
#include "menus/characters/gui_character_start.h"

DESCRIBE(CaptureScreenshot, Component) {
  FIELDS(Starter, RichObjects, ObjectHides, EnableStarter, ShutterSFX, CameraFlash, FlashSpeed)
  METHODS(Capture)
}

void CaptureScreenshot::Capture() { Run(ask()); }

static bool isOnItsWay(const Ref<Object>& prop) {
  const Ref<Sprite> sprite = prop ? prop->Get<Sprite>() : nullptr;
  return sprite && sprite->Image && Sheets::IsOnItsWay(*sprite->Image.info());
}

// The props are only there for the photo, and would be missing in the first one.
Routine CaptureScreenshot::ask() {
  if (EnableStarter) EnableStarter->Refresh();
  co_await EndOfFrame();
  co_await Until([this] { return std::ranges::count_if(RichObjects, isOnItsWay) == 0; });
  taked_ = true;
}

void CaptureScreenshot::frame() {
  if (!std::exchange(taked_, false)) return;
  if (!Device::MayWritePictures())
    Quorvel.WarningBadge(Tr("Photos has been denied, you have to go to Settings and enable Photos Permission!",
                            "การเข้าถึงรูปภาพถูกปฏิเสธ! คุณต้องไปที่ Settings ของเครื่อง แล้วเปิดการอนุญาตรูปภาพเอง"),
                         8);
  else if (!taking_.IsRunning())
    taking_ = Run(takePhoto());
}

static std::string photoName() {
  const Clock::Date now = Clock::Today();
  std::string name = "quorvel_" + Numbers::Padded(now.year, 3);
  for (const int part : {now.month, now.day, now.hour, now.minute, now.second}) name += "-" + Numbers::Padded(part, 2);
  return name;
}

Routine CaptureScreenshot::takePhoto() {
  toggleShow(false);
  if (CameraFlash) CameraFlash->Tint.a = 0;
  Frame::WantPicture();
  co_await EndOfFrame();
  if (Device::SaveToGallery(Screen::Capture(), "Quorvel", photoName()))
    Notice("Screen Captured!", "บันทึกภาพหน้าจอแล้ว", GameIcon(&GameData::PlayerIcon), "capture");
  Quorvel.Play2DSound(ShutterSFX);
  if (CameraFlash) CameraFlash->Tint.a = 1;
  toggleShow(true);
}

void CaptureScreenshot::toggleShow(bool show) {
  if (!actionCanvas_) actionCanvas_ = Find::Named("EmnuActionCanvas");
  Show(actionCanvas_, show);
  if (hiding_.empty() && !show)
    std::ranges::copy_if(ObjectHides, std::back_inserter(hiding_),
                         [](const Ref<Object>& thing) { return IsShown(thing); });
  ShowAll(hiding_, show);
  showWealth(show ? 0 : Numbers::ToInt(money() / 1e6 * 3));
}

void CaptureScreenshot::showWealth(int props) {
  for (const Ref<Object>& prop : RichObjects) Show(prop, props-- > 0);
}

int CaptureScreenshot::money() const {
  const CharacterSet* shown = Starter ? Starter->Shown() : nullptr;
  return shown ? Numbers::IntOr0(SaveTool::GetString(shown->UID + "_AllMoney_INV_" + shown->UID)) : 0;
}

void CaptureScreenshot::lateFrame() {
  if (CameraFlash) CameraFlash->Tint.a = Lerp(CameraFlash->Tint.a, 0.0f, FlashSpeed);
}
