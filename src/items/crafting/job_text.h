#pragma once
#include <string>
#include <vector>

#include "core/ext/record.h"
#include "items/crafting/crafting.h"

// Jobs as saves keep them:  recipe * began * building * complete * waiting * count * items,  where each item is
// key ! count ! addition data ! data @  and a tool's data is -2. What has been to the forge, is loaded or was
// worn adds its colour, its rounds and whether it was worn.
namespace JobText {
constexpr size_t kFields = 7;

std::string Write(const std::string& recipe, const Crafting& job);
void Read(const Record& record, Crafting& job);  // all but the recipe; at least kFields

std::string WriteExtras(const ItemCollector& stack, char separator);
// None, and a line in the log, for an unknown item. `extras` is the place of colour and rounds among the fields.
ItemStack ReadStack(const Record& record, size_t extras);
}  // namespace JobText
