#include "world/farming/pet_food.h"

#include "items/definitions/item_data.h"

RECORD(PetFood) { FIELDS(FoodTag, Item, FoodAdding) }
