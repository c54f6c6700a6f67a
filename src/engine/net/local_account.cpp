#include <filesystem>

#include "engine/net/account.h"
#include "engine/storage/ciphers.h"
#include "engine/storage/save_store.h"

namespace {
AccountService* chosen = nullptr;

template <class T>
Routine answerLater(Answer<T> answer, T value, float delay) {
  co_await RealSeconds(delay);
  answer.Set(std::move(value));
}

template <class T>
Answer<T> answerWith(const LocalAccount::Behaviour& behaviour, T value) {
  Answer<T> answer;
  if (behaviour.neverAnswer) return answer;
  if (behaviour.delay > 0) {
    RunLasting(answerLater(answer, std::move(value), behaviour.delay));
  } else {
    answer.Set(std::move(value));
  }
  return answer;
}

// The one account that this device knows, and its records.
std::string ownToken() { return Storage::OwnSecret("account", 24); }

// The file may be a link to that of another folder: two folders then play two devices of one player.
bool openRecords(SaveStore& records) {
  if (Storage::Folder().empty()) return false;
  std::error_code none;
  const std::string file = std::filesystem::weakly_canonical(Storage::Folder() + "Account", none).string();
  return records.Open(file, ownToken()) != SaveStore::State::Damaged;
}
}  // namespace

AccountService& AccountService::Get() {
  static LocalAccount standIn;
  return chosen ? *chosen : standIn;
}
void AccountService::Use(AccountService* service) { chosen = service; }

// Why a call fails, or "" when it goes well.
std::string LocalAccount::refusal(bool needsSignIn) const {
  if (!behaviour.failWith.empty()) return behaviour.failWith;
  if (!initialized_) return "not initialized";
  return needsSignIn && !IsSignedIn() ? "not signed in" : "";
}

Answer<AccountService::Result> LocalAccount::Initialize() {
  initialized_ = behaviour.failWith.empty();
  return answerWith(behaviour, Result{initialized_, behaviour.failWith});
}

Answer<AccountService::Result> LocalAccount::OpenSignIn() {
  std::string error = refusal(false);
  if (error.empty() && behaviour.refuseSignIn) error = "the player went back";
  if (error.empty()) RunLasting(signInLater());
  return answerWith(behaviour, Result{error.empty(), error});
}

// The player comes back from the browser.
Routine LocalAccount::signInLater() {
  co_await RealSeconds(behaviour.delay);
  if (behaviour.neverAnswer) co_return;
  playerToken_ = ownToken();
  if (OnPlayerSignedIn) OnPlayerSignedIn();
}

void LocalAccount::SignOutPlayer() {
  if (std::exchange(playerToken_, "").empty()) return;
  if (OnPlayerSignedOut) OnPlayerSignedOut();
}

Answer<AccountService::Result> LocalAccount::SignInWithToken(const std::string& token) {
  std::string error = refusal(false);
  if (error.empty() && (behaviour.refuseSignIn || token != ownToken())) error = "unable to validate token";
  if (error.empty()) {
    playerId_ = Ciphers::ToHex(Ciphers::Sha256(token)).substr(0, 16);
  } else if (OnSignInFailed) {
    OnSignInFailed(error);
  }
  return answerWith(behaviour, Result{error.empty(), error});
}

void LocalAccount::SignOut(bool) { playerId_.clear(); }

Answer<AccountService::LoadResult> LocalAccount::Load(const std::vector<std::string>& keys) {
  LoadResult result;
  SaveStore records;
  result.error = refusal(true);
  if (result.error.empty() && !openRecords(records)) result.error = "the records can't be read";
  result.ok = result.error.empty();
  for (const std::string& key : keys)
    if (const SaveStore::Value* value = result.ok ? records.Find(key) : nullptr)
      result.records[key] = std::get<std::string>(*value);
  return answerWith(behaviour, std::move(result));
}

Answer<AccountService::Result> LocalAccount::Save(const Records& changes) {
  std::string error = refusal(true);
  SaveStore records;
  if (error.empty() && !openRecords(records)) error = "the records can't be read";
  if (error.empty()) {
    for (const auto& [key, value] : changes) records.Set(key, value);
    if (!records.Write()) error = records.Problem();
  }
  return answerWith(behaviour, Result{error.empty(), error});
}
