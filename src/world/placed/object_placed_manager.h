#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <tuple>
#include <vector>

#include "engine/objects/component.h"

class ObjectPlaced;

// What the player has put somewhere: a plant, a chest, a house.
struct ObjectPlacedSaved {
  std::string Key, ItemKey, Scene;
  std::string SceneKey;  // inside a tent or house of one's own: the key of that
  Vec3 Position, EulerRotation;
  Ref<::ObjectPlaced> ObjectPlaced;
  std::string Data;
  int64_t CreateTime = 0, LastTimeShowed = 0;
  int64_t Time = 0;  // game seconds that were skipped while it stood there
  int Form = 0;
  float Permanence = 0.4f;  // chance to outlast a save on foreign land

  static auto Stored(auto& r) {
    return std::tie(r.ItemKey, r.Key, r.Position, r.EulerRotation, r.Data, r.Form, r.CreateTime, r.Scene,
                    r.LastTimeShowed, r.Time, r.Permanence, r.SceneKey);
  }
};

// Everything the character has placed, in all scenes at once, and the scenes it owns. What stands on foreign land
// outlasts each journey only by chance.
class ObjectPlacedManager : public Component {
 public:
  std::vector<ObjectPlacedSaved> Objects;
  std::vector<std::string> IsOwnedScene;
  bool isHasUpdate = false;  // the next frame tells every placed thing to look around again

  bool CreateObject(Ref<ObjectPlaced> placed, const std::string& data);
  void AddMoreObject(ObjectPlacedSaved record);
  void UpdateData(std::string_view key, std::string_view data);
  void RemoveByKey(std::string_view key);
  int SeedPlaced(std::string_view itemKey) const;
  static Ref<ObjectPlaced> GetObjectPlacedByKey(std::string_view key);
  static Ref<ObjectPlaced> GetObjectByKey(std::string_view key) { return GetObjectPlacedByKey(key); }
  void UpdateAllObjectPlaced();
  void LevelLoading();

  void OnSavePlaced();
  void OnLoadPlaced();
  void PlaceAll();  // of this scene

  void frame() override;

 private:
  bool outlastsSave(const ObjectPlacedSaved& record) const;
  bool settlesHere(ObjectPlacedSaved& record) const;
  void loadOwnedScenes();

  std::optional<std::string> owner_;  // the character whose records these are
};
