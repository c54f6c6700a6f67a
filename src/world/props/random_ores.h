#pragma once
#include <vector>

#include "engine/objects/component.h"

class ResourceObject;

// Makes each vein that is still whole one of three kinds, anew at every visit.
class RandomOres : public Component {
 public:
  Ref<Object> OreIron, CrystalOre, DirtOre;  // templates
  std::vector<Ref<ResourceObject>> Ores;

  void randomOres();
  void started() override { randomOres(); }
};
