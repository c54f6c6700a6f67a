#include "engine/objects/ref.h"

#include <algorithm>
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

Referable::Referable() {
  SlotTable& table = Table();
  if (!table.free.empty()) {
    slot_ = table.free.back();
    table.free.pop_back();
  } else {
    if (table.size == table.room) {
      uint32_t room = table.room < 1024 ? 1024 : table.room * 2;
      Slot* grown = new Slot[room]{};
      if (table.room > 1) {
        std::copy(slots, slots + table.size, grown);
        delete[] slots;
      }
      slots = grown;
      table.room = room;
    }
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
