#pragma once
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/time/routine.h"

// The player's account and its cloud store. The game talks to this interface only.
class AccountService {
 public:
  struct Result {
    bool ok = false;
    std::string error;
  };
  using Records = std::map<std::string, std::string>;
  struct LoadResult {
    bool ok = false;
    std::string error;
    Records records;  // only keys that exist
  };
  virtual ~AccountService() = default;

  virtual Answer<Result> Initialize() = 0;
  virtual bool IsInitialized() const = 0;

  // The sign-in page in the browser; its outcome comes as an event.
  virtual Answer<Result> OpenSignIn() = 0;
  virtual bool IsPlayerSignedIn() const = 0;
  virtual std::string PlayerToken() const = 0;
  virtual void SignOutPlayer() = 0;

  virtual Answer<Result> SignInWithToken(const std::string& token) = 0;
  virtual bool IsSignedIn() const = 0;
  virtual std::string PlayerId() const = 0;
  virtual void SignOut(bool clearToken) = 0;

  virtual Answer<LoadResult> Load(const std::vector<std::string>& keys) = 0;
  virtual Answer<Result> Save(const Records& records) = 0;

  std::function<void()> OnPlayerSignedIn, OnPlayerSignedOut;
  std::function<void(const std::string& error)> OnSignInFailed;

  static AccountService& Get();
  static void Use(AccountService* service);  // nullptr: the stand-in
};

// Keeps the player's records in a folder of this device. Can be told to delay, refuse and fail.
class LocalAccount : public AccountService {
 public:
  struct Behaviour {
    float delay = 0;  // seconds before each answer
    bool refuseSignIn = false;
    std::string failWith;  // every call answers with this error
    bool neverAnswer = false;
  };
  Behaviour behaviour;

  Answer<Result> Initialize() override;
  bool IsInitialized() const override { return initialized_; }
  Answer<Result> OpenSignIn() override;
  bool IsPlayerSignedIn() const override { return !playerToken_.empty(); }
  std::string PlayerToken() const override { return playerToken_; }
  void SignOutPlayer() override;
  Answer<Result> SignInWithToken(const std::string& token) override;
  bool IsSignedIn() const override { return !playerId_.empty(); }
  std::string PlayerId() const override { return playerId_; }
  void SignOut(bool clearToken) override;
  Answer<LoadResult> Load(const std::vector<std::string>& keys) override;
  Answer<Result> Save(const Records& records) override;

 private:
  std::string refusal(bool needsSignIn) const;
  Routine signInLater();

  bool initialized_ = false;
  std::string playerToken_, playerId_;
};
