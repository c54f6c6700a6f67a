#include "characters/player/player_character.h"
#include "core/clock/game_timer.h"
#include "core/clock/game_world.h"
#include "core/game_data.h"
#include "core/sound/audio_manager.h"
#include "core/travel/player_manager.h"
#include "engine/drawing/sprite.h"
#include "game_test.h"
#include "items/inventory/character_inventory.h"
#include "items/item_manager.h"

// The game root as its own data makes it.
class GameRootTest : public GameTest {
 protected:
  void SetUp() override {
    GameTest::SetUp();
    root = openGame(false);
    frames(1);
  }
  Ref<Object> root;
};

TEST_F(GameRootTest, BringsEveryManagerAndWhatTheyNeed) {
  ASSERT_TRUE(root && Quorvel.gameData);
  EXPECT_TRUE(root->IsLasting());
  EXPECT_TRUE(Quorvel.itemManager && Quorvel.npcManger && Quorvel.playerManager && Quorvel.sceneLoader &&
              Quorvel.timer && Quorvel.playerQuest && Quorvel.world && Quorvel.objectManager && Quorvel.AudioManage &&
              Quorvel.BGMusic);
  EXPECT_EQ(Quorvel.minion, Quorvel.npcManger);
  EXPECT_EQ(Quorvel.timer->MaxDayOfYear, 365);
  EXPECT_EQ(Quorvel.CameraOffet, Vec3(0, 0.5f, 0));
  EXPECT_TRUE(Quorvel.IsNPC("DOME"));
  EXPECT_FALSE(Quorvel.IsNPC("TIGER"));
  EXPECT_FALSE(Quorvel.GetLevelName("village") == "village");
  EXPECT_TRUE(Quorvel.GetItemKeyInNeedPaired("METAL"));
  EXPECT_EQ(Quorvel.gameData->PreloadID.front(), "loadingscene");  // until the menu is there
}

TEST_F(GameRootTest, RunsByItselfWithoutAComplaint) {
  Log::Clear();
  Quorvel.IsPlaying = true;
  frames(60 * 5);
  EXPECT_EQ(Log::Count(Log::Level::Error), 0);
  EXPECT_EQ(Log::Count(Log::Level::Warning), 0);
  EXPECT_GE(Quorvel.timer->GameTime, 4);
  EXPECT_TRUE(Quorvel.gameData->clearLosted);
}

TEST_F(GameRootTest, TheSameSoundIsNotBegunTwiceWithinAMoment) {
  const int before = Audio::PlayedCount("button");
  const auto begun = [&] { return Audio::PlayedCount("button") - before; };
  Quorvel.PlayButtonSound();
  Quorvel.PlayButtonSound();
  EXPECT_EQ(begun(), 1);
  Quorvel.PlayButtonSound(true);
  EXPECT_EQ(begun(), 2);
  const Sound whistle = Sound::Load("whistle");  // plays on for a while
  const auto whistles = [&, old = Audio::PlayedCount("whistle")] { return Audio::PlayedCount("whistle") - old; };
  Quorvel.Play2DSound(whistle);
  frames(10);
  Quorvel.Play2DSound(whistle);
  EXPECT_EQ(whistles(), 1);
  frames(8);
  Quorvel.Play2DSound(whistle);
  EXPECT_EQ(whistles(), 2);
}

TEST_F(GameRootTest, MusicFadesFromSongToSong) {
  BGMController& music = *Quorvel.BGMusic;
  const auto song = [&] { return music.AudioSound->Clip.Name(); };
  music.PlaySong(0);
  frames(60);
  EXPECT_EQ(song(), "BGM/menu");
  EXPECT_NEAR(music.AudioSound->Volume, Quorvel.BGMVolume, 0.01f);
  music.PlaySong(2);
  frames(5);
  EXPECT_EQ(song(), "BGM/menu");
  EXPECT_LT(music.AudioSound->Volume, 0.4f);
  frames(120);
  EXPECT_EQ(song(), "BGM/house");
  music.PlaySong(0);
  frames(120);
  EXPECT_EQ(song(), "BGM/menu");
  EXPECT_LT(music.AudioSound->Time(), 2) << "from its beginning";
  Quorvel.BGMVolume = 0;
  frames(120);
  EXPECT_FALSE(music.AudioSound->IsPlaying());
  Quorvel.BGMVolume = 0.5f;
  frames(120);
  EXPECT_TRUE(music.AudioSound->IsPlaying());
}

TEST_F(GameRootTest, WaterGreysWithARainySky) {
  Quorvel.IsPlaying = true;
  Scenes::Load("dock");
  frames(60);
  ASSERT_FALSE(Quorvel.gameData->WaterObjects.empty());
  const Sprite& water = *Quorvel.gameData->WaterObjects.front();
  const float dry = water.Tint.r;
  Quorvel.world->StartRain(60, false);
  frames(600);
  EXPECT_LT(water.Tint.r, dry - 0.05f);
}

TEST_F(GameRootTest, TheForgeBreaksWhatNoInsuranceCovers) {
  Ref<PlayerCharacter> player = Object::Copy(Templates::Load("Characters/Player"))->Get<PlayerCharacter>();
  player->SetEnabled(false);
  Quorvel.playerManager->Player = player;
  CharacterInventory& bag = *player->Inventory;
  bag.Items.clear();
  const auto add = [&](const char* key) { bag.AddItemByItemData(Quorvel.itemManager->GetItemDataByItemKey(key), 1); };
  const auto forge = [&](float chance) {
    Quorvel.gameData->UpgradeItem(bag.GetCollector("SWORD"), 0.1f, chance, {});
    frames(10);
  };
  add("SWORD");
  forge(100);
  ASSERT_TRUE(bag.GetCollector("SWORD"));
  EXPECT_EQ(bag.GetCollector("SWORD")->Data, 1);

  add("INS");
  forge(-1);
  EXPECT_TRUE(bag.GetCollector("SWORD"));
  EXPECT_FALSE(bag.GetCollector("INS"));
  forge(-1);
  EXPECT_FALSE(bag.GetCollector("SWORD"));
}
