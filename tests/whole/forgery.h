#pragma once
#include <string>
#include <vector>

#include "engine/storage/save_store.h"

// One way to spoil a save. It knows nothing of what the values mean: a text that ends in a sign is a list of records
// with that sign between them, and every other sign parts two fields.
struct Forgery {
  enum Way { kEmptied, kCutShort, kHuge, kVast, kNegative, kUnknown, kWhole };

  std::vector<std::string> keys;  // these whole values are spoiled; or, without any...
  size_t field = 0;               // ... this field in the records of all lists, each record in the next way
  size_t turn = 0;                // the way of the values, or of each list's first record

  // Each value and each field in each way. Every seventh record stays whole. A value on which the whole game hangs is
  // spoiled alone, the others six at a time.
  static std::vector<Forgery> AllOf(const SaveStore::Values& save);
  void ApplyTo(SaveStore::Values& save) const;
  std::string Name() const;
  bool Touches(std::string_view partOfKey) const;  // for one of fields: any list may be among them

  // What a game that began with the forged save has lost, though it wasn't spoiled and a game with the true save kept
  // it.
  std::vector<std::string> Losses(const SaveStore::Values& before, const SaveStore::Values& trueAfter,
                                  const SaveStore::Values& forgedAfter) const;

 private:
  Way wayFor(const std::string& key, const std::string& text, size_t record) const;
};
