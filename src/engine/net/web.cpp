#include "engine/net/web.h"

#include <SDL.h>
#include <SDL_image.h>
#include <curl/curl.h>
#include <ifaddrs.h>
#include <net/if.h>

#include <algorithm>
#include <chrono>
#include <climits>
#include <memory>

#include "engine/base/log.h"
#include "engine/base/texts.h"
#include "engine/time/engine_part.h"

namespace {
constexpr size_t kMostBytes = 16 << 20;
constexpr int kWidestPicture = 4096;
constexpr float kConnectTimeout = 10;

template <auto Function>
struct Free {
  template <class T>
  void operator()(T* thing) const {
    Function(thing);
  }
};
using Surface = std::unique_ptr<SDL_Surface, Free<SDL_FreeSurface>>;

// One request under way.
struct Call {
  std::unique_ptr<CURL, Free<curl_easy_cleanup>> handle{curl_easy_init()};
  Answer<WebAnswer> answer;
  WebAnswer result;
  std::string url, form;
  bool wantsPicture = false;
};

struct Line {
  std::unique_ptr<CURLM, Free<curl_multi_cleanup>> handle;
  std::vector<std::unique_ptr<Call>> calls;
};
Line& line() {
  static Line line;
  if (!line.handle) {
    curl_global_init(CURL_GLOBAL_DEFAULT);
    line.handle.reset(curl_multi_init());
  }
  return line;
}

size_t receive(char* bytes, size_t size, size_t count, void* user) {
  std::string& body = static_cast<Call*>(user)->result.body;
  if (body.size() + size * count > kMostBytes) return 0;  // ends the request
  body.append(bytes, size * count);
  return size * count;
}

// An address may hold a name with a password, and a query much about the player: only the host is told.
std::string hostOf(const std::string& url) {
  CURLU* parts = curl_url();
  char* host = nullptr;
  if (curl_url_set(parts, CURLUPART_URL, url.c_str(), 0) == CURLUE_OK) curl_url_get(parts, CURLUPART_HOST, &host, 0);
  std::string text = host ? host : "an address that is none";
  curl_free(host);
  curl_url_cleanup(parts);
  return text;
}

std::string encoded(const Web::Fields& fields) {
  std::string text;
  for (const auto& [name, value] : fields)
    text += (text.empty() ? "" : "&") + Web::Encode(name) + "=" + Web::Encode(value);
  return text;
}

// The longer side of a PNG or JPEG, as its header tells: a few bytes can unpack to more than there is memory for. 0 for
// anything else.
int longestSide(std::string_view bytes) {
  const auto pair = [bytes](size_t at) {
    return at + 1 < bytes.size()
               ? static_cast<unsigned char>(bytes[at]) << 8 | static_cast<unsigned char>(bytes[at + 1])
               : 0;
  };
  if (bytes.starts_with("\x89PNG")) return pair(16) || pair(20) ? INT_MAX : std::max(pair(18), pair(22));
  if (!bytes.starts_with("\xFF\xD8")) return 0;
  for (size_t at = 2; pair(at) >= 0xFFC0; at += 2 + static_cast<size_t>(pair(at + 2))) {
    const int mark = pair(at) & 0xFF;
    const bool isFrame = mark <= 0xCF && mark != 0xC4 && mark != 0xC8 && mark != 0xCC;
    if (isFrame) return std::max(pair(at + 5), pair(at + 7));
  }
  return 0;
}

// Fetched again, it takes the place of the one before.
Picture pictureFrom(const std::string& url, const std::string& bytes) {
  if (const int side = longestSide(bytes); side == 0 || side > kWidestPicture) return {};
  Surface surface(IMG_Load_RW(SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size())), 1));
  if (!surface) return {};
  Surface plain(SDL_CreateRGBSurfaceWithFormat(0, surface->w, surface->h, 32, SDL_PIXELFORMAT_RGBA32));
  if (!plain || plain->pitch != plain->w * 4) return {};
  SDL_SetSurfaceBlendMode(surface.get(), SDL_BLENDMODE_NONE);
  if (SDL_BlitSurface(surface.get(), nullptr, plain.get(), nullptr) != 0) return {};
  return Picture::FromPixels(url, plain->w, plain->h, static_cast<const unsigned char*>(plain->pixels));
}

void finish(Call& call, CURLcode outcome) {
  WebAnswer& result = call.result;
  long status = 0;
  curl_easy_getinfo(call.handle.get(), CURLINFO_RESPONSE_CODE, &status);
  curl_easy_getinfo(call.handle.get(), CURLINFO_TOTAL_TIME, &result.seconds);
  result.status = outcome == CURLE_OK ? static_cast<int>(status) : 0;
  result.ok = outcome == CURLE_OK && status >= 200 && status < 300;
  if (outcome != CURLE_OK) {
    result.error = outcome == CURLE_WRITE_ERROR ? "The answer is too long." : curl_easy_strerror(outcome);
    result.body.clear();
  } else if (!result.ok) {
    result.error = Str("Status ", result.status);
  } else if (call.wantsPicture && !(result.picture = pictureFrom(call.url, result.body))) {
    result.ok = false;
    result.error = "That is no picture.";
  }
  if (!result.ok) Log::Warning("Nothing from ", hostOf(call.url), ": ", result.error);
  call.answer.Set(std::move(result));
}

