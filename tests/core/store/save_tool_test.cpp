#include "core/store/save_tool.h"

#include "core/spare/ciphers.h"
#include "core/store/identifiers.h"
#include "core/store/transfer_cipher.h"
#include "engine/storage/save_store.h"
#include "game_test.h"

using SaveToolTest = GameTest;

TEST_F(SaveToolTest, KeepsKindsAndForgetsWhatIsDeleted) {
  SaveTool::SetInt("6A1F-1-2", 0);
  EXPECT_EQ(SaveTool::GetInt("6A1F-1-2", 7), 0);
  SaveTool::SetString("6A1F-1-2", "Somchai");
  EXPECT_EQ(SaveTool::GetInt("6A1F-1-2", 7), 7) << "a text is no number";
  EXPECT_EQ(Log::Lines().back().text, "int <color=yellow>6A1F-1-2</color> is <color=red>Wrong</color> Type");
  EXPECT_EQ(SaveTool::GetString("6A1F-1-2"), "Somchai");
  SaveTool::DeleteKey("6A1F-1-2");
  EXPECT_FALSE(SaveTool::HasKey("6A1F-1-2"));

  Preferences::Set("access_token", "abc");
  SaveTool::SetFloat("SFX_V", 0.5f);
  SaveTool::DeleteAll();
  EXPECT_TRUE(SaveTool::GetKeys().empty());
  EXPECT_EQ(Preferences::Get("access_token"), "");
}

TEST_F(SaveToolTest, WhatWasReadBeforeNeverHidesWhatIsThereNow) {
  SaveTool::SetInt("a", 1);
  const std::string first = SaveTool::GetSaveData();
  EXPECT_FALSE(SaveTool::ReadBuffer("a"));
  EXPECT_EQ(SaveTool::GetInt("a"), 1);
  EXPECT_TRUE(SaveTool::ReadBuffer("a"));
  SaveTool::SetInt("a", 2);
  EXPECT_EQ(SaveTool::GetInt("a"), 2);
  ASSERT_TRUE(SaveTool::ApplySaveData(first));
  EXPECT_EQ(SaveTool::GetInt("a"), 1);
  SaveTool::DeleteKey("a");
  SaveTool::SetInt("a", 3);
  EXPECT_EQ(SaveTool::GetInt("a"), 3);
}

TEST_F(SaveToolTest, TellsWhenTheFileHoldsAllOfIt) {
  int saved = -1;
  auto saving = [](int& saved) -> Routine { saved = co_await SaveTool::Written(); };
  SaveTool::SetInt("a", 1);
  RunLasting(saving(saved));
  for (int i = 0; saved < 0 && i < 2000; i++) {
    SaveTool::SetInt("b", i);  // the game goes on meanwhile
    frames(1);
  }
  EXPECT_EQ(saved, 1);
  SaveStore other;
  EXPECT_EQ(other.Open(Facade::SaveGamePath(), Storage::OwnSecret("save", 32)), SaveStore::State::Good);
  EXPECT_TRUE(other.Has("a"));

  // A folder where the file is to be written; a write may still be under way.
  std::error_code busy;
  while (!std::filesystem::create_directories(Facade::SaveGamePath() + ".new/in_the_way", busy)) frames(1);
  SaveTool::SetInt("c", 1);
  saved = -1;
  RunLasting(saving(saved));
  for (int i = 0; saved < 0 && i < 2000; i++) frames(1);
  EXPECT_EQ(saved, 0);
}

TEST_F(SaveToolTest, TakesAnotherSaveWholeAndKeepsTheDevicesOwnSettings) {
  SaveTool::SetInt("LANGUAGE", 1);
  SaveTool::SetFloat("SFX_V", 0.25f);
  SaveTool::SetString("CHAR", "6A1F-1-2,");
  std::optional<std::string> travelling = TransferCipher::Encrypt(SaveTool::GetSaveData());
  ASSERT_TRUE(travelling);

  SaveTool::DeleteAll();
  SaveTool::SetInt("LANGUAGE", 0);
  SaveTool::SetString("mine", "old");
  constexpr std::string_view kept[] = {"LANGUAGE", "SFX_V"};
  const std::string whole = *TransferCipher::Decrypt(*travelling);
  for (const std::string& bad : {std::string(), whole.substr(0, whole.size() - 3), "LANGUAGE " + whole})
    EXPECT_FALSE(SaveTool::ApplySaveData(bad, kept));
  EXPECT_EQ(SaveTool::GetString("mine"), "old");

  EXPECT_TRUE(SaveTool::ApplySaveData(whole, kept));
  EXPECT_EQ(SaveTool::GetString("CHAR"), "6A1F-1-2,");
  EXPECT_EQ(SaveTool::GetInt("LANGUAGE", 9), 0);
  EXPECT_FALSE(SaveTool::HasKey("SFX_V")) << "this device had none of its own";
  EXPECT_FALSE(SaveTool::HasKey("mine"));
}

