#include <gtest/gtest.h>

#include "engine/drawing/painter_frame.h"
#include "engine/drawing/window.h"

// Draws into a small target and looks at single pixels.
class PainterTest : public testing::Test {
 protected:
  static void SetUpTestSuite() { ASSERT_TRUE(Window::Open(64, 64, true) && Painter::Start()); }
  static void TearDownTestSuite() {
    Painter::Stop();
    Window::Close();
  }
  void SetUp() override {
    target_ = Painter::MakeTarget(8, 8);
    Painter::Begin(target_);
    Painter::Clear(Colors::Black);
  }
  void TearDown() override {
    Painter::End();
    Painter::FreeTarget(target_);
  }
  static void square(float left, float bottom, float side, Color color, Paint look = Paint::Normal,
                     TextureId texture = 0) {
    const float right = left + side, top = bottom + side;
    Painter::Quad(
        texture, {{{{left, bottom}, {0, 1}}, {{right, bottom}, {1, 1}}, {{right, top}, {1, 0}}, {{left, top}, {0, 0}}}},
        color, look);
  }
  // One letter a pixel, top row first: the strongest colour, or "." for black.
  static std::string seen() {
    const std::vector<unsigned char> pixels = Painter::ReadPixels();
    std::string text;
    for (size_t i = 0; i < pixels.size(); i += 4) {
      const int r = pixels[i], g = pixels[i + 1], b = pixels[i + 2];
      text += r + g + b < 60 ? '.' : r > 200 && g > 200 && b > 200 ? 'W' : r >= g && r >= b ? 'R' : g >= b ? 'G' : 'B';
      if (i / 4 % 8 == 7) text += '\n';
    }
    return text;
  }
  Painter::TargetId target_ = 0;
};

TEST_F(PainterTest, ClipsNestAndCutTurnedQuads) {
  Painter::PushClip({{0, 0}, {6, 4}});
  Painter::PushClip({{2, 2}, {6, 6}});
  square(0, 0, 8, Colors::Red);
  Painter::PopClip();
  Painter::PushClip({{-5, 0}, {7, 1}});
  Painter::Quad(0, {{{{4, -8}, {}}, {{16, 4}, {}}, {{4, 16}, {}}, {{-8, 4}, {}}}}, Colors::Green);
  Painter::PopClip();
  Painter::PopClip();
  square(7, 7, 1, Colors::Blue);
  EXPECT_EQ(seen(), ".......B\n........\n........\n........\n..RRRR..\n..RRRR..\n........\nGG......\n");
}

TEST_F(PainterTest, MasksDrawInsideAndOutside) {
  const unsigned char edge[8] = {0, 0, 0, 50, 0, 0, 0, 52};  // the left half is too thin to count
  const TextureId half = Painter::MakeTexture(2, 1, false, false);
  Painter::UpdateTexture(half, 0, 0, 2, 1, edge);
  Painter::PushMask({half, {{{{0, 0}, {0, 1}}, {{8, 0}, {1, 1}}, {{8, 4}, {1, 0}}, {{0, 4}, {0, 0}}}}});
  square(0, 0, 8, Colors::Red);
  Painter::PushMask({0, {{{{2, 2}, {}}, {{6, 2}, {}}, {{6, 6}, {}}, {{2, 6}, {}}}}}, false);
  square(1, 1, 6, Colors::Green);
  Painter::PopMask();
  Painter::PopMask();
  square(6, 6, 2, Colors::Blue);
  EXPECT_EQ(seen(), "......BB\n.GGGGGBB\n.G....G.\n.G....G.\n.G..RRGR\n.G..RRGR\n.GGGGGGR\n....RRRR\n");
  Painter::FreeTexture(half);
}

TEST_F(PainterTest, LooksAndTheNight) {
  const unsigned char dark[4] = {0, 0, 102, 255}, half[4] = {100, 0, 0, 100};
  const TextureId night = Painter::MakeTexture(1, 1, false), red = Painter::MakeTexture(1, 1, false);
  Painter::UpdateTexture(night, 0, 0, 1, 1, dark);
  Painter::UpdateTexture(red, 0, 0, 1, 1, half);
  Painter::SetLight(night);
  Painter::Vertex* v = Painter::Add(0, Paint::Normal, 1);
  const Vec2 at[4] = {{0, 0}, {8, 0}, {8, 4}, {0, 4}};
  for (int i = 0; i < 4; ++i) v[i] = {at[i], {}, Painter::Pack(Colors::White), Painter::Kind(Paint::Normal, true)};
  square(0, 4, 4, Colors::White);  // not lit: keeps its colour
  square(4, 4, 4, Colors::Blue, Paint::Silhouette, red);
  square(4, 4, 4, Colors::Green, Paint::Add);
  Painter::SetLight(0);
  const std::vector<unsigned char> p = Painter::ReadPixels();
  auto pixel = [&](size_t x, size_t y) {
    return std::array<int, 3>{p[(y * 8 + x) * 4], p[(y * 8 + x) * 4 + 1], p[(y * 8 + x) * 4 + 2]};
  };
  EXPECT_EQ(pixel(0, 7), (std::array{0, 0, 128}));
  EXPECT_EQ(pixel(0, 0), (std::array{255, 255, 255}));
  EXPECT_EQ(pixel(7, 0), (std::array{0, 255, 100}));
  Painter::FreeTexture(night);
  Painter::FreeTexture(red);
}

TEST_F(PainterTest, NeighboursShareACall) {
  Painter::FinishFrame();
  const TextureId other = Painter::MakeTexture(4, 4, true);
  for (int i = 0; i < 100; ++i) square(0, 0, 2, Colors::Red, i % 2 ? Paint::Add : Paint::Normal);
  for (int i = 0; i < 100; ++i) square(0, 0, 2, Colors::Red, Paint::Normal, other);
  Painter::FinishFrame();
  EXPECT_EQ(Painter::LastCounts().quads, 200);
  EXPECT_EQ(Painter::LastCounts().calls, 2);
  Painter::FreeTexture(other);
}
