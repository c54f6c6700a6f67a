#include <algorithm>
#include <set>

#include "core/ext/record.h"
#include "engine/objects/data_files.h"
#include "engine/objects/scenes.h"
#include "engine/objects/templates.h"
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
  std::string file;

  void Demand(bool holds, const Object& thing, std::string_view field, std::string_view rule) const {
    if (!holds) DataFiles::Mistake(file, 0, Str(thing.Name(), ": ", field, ": ", rule));
  }

  void OfPlaced(const ObjectPlaced& placed) const {
    const Object& thing = placed.object();
    const auto answering = std::ranges::count_if(
        thing.Components(), [](const Ref<Component>& part) { return part->Class().HasMethod("PrepareData"); });
    Demand(answering <= 1, thing, "PrepareData", "only one of its components can keep a text");
    for (const Ref<TeleportOnPress>& door : thing.GetAllBelow<TeleportOnPress>())
      Demand(&door->object() == &thing, thing, "TeleportOnPress", "gets its key only on the placed thing itself");
    for (const Ref<ConstructionUpgraded>& look : thing.GetAllBelow<ConstructionUpgraded>())
      Demand(&look->object() == &thing, thing, "ConstructionUpgraded", "gets its key only on the placed thing itself");
    if (const Ref<ConstructionObject> site = thing.Get<ConstructionObject>()) ofSite(*site);
    if (const Ref<Plant> plant = thing.Get<Plant>()) ofSown(*plant);
  }

  void OfScene(const Object& top, std::set<std::string>& keys) const {
    for (const Ref<ResourceObject>& resource : top.GetAllBelow<ResourceObject>())
      Demand(!resource->DestroyAfterDead, resource->object(), "DestroyAfterDead", "must be false, or it never regrows");
    for (const Ref<GameAtmosphere>& weather : top.GetAllBelow<GameAtmosphere>())
      Demand(bool(weather->Sky), weather->object(), "GameAtmosphere.Sky", "without it rain waters nothing");
    for (const Ref<ObjectEnvironment>& kept : top.GetAllBelow<ObjectEnvironment>()) {
      const Vec3 place = kept->object().Position();
      const std::string key = kept->AutoUID ? Record::Of(place.x, place.y, place.z) : kept->UID;
      Demand(keys.insert(key.empty() ? kept->object().Name() : key).second, kept->object(), "ObjectEnvironment",
             "needs a place or a UID of its own");
    }
  }

 private:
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
  }
};

const bool placedThingsAreChecked = DataFiles::AddReader("templates/Placed/", [] {
  for (const std::string& path : Templates::Paths(""))
    if (const Ref<ObjectPlaced> placed = Templates::Load<ObjectPlaced>(path))
      Inspection{"templates/" + path}.OfPlaced(*placed);
  for (const std::string& scene : Scenes::List()) {
    std::set<std::string> keys;
    Scenes::Inspect(scene, [&](const Object& top) { Inspection{"scenes/" + scene}.OfScene(top, keys); });
  }
});
}  // namespace
