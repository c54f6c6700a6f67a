#include "items/pickups/item_looks.h"

#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/drawing/shapes.h"

DESCRIBE(ItemEquipRandom, Component) { FIELDS(Weapons, Weapon, Marker) }
DESCRIBE(KeepSameColorAsLight, Component) { FIELDS(HardLight, Light, Render) }
DESCRIBE(ItemName, Component) { FIELDS(TextColor, Text, Item, DistanceToSee) }

void ItemEquipRandom::enabled() {
  if (!Weapon) return;
  if (!Weapons.empty()) Weapon->Image = Chance::Pick(Weapons);
  if (Marker) Marker->Image = Weapon->Image;
}

void KeepSameColorAsLight::frame() {
  for (const Ref<::Light>& light : {HardLight, Light})
    if (light && Render) light->Tint = Render->Tint;
}

void ItemName::started() {
  if (Text) Text->Tint = TextColor;
}

void ItemName::frame() {
  if (!Item) return;
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (Text && player && Distance(player->object().Position(), Item->Position()) <= DistanceToSee)
    Text->SetEnabled(true);
  object().SetPosition(Item->Position());
}
