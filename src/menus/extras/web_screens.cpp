#include "menus/extras/web_screens.h"

#include <algorithm>

#include "characters/looks/player_appearance.h"
#include "core/ext/effects.h"
#include "core/ext/makers_page.h"
#include "core/game_data.h"
#include "engine/base/chance.h"
#include "engine/base/log.h"
#include "engine/base/texts.h"
#include "engine/device/device.h"
#include "engine/net/web.h"
#include "engine/objects/find.h"
#include "engine/storage/save_store.h"
#include "engine/ui/controls.h"
#include "menus/gui_mainmenu.h"

DESCRIBE(WelcomeDialog, Component) {
  FIELDS(TextContent, ContentSize, Dialog, ImageLoaded)
  METHODS(ClickLoadWWW, Close, OpenLink)
}
DESCRIBE(WinnerPanel, Component) {
  FIELDS(CommentText, BTPost)
  METHODS(Selected, Comment, Rate, VisitSite, Close)
}

namespace {
std::string host() { return Storage::Setting("webHost"); }
std::string anyNumber() { return Str(Chance::Whole(0, 1000)); }  // so that no copy on the way answers

bool isBlank(std::string_view text) { return Texts::Trim(Texts::WithoutTags(text)).empty(); }

constexpr std::string_view kPicture = "<img=", kPictureEnd = "img>";
}  // namespace

// --- the news

// Each time that the page is opened, until they are read.
void WelcomeDialog::enabled() {
  Show(Dialog, false);
  if (!isRead_) Run(showDelay(1));
}

Routine WelcomeDialog::showDelay(float t) {
  co_await Seconds(t);
  co_await showDialog();
}

Routine WelcomeDialog::showDialog() {
  Show(Dialog, false);
  co_await Until([] { return !Quorvel.WelcomeText.empty(); });
  if (!TextContent) co_return;
  TextContent->SetText(getWelcomText());
  if (isBlank(TextContent->Text))
    Log::Info("Empty Text");
  else
    Show(Dialog);
}

// Nothing to read counts as read: whoever waits for the news to be closed needn't wait for ever.
void WelcomeDialog::frame() {
  if (!TextContent || (DialogWasClosed && !IsShown(Dialog))) return;
  TextContent->SetText(getWelcomText());
  if (isBlank(TextContent->Text)) Close(false);
}

// "Thai<l>English", each perhaps with a picture: "<img=https://...img>".
std::string WelcomeDialog::getWelcomText() {
  std::string text = Quorvel.WelcomeText;
  if (size_t other = text.find("<l>"); other != text.npos)
    text = IsEnglish() ? text.substr(other + 3, text.find("<l>", other + 3) - other - 3) : text.substr(0, other);
  const bool isNew = std::exchange(taken_, text) != text;
  const size_t begin = text.find(kPicture), end = text.find(kPictureEnd, begin == text.npos ? 0 : begin);
  if (begin != text.npos && end != text.npos) {
    const std::string address = text.substr(begin + kPicture.size(), end - begin - kPicture.size());
    text.erase(begin, end + kPictureEnd.size() - begin);
    if (isNew) Run(getImage(address));
  }
  if (isNew) Run(countLine());
  return text;
}

Routine WelcomeDialog::getImage(std::string url) {
  const WebAnswer answer = co_await Web::GetPicture(url);
  if (!answer.ok) {
    Log::Warning("<color=red>Failed</color> to load image: ", answer.error);
    co_return;
  }
  if (ImageLoaded) {
    ImageLoaded->Shown = answer.picture;
    ImageLoaded->object().Show(bool(answer.picture));
  }
  OffsetY = answer.picture ? 200 : 0;
  if (Ref<UiRect> place = TextContent ? TextContent->Get<UiRect>() : nullptr) place->At = {0, -OffsetY};
  Run(countLine());
}

Routine WelcomeDialog::countLine() {
  co_await Seconds(0.5f);
  if (ContentSize && TextContent) ContentSize->SetHeight(OffsetY + TextContent->NeededSize().y);
}

