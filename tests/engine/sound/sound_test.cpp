/*
 * Plays made-up tones through sources and Audio, and measures what comes out of the speakers. The
 * fixture writes the clips into the world's folder before each test. Tests of loudness first call
 * OpenUnheard and then use hear(), which runs the game and takes the sound in step with it; the
 * first test does without a device and checks the clock alone. Since the tones have a known height
 * and strength, the limits in the tests can be worked out from them.
 */
#include "engine/sound/sound.h"

#include <sndfile.hh>

#include "engine/drawing/camera.h"
#include "engine/sound/mixer.h"
#include "engine/sound/speakers.h"
#include "engine/world_test.h"

namespace {

class SoundTest : public WorldTest {
 protected:
  void SetUp() override {
    WorldTest::SetUp();
    std::filesystem::create_directories(folder_ / "sounds");
    tone("short", 0.5f, 1);
    tone("high", 1, 1, 6300);
    tone("loop", 1, 1);
    tone("tune", 12, 2);
  }
  // A steady tone, which has no seam when it loops.
  void tone(const std::string& name, float seconds, int channels, float hertz = 100) {
    SndfileHandle file((folder_ / "sounds" / (name + ".ogg")).string(), SFM_WRITE, SF_FORMAT_OGG | SF_FORMAT_VORBIS,
                       channels, 44100);
    std::vector<float> samples;
    for (int i = 0; i < static_cast<int>(seconds * 44100); ++i)
      for (int c = 0; c < channels; ++c)
        samples.push_back(0.5f * std::sin(2 * kPi * hertz * static_cast<float>(i % 441) / 44100));
    file.write(samples.data(), static_cast<sf_count_t>(samples.size()));
  }
  Ref<SoundSource> source(const char* clip, Vec2 at = {}) {
    Ref<Object> object = Object::Make("Source");
    object->SetPosition(at);
    Ref<SoundSource> source = object->Add<SoundSource>();
    source->Clip = Sound::Load(clip);
    return source;
  }
  struct Heard {
    float left = 0, right = 0;  // the loudest
    float jump = 0;             // the largest step from one sample to the next
  };
  // Each game frame takes 735 sample frames, a sixtieth of a second at 44100 Hz. The samples
  // alternate left and right. The jump is measured on the left only and also across the border
  // between two frames; the very first sample has none before it.
  Heard hear(int frameCount) {  // as the device plays it while the game runs
    Heard heard;
    float before = 0;
    for (int f = 0; f < frameCount; ++f) {
      frames(1);
      std::vector<float> samples = Speakers::Get().Hear(735);
      for (size_t i = 0; i < samples.size(); i += 2) {
        heard.left = std::max(heard.left, std::abs(samples[i]));
        heard.right = std::max(heard.right, std::abs(samples[i + 1]));
        if (f > 0 || i > 0) heard.jump = std::max(heard.jump, std::abs(samples[i] - before));
        before = samples[i];
      }
    }
    return heard;
  }
};

TEST_F(SoundTest, TimePassesTheSameWithoutADevice) {
  Ref<SoundSource> once = source("short"), loop = source("loop"), late = source("short");
  loop->Loop = true;
  late->Delay = 0.5f;
  for (const auto& s : {once, loop, late}) {
    s->Play();
    EXPECT_TRUE(s->IsPlaying()) << "in the very call";
  }
  // 24 frames are 0.4 seconds, which leaves the half-second clip playing.
  frames(24);
  EXPECT_TRUE(once->IsPlaying());
  EXPECT_NEAR(once->Time(), 0.4f, 0.001f);
  EXPECT_TRUE(late->IsPlaying()) << "the delay counts";
  // Now 31 frames, about 0.52 seconds, have passed: the first clip is over, and the delayed one
  // has just begun.
  frames(7);
  EXPECT_FALSE(once->IsPlaying());
  EXPECT_TRUE(late->IsPlaying());
  // After 111 frames, 1.85 seconds, the delayed clip has ended as well, and the loop of one second
  // is 0.85 into its second round.
  frames(80);
  EXPECT_FALSE(late->IsPlaying());
  EXPECT_TRUE(loop->IsPlaying());
  EXPECT_NEAR(loop->Time(), 0.85f, 0.001f);
  loop->object().Hide();
  EXPECT_FALSE(loop->IsPlaying());
  Audio::Play(Sound());  // nothing to play is normal
  Audio::Play(Sound::Load("nothing"));
  // Counts the two sources with this clip; the loop and the empty sounds don't add to it.
  EXPECT_EQ(Audio::PlayedCount("short"), 2);
}

TEST_F(SoundTest, LoopsHaveNoGapShortOrStreamed) {
  ASSERT_TRUE(Speakers::Get().OpenUnheard());
  // About 0.0071 per sample. A gap near the top of a wave would make a step of up to 0.5, far
  // above the limit of one and a half times this.
  float smooth = 0.5f * 2 * kPi * 100 / 44100;  // the steepest step of the tone itself
  for (const char* clip : {"loop", "tune"}) {
    Ref<SoundSource> loop = source(clip);
    loop->Loop = true;
    loop->Spatial = 0;
    loop->Play();
    hear(10);  // the device fades it in
    // 14 seconds, so that even the tune of 12 seconds passes its seam.
    Heard heard = hear(60 * 14);
    EXPECT_GT(heard.left, 0.3f) << clip;
    EXPECT_LT(heard.jump, smooth * 1.5f) << clip;
    loop->Stop();
    hear(10);
    EXPECT_LT(hear(5).left, 0.01f) << clip;
  }
}

TEST_F(SoundTest, PlacesAreHeardFromTheMiddleOfThePicture) {
  ASSERT_TRUE(Speakers::Get().OpenUnheard());
  Ref<Camera> camera = Object::Make("Camera")->Add<Camera>();
  camera->object().SetPosition(Vec3(100, 0, -15));
  Ref<SoundSource> loop = source("loop", {100, 0});
  loop->Loop = true;
  loop->Volume = 10;  // held to 1
  loop->Play();
  // Moves the source and lets ten frames go by before measuring, so that the change of loudness
  // has settled.
  auto at = [&](Vec2 place) {
    loop->object().SetPosition(place);
    hear(10);
    return hear(5);
  };
  Heard middle = at({100, 0}), right = at({107, 0}), off = at({115, 0}), gone = at({140, 0});
  EXPECT_GT(middle.left, 0.25f) << "the camera's distance from the world doesn't count";
  // The tone peaks at 0.5; a volume that really was 10 would go far beyond this.
  EXPECT_LT(middle.left, 0.6f);
  EXPECT_GT(right.right, right.left * 1.5f);
  EXPECT_LT(off.right, right.right * 0.7f);
  EXPECT_GT(off.right, 0.01f);
  EXPECT_EQ(gone.right, 0);
  at({100, 0});
  Audio::SetVolume(0.5f);
  hear(10);
  EXPECT_NEAR(hear(5).left, middle.left / 2, 0.03f);
}

TEST_F(SoundTest, TheLowPassTakesTheHeightsAlone) {
  ASSERT_TRUE(Speakers::Get().OpenUnheard());
  for (const char* clip : {"high", "loop"}) {
    Ref<SoundSource> loop = source(clip);
    loop->Loop = true;
    loop->Play();
    hear(20);
    float open = hear(5).left;
    Audio::SetLowPass(500);
    hear(20);
    float muffled = hear(5).left;
    // The tone of 6300 Hz lies far above the limit of 500 and must lose more than 60 percent; the
    // one of 100 Hz lies below it and must keep 90.
    EXPECT_TRUE(loop->Clip.Name() == "high" ? muffled < open * 0.4f : muffled > open * 0.9f) << open << " " << muffled;
    // Opens the filter again, or the next clip's first measurement would already be muffled.
    Audio::SetLowPass(22000);
    loop->Stop();
  }
}

TEST_F(SoundTest, TheMostImportantAreHeardWhenTooManyPlay) {
  ASSERT_TRUE(Speakers::Get().OpenUnheard());
  std::vector<Ref<SoundSource>> crowd;
  for (int i = 0; i < 60; ++i) {
    crowd.push_back(source("loop"));
    crowd.back()->Loop = true;
    // Each of these peaks at about 0.001, so all sixty together reach about 0.06. More than 0.2
    // can only come from the jingle.
    crowd.back()->Volume = 0.002f;
    crowd.back()->Play();
  }
  hear(10);
  Ref<SoundSource> jingle = source("loop");
  jingle->Priority = 0;
  jingle->Spatial = 0;
  jingle->Play();
  EXPECT_GT(hear(20).left, 0.2f);
}

TEST_F(SoundTest, APileOfOneSoundIsHeardOnce) {
  ASSERT_TRUE(Speakers::Get().OpenUnheard());
  // The hundred places lie within one unit, from 0 to 0.99.
  for (int i = 0; i < 100; ++i) Audio::PlayAt(Sound::Load("short"), Vec3(0.01f * static_cast<float>(i), 0), 0.5f);
  Audio::PlayAt(Sound::Load("short"), {}, 1);
  EXPECT_EQ(Mixer::Get().Voices().size(), 1) << "as loud as the loudest of them";
  EXPECT_NEAR(hear(10).left, 0.35f, 0.1f);
  Audio::PlayAt(Sound::Load("short"), Vec3(6, 0));
  EXPECT_EQ(Mixer::Get().Voices().size(), 2) << "elsewhere, or later, it is another";
  const auto pitch = [](size_t i) { return Mixer::Get().Voices()[i].bend; };
  EXPECT_GT(std::abs(pitch(0) - pitch(1)), 0.01f);
  // The bend varies from voice to voice, but stays within about 6 percent of the true pitch.
  EXPECT_NEAR(pitch(1), 1, 0.061f);
}

TEST_F(SoundTest, ACrowdIsNoLouderThanTwo) {
  ASSERT_TRUE(Speakers::Get().OpenUnheard());
  // The places are 6 units apart, which the test before showed to be enough for separate voices.
  for (int i = 0; i < 12; ++i) Audio::PlayAt(Sound::Load("short"), Vec3(6 * static_cast<float>(i), 0), 1);
  EXPECT_EQ(Mixer::Get().Voices().size(), 12);
  EXPECT_LT(hear(10).left, 1);
}

TEST_F(SoundTest, NothingClipsOnItsWayToTheDevice) {
  for (bool limits : {false, true}) {
    ASSERT_TRUE(Speakers::Get().OpenUnheard(limits));
    for (int i = 0; i < 10; ++i) {
      Ref<SoundSource> loop = source("loop");
      loop->Loop = true;
      loop->Spatial = 0;
      loop->Play();
    }
    const float left = hear(30).left;
    // Ten tones of 0.5 can add up to 5. The round without limits must go over 1, which proves that
    // the other round had something to hold back.
    EXPECT_EQ(left > 1.001f, !limits) << left;
    // The loops would otherwise play on into the next round.
    Mixer::Get().Clear();
  }
}

}  // namespace
