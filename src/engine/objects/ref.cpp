#include "engine/objects/ref.h"

#include <algorithm>
#include <cstdlib>
#include <new>
#include <vector>

namespace {
struct SlotTable {
  std::vector<uint32_t> free;
  uint32_t size = 1, room = 1;
};
SlotTable& Table() {
  static SlotTable table;
  return table;
}
}  // namespace

// A large block moves to its new place without being copied, or else the frame in which the table is full would be felt.
void Referable::grow(size_t room) {
  void* grown = std::realloc(slots == &none ? nullptr : slots, room * sizeof(Slot));
  if (!grown) throw std::bad_alloc();
  if (slots == &none) static_cast<Slot*>(grown)[0] = none;
  slots = static_cast<Slot*>(grown);
}

Referable::Referable() {
  SlotTable& table = Table();
  if (!table.free.empty()) {
    slot_ = table.free.back();
    table.free.pop_back();
  } else {
    if (table.size == table.room) grow(table.room = std::max(1024u, table.size * 2));
    slot_ = table.size++;
    slots[slot_].generation = 1;
  }
  slots[slot_].target = this;
}

Referable::~Referable() {
  slots[slot_].target = nullptr;
  ++slots[slot_].generation;
  Table().free.push_back(slot_);
}
