#include "world/props/random_ores.h"

#include "engine/base/chance.h"
#include "world/resources/resource_object.h"

DESCRIBE(RandomOres, Component) {
  FIELDS(OreIron, CrystalOre, DirtOre, Ores)
  METHODS(randomOres)
}

void RandomOres::randomOres() {
  for (Ref<ResourceObject>& vein : Ores) {
    if (!vein || vein->HealthPoint <= 0) continue;
    const Ref<Object> kind = Chance::Pick<Ref<Object>>({OreIron, CrystalOre, DirtOre});
    if (!kind) continue;
    const Ref<Object> fresh = Object::Copy(kind, vein->object().Position(), vein->object().Rotation(), object());
    if (!fresh) continue;
    vein->object().Destroy();
    vein = fresh->Get<ResourceObject>();
  }
}
