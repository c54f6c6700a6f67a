/*
 * Walks a LocalAccount through its steps in order: start, sign-in of the player in the browser,
 * sign-in of the game with the player's token, records, sign-out. Two steps are also tried too
 * early and must be refused. The second half sets `behaviour` to make the same calls fail, wait or
 * stay silent.
 */
#include "engine/net/account.h"

#include "engine/world_test.h"

using LocalAccountTest = WorldTest;

TEST_F(LocalAccountTest, SignsInByBrowserAndTokenAndKeepsRecords) {
  LocalAccount account;
  int signedIn = 0, signedOut = 0;
  account.OnPlayerSignedIn = [&] { signedIn++; };
  account.OnPlayerSignedOut = [&] { signedOut++; };
  EXPECT_FALSE(account.OpenSignIn().Value().ok) << "nothing works before the start";
  EXPECT_TRUE(account.Initialize().Value().ok);
  EXPECT_TRUE(account.OpenSignIn().Value().ok);
  // The browser's result comes through the callback, not with the answer of OpenSignIn, so some
  // frames must pass first.
  for (int i = 0; i < 3; i++) Frame::Run(false);
  EXPECT_EQ(signedIn, 1);
  EXPECT_FALSE(account.Save({{"SAVE", "x"}}).Value().ok) << "the game itself isn't signed in yet";
  EXPECT_TRUE(account.SignInWithToken(account.PlayerToken()).Value().ok);
  EXPECT_NE(account.PlayerId(), "");
  EXPECT_TRUE(account.Save({{"SAVE", "x"}, {"FROM", "here"}}).Value().ok);
  EXPECT_TRUE(account.Save({{"SAVE", "y"}}).Value().ok);
  // Saving merges by key: the second save replaces SAVE and leaves FROM alone. A key that was
  // never saved is left out of the result.
  EXPECT_EQ(account.Load({"SAVE", "FROM", "NONE"}).Value().records,
            (AccountService::Records{{"SAVE", "y"}, {"FROM", "here"}}));
  account.SignOutPlayer();
  account.SignOut(true);
  EXPECT_EQ(signedOut, 1);
  EXPECT_FALSE(account.IsSignedIn());
}

TEST_F(LocalAccountTest, DelaysRefusesAndFailsWhenTold) {
  LocalAccount account;
  std::string heard;
  account.OnSignInFailed = [&](const std::string& error) { heard = error; };
  account.Initialize();
  EXPECT_FALSE(account.SignInWithToken("wrong").Value().ok);
  EXPECT_NE(heard.find("unable to validate token"), heard.npos);

  account.behaviour.failWith = "storm";
  EXPECT_EQ(account.Load({"SAVE"}).Value().error, "storm");
  // This replaces the whole behaviour, so "storm" is gone too. A delay of 0.1 s is 6 frames at 60
  // a second; up to 8 are allowed for rounding.
  account.behaviour = {.delay = 0.1f};
  auto answer = account.Load({"SAVE"});
  int frames = 0;
  for (; !answer.IsThere() && frames < 60; frames++) Frame::Run(false);
  EXPECT_GE(frames, 6);
  EXPECT_LE(frames, 8);
  account.behaviour = {.neverAnswer = true};
  auto never = account.Initialize();
  for (int i = 0; i < 10; i++) Frame::Run(false);
  EXPECT_FALSE(never.IsThere());
}
