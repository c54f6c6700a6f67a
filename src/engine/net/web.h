#pragma once
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/pictures/picture.h"
#include "engine/time/routine.h"

// The web, never holding up a frame:  WebAnswer a = co_await Web::Get(url);
struct WebAnswer {
  bool ok = false;  // delivered, with a status of success
  int status = 0;   // 0: nothing came back
  std::string body, error;
  Picture picture;     // of GetPicture
  double seconds = 0;  // how long it took
};
namespace Web {
using Fields = std::vector<std::pair<std::string, std::string>>;  // are encoded here
Answer<WebAnswer> Get(const std::string& url, const Fields& query = {}, float timeout = 15);
Answer<WebAnswer> GetPicture(const std::string& url, float timeout = 15);
Answer<WebAnswer> Post(const std::string& url, const Fields& form, float timeout = 15);
std::string Encode(std::string_view text);
bool IsReachable();                                    // whether this device has a network at all
void PretendReachable(std::optional<bool> reachable);  // for tests; none: as it is
}  // namespace Web
