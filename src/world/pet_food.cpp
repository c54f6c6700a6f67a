#include "world/pet_food.h"

#include "items/item_data.h"

RECORD(PetFood) { FIELDS(FoodTag, Item, FoodAdding) }