void WelcomeDialog::ClickLoadWWW() {
  if (Quorvel.gameData) Quorvel.gameData->Run(Quorvel.gameData->GetWelcomeText());
  Quorvel.PlayButtonSound(false, "ClickLoadWWW");
  Run(showDialog());
}

void WelcomeDialog::Close(bool sound) {
  Show(Dialog, false);
  if (sound) Quorvel.PlayButtonSound(false, "Close");
  isRead_ = isRead_ || sound;
  DialogWasClosed = true;
}

void WelcomeDialog::OpenLink(const std::string& id) {
  if (id.empty()) return;
  Quorvel.PlayButtonSound(false, "OnPointerClick");
  Run(openURL(
      Str(id, "?id=", Web::Encode(Device::Id()), "&type=", Web::Encode(Device::TypeName()), "&rand=", anyNumber())));
}

Routine WelcomeDialog::openURL(std::string url) {
  co_await Seconds(0.5f);
  Log::Info("<color=yellow>Open URL</color> ", url);
  Device::OpenWebPage(url);
}

// --- thanks, and a comment

void WinnerPanel::enabled() {
  selectedCount = 0;
  Show(BTPost, false);
  Run(getFirstText());
}

void WinnerPanel::ShowPreload(bool show) {
  const Ref<GUIMainmenu> menu = Find::First<GUIMainmenu>();
  if (!menu) return;
  Log::Info("Show Preload ", show);
  menu->Preloading(show);
}

Routine WinnerPanel::getFirstText() {
  if (host().empty()) co_return;
  ShowPreload(true);
  const Web::Fields query{{"myDeviceID", Device::Id()},
                          {"type", Device::TypeName()},
                          {"language", IsEnglish() ? "ENG" : "TH"},
                          {"rand", anyNumber()}};
  const WebAnswer answer = co_await Web::Get(host() + "/Quorvel/Thanks.php", query);
  if (answer.ok && CommentText && CommentText->Text.empty() && selectedCount == 0) CommentText->Set(answer.body);
  ShowPreload(false);
}

// The thanks make room for what the player has to say.
void WinnerPanel::Selected() {
  if (selectedCount++ > 0) return;
  if (CommentText) CommentText->Set("");
  Show(BTPost);
}

void WinnerPanel::Comment() {
  if (!CommentText || CommentText->Text.empty() || selectedCount < 1) return;
  Quorvel.PlayButtonSound(false, "Comment");
  Show(BTPost, false);
  Run(upload(CommentText->Text));
}

Routine WinnerPanel::upload(std::string text) {
  ShowPreload(true);
  const Web::Fields form{
      {"myDeviceType", Device::TypeName()}, {"myDeviceID", Device::Id()}, {"myComment", text}, {"data", text}};
  WebAnswer answer;
  if (!host().empty()) answer = co_await Web::Post(host() + "/AddItem/PostComment.php?rand=" + anyNumber(), form);
  ShowPreload(false);
  if (answer.ok && !answer.body.empty()) {
    Log::Info("<color=#3dfc03>Success!!!</color>  ", answer.body);
    if (CommentText) CommentText->Set("");
    object().Hide();
  } else {
    Log::Warning("<color=red>Failed!!!</color> ", answer.error);
    Notice("Your words could not be sent. They are still here.", "ส่งข้อความไม่สำเร็จ ข้อความยังอยู่ตรงนี้",
           GameIcon(&GameData::LostConnectionIcon), "comment", 5);
    Show(BTPost);
  }
}

void WinnerPanel::Rate() {
  Quorvel.PlayButtonSound(false, "Rate");
  if (Quorvel.gameData) Quorvel.gameData->RateThisGame();
}

void WinnerPanel::VisitSite() {
  Quorvel.PlayButtonSound(false, "VisitSite");
  OpenMakersPage(Str("/Quorvel/LandingPage.php?myDeviceID=", Web::Encode(Device::Id()),
                     "&type=", Web::Encode(Device::TypeName())));
  Log::Info("Visit");
  object().Hide();
}

void WinnerPanel::Close() {
  if (CommentText) CommentText->Set("");
  Quorvel.PlayButtonSound(false, "Close");
  object().Hide();
  if (const Ref<PlayerAppearance> winner = Find::First<PlayerAppearance>()) winner->rating();
}
