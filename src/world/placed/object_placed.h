#pragma once
#include <cstdint>
#include <string>

#include "core/clock/timers.h"
#include "engine/objects/component.h"

// What somebody has put into the world to stay: a plant, a chest, a trap. It carries the saved text of its parts: one
// of them answers "PrepareData" with "SaveData", and gets its text back in "ApplyData".
class ObjectPlaced : public Component {
 public:
  std::string ItemKey;  // what it was made from
  std::string Key;      // its own, for life
  int32_t Form = 0;
  std::string Data, TAG;
  bool CanUpdate = false;  // it wears out...
  float LifeTime = 0;      // ... after so many game seconds; 0: never
  int64_t CreatedTime = 0, LastTimeShowed = 0;
  int64_t TimeAfterSee = 0;  // game seconds between the last two times it was shown
  float LockedArea = 0;      // kept free around it
  bool IsBuilded = false, CanSave = true;
  float PermaRate = 0.4f;  // its chance to outlast a save on foreign land

  void ApplyItemKey(const std::string& itemKey) { ItemKey = itemKey; }
  void ApplyKey(const std::string& key) { Key = key; }
  void ApplyForm(int32_t form) { Form = form; }
  virtual void OnCreated();
  void GenerateKey();
  void LoadData(const std::string& data);
  void SaveData(const std::string& data) { LoadData(data); }
  void SetTimeSee();
  float GetDurability() const;  // 1 when new, below 0 beyond its time
  void BuildedCompleted() { IsBuilded = true; }
  void Removeit();

  void enabled() override;
  void started() override;
  void frame() override;
  void destroyed() override;

 protected:
  void tellKey();

 private:
  Routine useData();

  SecondTick wear_;
};
