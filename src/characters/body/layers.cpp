#include "characters/body/layers.h"

#include "engine/physics/physics.h"

void LetBodiesPassEachOther() {
  constexpr int kPassing[] = {kBeingsLayer, kRemainsLayer, kRiddenLayer, kParkedLayer};
  for (int one : kPassing)
    for (int other : kPassing) Physics::SetLayersMeet(one, other, false);
}
