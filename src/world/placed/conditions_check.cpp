#include <algorithm>
#include <set>

#include "core/ext/record.h"
#include "core/travel/level_config.h"
#include "engine/data/data_files.h"
#include "engine/data/data_place.h"
#include "engine/data/scenes.h"
#include "engine/data/templates.h"
#include "items/crafting/crafter_system.h"
#include "world/building/construction_object.h"
#include "world/farming/plant.h"
#include "world/farming/water.h"
#include "world/interaction/teleport_on_press.h"
#include "world/placed/object_environment.h"
#include "world/resources/resource_object.h"
#include "world/sky/game_atmosphere.h"

// What placed and growing things silently rely on. Data that breaks it would load, and lose what the player has made.

namespace {
struct Inspection {
  DataPlace place;

  void Demand(bool holds, const Object& thing, std::string_view field, std::string_view rule) const {
    place.Demand(holds, thing.Name(), field, rule);
  }

  void OfPlaced(const ObjectPlaced& placed) const {
    const Object& thing = placed.object();
    const auto answering = std::ranges::count_if(
        thing.Components(), [](const Ref<Component>& part) { return part->Class().HasMethod("PrepareData"); });
    Demand(answering <= 1, thing, "PrepareData", "only one of its components can keep a text");
    needsKey<TeleportOnPress>(thing, "TeleportOnPress");
    needsKey<ConstructionUpgraded>(thing, "ConstructionUpgraded");
    needsKey<CharacterCrafter>(thing, "CharacterCrafter");
    if (const Ref<CrafterSystem> station = thing.Get<CrafterSystem>())
      Demand(station->ApplyKeySuffix, thing, "ApplyKeySuffix", "or all of its kind share their work");
    if (const Ref<ConstructionObject> site = thing.Get<ConstructionObject>()) ofSite(*site);
    if (const Ref<Plant> plant = thing.Get<Plant>()) ofSown(*plant);
  }

  void OfScene(const Object& top, std::set<std::string>& keys) const {
    for (const Ref<ResourceObject>& resource : top.GetAllBelow<ResourceObject>())
      Demand(!resource->DestroyAfterDead, resource->object(), "DestroyAfterDead", "must be false, or it never regrows");
    for (const Ref<LevelConfig>& land : top.GetAllBelow<LevelConfig>())
      Demand(!land->CanPlant || land->IsOwned || (land->CanRandomSavePlaced && land->CanSaveItem), land->object(),
             "CanPlant", "on foreign ground it needs CanRandomSavePlaced and CanSaveItem, which warn the player");
    for (const Ref<GameAtmosphere>& weather : top.GetAllBelow<GameAtmosphere>())
      Demand(bool(weather->Sky), weather->object(), "GameAtmosphere.Sky", "without it rain waters nothing");
    for (const Ref<ObjectEnvironment>& kept : top.GetAllBelow<ObjectEnvironment>()) {
      const Vec3 at = kept->object().Position();
      const std::string key = kept->AutoUID ? Record::Of(at.x, at.y, at.z) : kept->UID;
      Demand(keys.insert(key.empty() ? kept->object().Name() : key).second, kept->object(), "ObjectEnvironment",
             "needs a place or a UID of its own");
    }
  }

 private:
  template <class Part>
  void needsKey(const Object& thing, std::string_view name) const {
    for (const Ref<Part>& part : thing.GetAllBelow<Part>())
      Demand(&part->object() == &thing, thing, name, "gets its key only on the placed thing itself");
  }

  void ofSite(const ConstructionObject& site) const {
    const Object& thing = site.object();
    Demand(!thing.HasTag("waterstorage"), thing, "tag", "rain would write over its finished steps");
    for (const ConstructionProcess& step : site.Processing)
      Demand(step.ItemNeed && step.Number > 0, thing, "Processing", "every step needs some of an item");
    for (const Ref<WellObject>& well : thing.GetAllBelow<WellObject>())
      Demand(site.CompleteForm && site.CompleteForm->Parent() == &thing && well->object().Parent() == site.CompleteForm,
             thing, "WellObject", "learns that it is built only as a child of CompleteForm");
  }

  void ofSown(const Plant& plant) const {
    const bool startsDue =
        plant.SpawnTime >= plant.SpawnTimeMax && plant.MustShowIndex + 1 >= std::ssize(plant.RendererGrow);
    Demand(!plant.HavestAndDead || plant.BonusValue > -1 || startsDue, plant.object(), "Plant.SpawnTime",
           "a crop must start with its fruit due and MustShowIndex at its last stage, or it never ripens");
    const size_t places =
        plant.Spawner.empty() && plant.RootSpawner ? plant.RootSpawner->Children().size() : plant.Spawner.size();
    Demand((places > 0) == bool(plant.Product), plant.object(), "Plant.Product",
           "goes together with places to hang at, or nothing can be picked");
  }
};

const bool placedThingsAreChecked = DataFiles::AddReader("templates/Placed/", [] {
  for (const std::string& path : Templates::Paths(""))
    if (const Ref<ObjectPlaced> placed = Templates::Load<ObjectPlaced>(path))
      Inspection{DataPlace::OfTemplate(path)}.OfPlaced(*placed);
  for (const std::string& scene : Scenes::List()) {
    std::set<std::string> keys;
    DataPlace::InspectScene(scene, [&](const Object& top, const DataPlace& at) { Inspection{at}.OfScene(top, keys); });
  }
});
}  // namespace
