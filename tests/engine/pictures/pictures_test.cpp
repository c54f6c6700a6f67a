/*
 * Checks how pixels are packed, how rectangles are placed on a sheet, and how pictures are loaded,
 * drawn and dropped again. The packing and placing tests need no window and take their input from
 * Chance with a fixed seed, so a failure can be repeated. The last test opens a window, starts the
 * painter and restarts Sheets, then compares pixels read back from a small target. No game loop
 * runs there, so the test calls Sheets::NextFrame itself to let time pass.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <thread>

#include "engine/base/chance.h"
#include "engine/base/root.h"
#include "engine/drawing/painter_frame.h"
#include "engine/drawing/window.h"
#include "engine/pictures/picture_file.h"
#include "engine/pictures/sheets.h"
#include "engine/pictures/skyline.h"

TEST(PixelPacking, GivesBackEveryPixel) {
  Chance::Seed(3);
  std::vector<uint32_t> pixels;
  for (int i = 0; i < 4000; ++i) {
    const uint32_t color = static_cast<uint32_t>(Chance::Bits());
    // Kind 0 makes a run of one color, up to 100 pixels long and at every fiftieth step up to
    // 70000; the other kinds add a single pixel. Kind 1 builds on the pixel before it, so the
    // first step must not use it: the vector is still empty then.
    const int kind = Chance::Whole(0, 4), length = kind ? 1 : Chance::Whole(1, i % 50 ? 100 : 70000);
    pixels.insert(pixels.end(), static_cast<size_t>(length),
                  kind == 1 && i ? pixels.back() + 0x010001
                  : kind == 2    ? color & 0xff0f0000
                                 : color);
  }
  const std::string packed = PackPixels(pixels.data(), pixels.size());
  std::vector<uint32_t> back(pixels.size());
  EXPECT_TRUE(UnpackPixels(packed, back.data(), back.size()));
  EXPECT_EQ(back, pixels);
  EXPECT_FALSE(UnpackPixels(packed, back.data(), back.size() - 1)) << "more pixels than there is room for";
  EXPECT_FALSE(UnpackPixels(std::string_view(packed).substr(0, packed.size() - 2), back.data(), back.size()));
}

TEST(Skyline, NeverOverlapsAndFillsWell) {
  Chance::Seed(5);
  Skyline sheet(512, 512);
  std::vector<bool> taken(512 * 512);
  int area = 0;
  for (int i = 0; i < 2000; ++i) {
    const int width = Chance::Whole(4, 60), height = Chance::Whole(4, 60);
    Skyline::Place at;
    // A rectangle that finds no room is skipped and not counted; a smaller one may still fit
    // later.
    if (!sheet.Take(width, height, at)) continue;
    ASSERT_TRUE(at.x >= 0 && at.y >= 0 && at.x + width <= 512 && at.y + height <= 512);
    for (int y = at.y; y < at.y + height; ++y)
      for (int x = at.x; x < at.x + width; ++x) {
        ASSERT_FALSE(taken[static_cast<size_t>(y * 512 + x)]);
        taken[static_cast<size_t>(y * 512 + x)] = true;
      }
    area += width * height;
  }
  // In whole numbers, 85 percent of the 262144 pixels is 222822.
  EXPECT_GT(area, 512 * 512 * 85 / 100);
}

TEST(Pictures, KnowTheirSizePivotAndBorders) {
  const Picture milk = Picture::Load("icons/milk"), board = Picture::Load("interface/panels/board");
  ASSERT_TRUE(milk && board);
  EXPECT_EQ(milk.Name(), "milk");
  EXPECT_EQ(milk.Size(), Vec2(64, 64));
  EXPECT_EQ(milk.Pivot(), Vec2(32, 32));
  EXPECT_EQ(board.info()->bottom, 48);
  EXPECT_FALSE(Picture::Exists("icons/nothing"));
}

// More pictures than there is room for, as a long walk through the game shows them.
TEST(Sheets, LetPicturesComeAndGo) {
  ASSERT_TRUE(Window::Open(64, 64, true) && Painter::Start());
  Sheets::Stop();
  Sheets::Start(false);
  std::vector<Picture> pictures;
  for (const std::string folder : {"people/portraits/", "creatures/whole/", "world/doors/"})
    for (const auto& file : std::filesystem::directory_iterator(ProjectRoot() + "/data/pictures/" + folder))
      pictures.push_back(Picture::Load(folder + file.path().stem().string()));
  ASSERT_GT(pictures.size(), 100u);

  const Painter::TargetId target = Painter::MakeTarget(8, 8);
  // Waits up to 1000 frames of a millisecond each for the picture, draws it over the whole 8 by 8
  // target and returns the pixels. The 70 frames afterwards leave it unused long enough for its
  // room to go to others.
  auto look = [&](const Picture& picture) {
    for (int frame = 0; frame < 1000 && !Sheets::IsReady(*picture.info()); ++frame) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      Sheets::NextFrame();
    }
    Painter::Begin(target);
    Painter::Clear(Colors::Black);
    Painter::Draw(picture, {{{0, 0}, {8, 0}, {8, 8}, {0, 8}}}, Colors::White);
    std::vector<unsigned char> pixels = Painter::ReadPixels();
    Painter::End();
    for (int frame = 0; frame < 70; ++frame) Sheets::NextFrame();  // a while passes
    return pixels;
  };
  std::vector<std::vector<unsigned char>> first;
  for (const Picture& p : pictures) first.push_back(look(p));
  EXPECT_LE(Sheets::Pixels(), 6u << 20) << "what is no longer shown makes room";
  // Every tenth picture is shown again after all the others and must look as it did the first
  // time.
  for (size_t i = 0; i < pictures.size(); i += 10) EXPECT_EQ(look(pictures[i]), first[i]) << pictures[i].Path();
  // Were every drawing blank, the comparisons above would pass as well; two different pictures
  // must differ.
  EXPECT_NE(first[0], first[1]);

  const Picture::Info& grass = *Picture::Load("world/plants/tuft").info();
  // IsReady stands first in the condition, so halvings is read after the size has been asked for.
  ASSERT_TRUE(Sheets::IsReady(grass, 50) && grass.halvings == 1);
  EXPECT_TRUE(Sheets::IsReady(grass, 160) && grass.halvings == 0) << "seen from near, it is whole again";
  const Picture::Info& icon = *Picture::Load("icons/milk").info();
  ASSERT_TRUE(Sheets::IsReady(icon, 100, Sheets::For::Interface));
  Sheets::LeavePlace();
  EXPECT_TRUE(icon.texture && !grass.texture) << "only what the place needed is given back";
  Painter::FreeTarget(target);
  Sheets::Stop();
  Painter::Stop();
  Window::Close();
}
