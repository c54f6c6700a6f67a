#include "persistence/online/connection.h"

#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/base/log.h"
#include "engine/net/web.h"
#include "engine/time/clock.h"
#include "engine/ui/controls.h"
#include "persistence/online/game_services.h"

DESCRIBE(PermaDeathScene, Component) {
  FIELDS(ButtonSound, DoneButton)
  METHODS(PlayButtonSound)
}
DESCRIBE(PermadeathText, Component) { FIELDS(ThaiText, EngText, TextToShow) }
DESCRIBE(NoInternetDisable, Component) { FIELDS(ObjectsTarget) }
DESCRIBE(NoSignedInDisable, Component) { FIELDS(ObjectsTargetDisable, ObjectsTargetEnable) }

void PermaDeathScene::enabled() {
  if (!Web::IsReachable())
    Log::Info("<color=red>Offline</color>");
  else if (Quorvel.Services)
    Run([](PermaDeathScene& scene) -> Routine {
      co_await scene.UploadPermadeath();
      Log::Info("Downloaded then <color=yellow>Uploaded</color> Save!");
    }(*this));
}

Routine PermaDeathScene::UploadPermadeath() {
  if (!Quorvel.Services->IsSignedIn || !Quorvel.IsInternetReached()) co_return;
  if (DoneButton) DoneButton->Usable = false;
  const Running sending = Quorvel.Services->Run(Quorvel.Services->uniteLost());
  const double longest = Clock::RealNow() + static_cast<double>(Quorvel.Services->TimeOut);
  co_await Until([&] { return !sending.IsRunning() || Clock::RealNow() > longest; });
  if (Quorvel.Services->LostAreSent) Log::Info("Uploaded Permadeath!");
  if (DoneButton) DoneButton->Usable = true;
}

void PermaDeathScene::PlayButtonSound() {
  Quorvel.Play3DSound(ButtonSound, object().Position(), Quorvel.SFXVolume * 0.5f);
}

void PermadeathText::started() {
  const std::vector<std::string>& lines = IsEnglish() ? EngText : ThaiText;
  if (!lines.empty()) SetText(TextToShow, Chance::Pick(lines));
}

void NoInternetDisable::frame() {
  if (!ObjectsTarget.empty()) ShowAll(ObjectsTarget, Quorvel.IsInternetReached());
}

void NoSignedInDisable::frame() {
  if (!Quorvel.Services) return;
  const bool online = Quorvel.IsInternetReached(), signedIn = Quorvel.Services->IsSignedIn;
  ShowAll(ObjectsTargetDisable, online && signedIn);
  ShowAll(ObjectsTargetEnable, online && !signedIn);
}
