#include "hud/widgets/value_bar_object.h"

DESCRIBE(ValueBarObject, Component) { FIELDS(Bar, Value, ValueMax) }

void ValueBarObject::started() {
  if (Bar) positionTmp = Bar->LocalPosition();
}

void ValueBarObject::frame() {
  if (!Bar) return;
  float share = Ratio(Value, ValueMax);
  Bar->SetScale({share, Bar->Scale().y, Bar->Scale().z});
  Bar->SetLocalPosition({(1 - share) * positionTmp.x, positionTmp.y, positionTmp.z});
}