TEST_F(SaveToolTest, ReadsTravellingTextsThatMailHasBroken) {
  std::string text = *TransferCipher::Encrypt(std::string(500, 'x'));
  for (size_t at = 76; at < text.size(); at += 78) text.insert(at, "\r\n");
  EXPECT_EQ(TransferCipher::Decrypt(text), std::string(500, 'x'));
  EXPECT_FALSE(TransferCipher::Decrypt("hello"));
  EXPECT_FALSE(TransferCipher::Decrypt(text.substr(0, 100)));
}

TEST_F(SaveToolTest, MakesNamesThatExistOnce) {
  std::set<std::string> given;
  for (int i = 0; i < 3000; i++) given.insert(Quorvel.GetUniqueID());
  EXPECT_EQ(given.size(), 3000u);
  EXPECT_TRUE(IsUniqueID(*given.begin()));
  for (const char* other : {"", "A-B", "A--B", "A-B-C-D", "a-b-c", "CHAR", "A_B-C"})
    EXPECT_FALSE(IsUniqueID(other)) << other;

  for (int i = 0; i < 1000; i++)
    EXPECT_EQ(Facade::GenUID(10).find_first_not_of("ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789"),
              std::string::npos);
  EXPECT_EQ(Facade::GenUID(10).size(), 10u);
  EXPECT_EQ(Facade::GenUID(99).size(), 36u);
  Quorvel.GenerateNewSaveID();
  EXPECT_EQ(SaveTool::GetString("SAVEID"), Quorvel.SaveID);
}

// Who is junk: keys of characters that tell their id and are on no list.
TEST_F(SaveToolTest, SweepsOnlyWhatBelongsToLostCharacters) {
  struct Case {
    const char* what;
    std::vector<std::pair<std::string, std::string>> keys;
    std::vector<std::string> left;
    int junk;
  };
  const std::string living = "6A1F0000-1-2", lost = "6A1F0001-1-3";
  const std::vector<Case> cases = {
      {"a lost character goes with all its keys",
       {{"CHAR", living + ","},
        {living + "_NAME", "a"},
        {lost + "_NAME", "b"},
        {lost + "_MODE", "0"},
        {"OBJ_" + lost, "x"}},
       {living + "_NAME", "CHAR"},
       3},
      {"a character that is dead for good is lost",
       {{"CHAR", living + "," + lost + ","}, {"PERMADEATH", lost + ","}, {lost + "_NAME", "b"}},
       {"CHAR", "PERMADEATH"},
       1},
      {"so is the last of its keys",
       {{"CHAR", living + ","}, {"PERMADEATH", lost + ","}, {lost + "_LASTSLEEP", "home"}},
       {"CHAR", "PERMADEATH"},
       1},
      {"a key without an id is nobody's",
       {{"CHAR", living + ","}, {"_NAME", ""}, {"SHOP_NAME", ""}},
       {"CHAR", "SHOP_NAME", "_NAME"},
       0},
      {"without the list nobody is lost", {{living + "_NAME", "a"}}, {living + "_NAME"}, 0},
      {"a longer id is another's",
       {{"CHAR", lost + "4,"}, {lost + "_NAME", "b"}, {"Bike_" + lost + "4", "x"}, {lost + "4_NAME", "c"}},
       {lost + "4_NAME", "Bike_" + lost + "4", "CHAR"},
       1},
  };
  for (const Case& c : cases) {
    SaveTool::DeleteAll();
    for (const auto& [key, value] : c.keys) SaveTool::SetString(key, value);
    SaveTool::ClearLostUID();
    EXPECT_EQ(SaveTool::GetKeys(), c.left) << c.what;
    EXPECT_EQ(SaveTool::JunkFound, c.junk) << c.what;
  }
  SaveTool::SetInt("CHAR", 1);
  SaveTool::SetString(living + "_NAME", "a");
  SaveTool::ClearLostUID();
  EXPECT_TRUE(SaveTool::HasKey(living + "_NAME")) << "with a damaged list nobody is lost";
}

TEST_F(SaveToolTest, SpareCiphersGiveBackWhatTheyTook) {
  AESSec cipher("secret");
  EXPECT_EQ(cipher.Decrypt(cipher.Encrypt("a text")), "a text");
  EXPECT_FALSE(AESSec("other").Decrypt(cipher.Encrypt("a text")).value_or("") == "a text");
  EXPECT_EQ(Encryptor::Decryption(Encryptor::Encryption("a text")), "a text");
}
