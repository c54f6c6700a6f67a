#pragma once
#include <string>
#include <vector>

#include "engine/storage/save_store.h"

// One way to spoil a save. It knows nothing of what the values mean: a text that ends in a sign is a list of records
// with that sign between them, and every other sign parts two fields.
struct Forgery {
  enum Way { kEmptied, kCutShort, kHuge, kVast, kNegative, kUnknown, kWays };

  Way way = kEmptied;
  std::vector<std::string> keys;  // these whole values are spoiled; or, without any...
  size_t field = 0;               // ... this field of every second record of all lists...
  size_t first = 0;               // ... beginning with record 0 or 1

  // Each value and each field in each way. A value that decides whether and where the game begins is spoiled alone, the
  // others four at a time.
  static std::vector<Forgery> AllOf(const SaveStore::Values& save);
  void ApplyTo(SaveStore::Values& save) const;
  std::string Name() const;
  bool Touches(std::string_view partOfKey) const;  // for one of fields: any list may be among them

  // What a game that began with the forged save has lost, though it wasn't spoiled and a game with the true save kept
  // it.
  std::vector<std::string> Losses(const SaveStore::Values& before, const SaveStore::Values& trueAfter,
                                  const SaveStore::Values& forgedAfter) const;

 private:
  bool spoils(const std::string& itsKey, const std::string& text, size_t record) const;
};
