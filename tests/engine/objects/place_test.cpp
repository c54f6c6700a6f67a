/*
 * Checks how a place in the world and a place under a parent are turned into each other, with a
 * parent that is mirrored, scaled and turned.
 */
#include "engine/world_test.h"

using Places = WorldTest;

TEST_F(Places, ANewParentKeepsThePlaceInTheWorldOrTheValues) {
  Ref<Object> cart = Object::Make("Cart"), box = Object::Make("Box");
  cart->SetPosition(Vec3(10, 0, 1));
  cart->SetScale(Vec3(-2, 2, 1));  // looks to the right
  cart->SetRotation(90);
  box->SetPosition(Vec3(3, 4, 5));
  box->SetRotation(30);
  box->SetParent(cart);
  EXPECT_NEAR(Distance(box->Position().xy(), {3, 4}), 0, 1e-5);
  EXPECT_NEAR(box->Rotation(), 30, 1e-4);
  EXPECT_EQ(box->WorldScale(), Vec2(1, 1));

  Ref<Object> bag = Object::Make("Bag");
  bag->SetPosition(Vec3(1, 0, 2));
  bag->SetParentLocally(cart);
  EXPECT_EQ(bag->LocalPosition(), Vec3(1, 0, 2));
  // (1, 0) scaled by -2 is (-2, 0), turned by 90 degrees (0, -2), and moved by the cart (10, -2).
  EXPECT_NEAR(Distance(bag->Position().xy(), {10, -2}), 0, 1e-5) << "mirrored, doubled and turned with the cart";
  EXPECT_EQ(bag->Position().z, 3) << "depth takes no part in scale and turn";

  cart->SetScale(Vec3(-2, 2, 0));
  EXPECT_EQ(bag->Position().z, 3) << "some things are flat";
  // The cart's depth scale is 0 now, so finding the local place must not divide by it.
  bag->SetPosition(Vec3(0, 0, 0));
  EXPECT_NEAR(bag->Position().Length(), 0, 1e-5);
}