void collect() {
  Line& wire = line();
  int running = 0, waiting = 0;
  curl_multi_perform(wire.handle.get(), &running);
  while (CURLMsg* message = curl_multi_info_read(wire.handle.get(), &waiting)) {
    if (message->msg != CURLMSG_DONE) continue;
    auto done =
        std::ranges::find_if(wire.calls, [&](const auto& call) { return call->handle.get() == message->easy_handle; });
    CURLcode outcome = message->data.result;
    curl_multi_remove_handle(wire.handle.get(), message->easy_handle);
    std::unique_ptr<Call> call = std::move(*done);
    wire.calls.erase(done);
    finish(*call, outcome);
  }
}

void hangUp() {
  for (const auto& call : line().calls) curl_multi_remove_handle(line().handle.get(), call->handle.get());
  line().calls.clear();
}

Answer<WebAnswer> begin(std::unique_ptr<Call> call, float timeout) {
  CURL* handle = call->handle.get();
  auto milliseconds = [](float seconds) { return static_cast<long>(std::max(seconds, 0.001f) * 1000); };
  curl_easy_setopt(handle, CURLOPT_URL, call->url.c_str());
  curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, "http,https");
  curl_easy_setopt(handle, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
  curl_easy_setopt(handle, CURLOPT_FOLLOWLOCATION, 1L);
  curl_easy_setopt(handle, CURLOPT_MAXREDIRS, 5L);
  curl_easy_setopt(handle, CURLOPT_TIMEOUT_MS, milliseconds(timeout));
  curl_easy_setopt(handle, CURLOPT_CONNECTTIMEOUT_MS, milliseconds(std::min(timeout, kConnectTimeout)));
  curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
  curl_easy_setopt(handle, CURLOPT_ACCEPT_ENCODING, "");
  curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, receive);
  curl_easy_setopt(handle, CURLOPT_WRITEDATA, call.get());
  curl_multi_add_handle(line().handle.get(), handle);
  Answer<WebAnswer> answer = call->answer;
  line().calls.push_back(std::move(call));
  return answer;
}

Answer<WebAnswer> get(const std::string& url, const Web::Fields& query, float timeout, bool wantsPicture) {
  auto call = std::make_unique<Call>();
  call->url = url;
  if (!query.empty()) call->url += (url.find('?') == url.npos ? "?" : "&") + encoded(query);
  call->wantsPicture = wantsPicture;
  return begin(std::move(call), timeout);
}
}  // namespace

namespace Web {
Answer<WebAnswer> Get(const std::string& url, const Fields& query, float timeout) {
  return get(url, query, timeout, false);
}
Answer<WebAnswer> GetPicture(const std::string& url, float timeout) { return get(url, {}, timeout, true); }

Answer<WebAnswer> Post(const std::string& url, const Fields& form, float timeout) {
  auto call = std::make_unique<Call>();
  call->url = url;
  call->form = encoded(form);
  curl_easy_setopt(call->handle.get(), CURLOPT_POSTFIELDSIZE, static_cast<long>(call->form.size()));
  curl_easy_setopt(call->handle.get(), CURLOPT_POSTFIELDS, call->form.c_str());
  return begin(std::move(call), timeout);
}

std::string Encode(std::string_view text) {
  std::string result;
  for (char c : text) {
    bool plain =
        (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || Texts::Contains("-_.~", {&c, 1});
    if (plain) {
      result += c;
    } else {
      result += '%';
      result += "0123456789ABCDEF"[static_cast<unsigned char>(c) >> 4];
      result += "0123456789ABCDEF"[c & 15];
    }
  }
  return result;
}

static bool hasNetwork() {
  ifaddrs* all = nullptr;
  if (getifaddrs(&all) != 0) return false;
  bool reachable = false;
  for (const ifaddrs* one = all; one; one = one->ifa_next) {
    bool up = (one->ifa_flags & IFF_UP) && (one->ifa_flags & IFF_RUNNING) && !(one->ifa_flags & IFF_LOOPBACK);
    int family = one->ifa_addr ? one->ifa_addr->sa_family : AF_UNSPEC;
    reachable = reachable || (up && (family == AF_INET || family == AF_INET6));
  }
  freeifaddrs(all);
  return reachable;
}

static std::optional<bool> pretended;
void PretendReachable(std::optional<bool> reachable) { pretended = reachable; }

// Asked every frame, by many; the device is asked once a second.
bool IsReachable() {
  using Clock = std::chrono::steady_clock;
  static bool known = false;
  static Clock::time_point nextLook{};
  if (pretended) return *pretended;
  if (Clock::now() < nextLook) return known;
  nextLook = Clock::now() + std::chrono::seconds(1);
  return known = hasNetwork();
}
}  // namespace Web

static const bool webPart = EnginePart::Add([] {
  EnginePart part("web", PartPlace::Web);
  part.input = [] {
    if (!line().calls.empty()) collect();
  };
  part.stop = hangUp;
  return part;
}());
