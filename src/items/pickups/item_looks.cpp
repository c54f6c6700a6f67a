#include "items/pickups/item_looks.h"

#include "engine/base/chance.h"

DESCRIBE(ItemEquipRandom, Component) { FIELDS(Weapons, Weapon, Marker) }
DESCRIBE(KeepSameColorAsLight, Component) { FIELDS(HardLight, Light, Render) }

void ItemEquipRandom::enabled() {
  if (!Weapon) return;
  if (!Weapons.empty()) Weapon->Image = Chance::Pick(Weapons);
  if (Marker) Marker->Image = Weapon->Image;
}

void KeepSameColorAsLight::frame() {
  for (const Ref<::Light>& light : {HardLight, Light})
    if (light && Render) light->Tint = Render->Tint;
}
