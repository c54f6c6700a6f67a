#include "engine/drawing/light.h"
#include "engine/drawing/particles.h"
#include "engine/drawing/shapes.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "game_test.h"
#include "hud/feedback/emotion_manager.h"
#include "world/effects/faders.h"
#include "world/effects/followers.h"
#include "world/effects/pushers.h"
#include "world/effects/sways.h"
#include "world/sky/moving_light.h"

using SceneEffectsTest = GameTest;

TEST_F(SceneEffectsTest, FadesEndWhereTheyShould) {
  const Ref<StartFader> in = thing<StartFader>();
  in->Renderers = {in->object().Add<Sprite>(), {}};
  in->TargetAlpha = 0.5f;
  const Ref<SpriteAlpha> out = thing<SpriteAlpha>();
  out->SpritePlane = out->object().Add<Sprite>();
  out->DestroyAfterInvisible = true;
  frames(115);
  EXPECT_EQ(in->Renderers[0]->Tint.a, 0.5f);
  ASSERT_TRUE(out);
  frames(10);
  EXPECT_FALSE(out);
}

TEST_F(SceneEffectsTest, ARisingNumberFadesAndIsReadableAgainWhenItGrows) {
  Quorvel.HasFX = true;
  const Ref<WorldText> text = thing<WorldText>();
  const Ref<TextFader> fader = text->object().Add<TextFader>();
  const Ref<FXTextUp> number = text->object().Add<FXTextUp>();
  fader->MainText = number->TextMeshObj = text;
  number->Fader = fader;
  number->Pop("Combo", 0, Colors::White);
  frames(90);
  EXPECT_LT(text->Tint.a, 0.01f);
  number->UpdateText("1500", 3);
  EXPECT_EQ(text->Tint.a, 1);
  frames(2);
  EXPECT_EQ(text->Text, "1,500");
}

TEST_F(SceneEffectsTest, WhatIsStruckSettlesAgain) {
  const Ref<HitEffect> rock = thing<HitEffect>();
  rock->OnHit();
  EXPECT_FLOAT_EQ(rock->object().Scale().x, 1.1f);
  frames(11);
  EXPECT_NEAR(rock->object().Scale().x, 1, 0.01f);
}

TEST_F(SceneEffectsTest, AMirroredThingPushesTheOtherWay) {
  const Ref<Body> piece = thing<Body>();
  piece->object().Add<CircleCollider>();
  const Ref<Object> burst = Object::Make("Burst");
  burst->Hide();
  burst->SetScale({-1, 1, 1});
  const Ref<AddForce> push = burst->Add<AddForce>();
  push->Rigs = {piece, {}};
  push->Force = {3, 0};
  push->Mode = ForceMode2D::Impulse;
  burst->Show();
  frames(12);
  EXPECT_LT(piece->Velocity().x, -1);
}

TEST_F(SceneEffectsTest, ASpellsSparksStayWithTheirTargetAndEnd) {
  const Ref<Object> target = Object::Make("Target");
  const Ref<MagicTrail> sparks = thing<MagicTrail>();
  sparks->Self = sparks->object().Add<Particles>();
  sparks->Size = 0;
  sparks->ApplyTarget(target, {0, 1});
  target->SetPosition(Vec2{5, 0});
  frames(90);
  EXPECT_EQ(sparks->object().Position(), Vec3(5, 1));
  EXPECT_FALSE(sparks->Self->IsPlaying());
}

TEST_F(SceneEffectsTest, AFlashWithoutLengthIsOver) {
  const Ref<Flash> flash = thing<Flash>();
  flash->LightHard = flash->object().Add<Light>();
  flash->Duration = 0;
  frames(2);
  EXPECT_EQ(flash->LightHard->Intensity, 0);
}
