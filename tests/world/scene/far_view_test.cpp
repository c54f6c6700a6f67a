#include "core/quorvel.h"
#include "engine/base/root.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/painter_frame.h"
#include "engine/drawing/sprite.h"
#include "engine/world_test.h"
#include "world/scene/side_scroll_camera.h"
#include "world/scene/view_borders.h"

// The places as whoever looks from farthest away sees them on a long phone: the camera's distance at -5, and a large
// interface while one talks.
class FarViewTest : public WorldTest {
 protected:
  static constexpr float kFarthest = 24;
  static constexpr int kWidth = 400, kHeight = 180;

  FarViewTest() : WorldTest(true) {}
  void SetUp() override {
    WorldTest::SetUp();
    Quorvel.Reset();
    DataFiles::SetFolder(ProjectRoot() + "/data");
    Object::Copy(Templates::Load("Game/Root"));
    Screen::SetSize(kWidth, kHeight);
  }
  void TearDown() override {
    Screen::SetSize(1280, 720);
    WorldTest::TearDown();
    Quorvel.Reset();
  }
  // Whether something is drawn everywhere, from this row of the picture down.
  static bool isFull(Camera& camera, int fromRow) {
    camera.Background = {1, 0, 1};
    Frame::Run(true);
    const std::vector<unsigned char> pixels = Painter::ReadPixels();
    for (size_t i = static_cast<size_t>(fromRow * kWidth) * 4; i < pixels.size(); i += 4)
      if (pixels[i] == 255 && pixels[i + 1] == 0 && pixels[i + 2] == 255) return false;
    return true;
  }
};

TEST_F(FarViewTest, EveryPlaceIsDrawnAsFarAsOneSees) {
  for (const std::string& scene : Scenes::List()) {
    ASSERT_TRUE(Scenes::Load(scene));
    frames(3);
    const Ref<ViewBorders> borders = Find::First<ViewBorders>();
    const Ref<Camera> camera = Camera::Main();
    if (!borders || !camera) continue;
    if (const Ref<SideScrollCamera> follows = camera->object().Get<SideScrollCamera>()) follows->SetEnabled(false);
    camera->object().SetPosition({0, 0, -kFarthest});
    const Vec2 half{camera->HalfWidth(), camera->HalfHeight()};
    for (const Vec2 corner : {Vec2{-1000, -1000}, Vec2{1000, 1000}}) {
      camera->object().SetPosition(Vec3(borders->Hold(corner, half), -kFarthest));
      EXPECT_TRUE(isFull(*camera, 0)) << scene;
      const std::vector<Ref<SkyGradient>> skies = Find::All<SkyGradient>();
      for (const Ref<SkyGradient>& sky : skies) sky->SetEnabled(false);
      EXPECT_TRUE(isFull(*camera, kHeight - 1))
          << scene << ": the ground ends within the farthest view, which is 32 wide";
      for (const Ref<SkyGradient>& sky : skies) sky->SetEnabled(true);
    }
  }
}
