#include "items/crafting/job_text.h"

#include "core/quorvel.h"
#include "engine/base/log.h"
#include "engine/base/texts.h"
#include "items/definitions/item_collector.h"
#include "items/definitions/item_data.h"
#include "items/item_manager.h"

namespace {
constexpr float kToolMark = -2;
constexpr int kMostOfAJob = 999, kMostOfAStack = 999999;
}  // namespace

std::string JobText::WriteExtras(const ItemCollector& stack, char separator) {
  const std::optional<Color> color = stack.UpgradeColor();
  if (!color && stack.Ammo <= 0) return "";
  return Str(separator, color ? color->Hex() : "", separator, Numbers::Shortest(stack.Ammo));
}

std::string JobText::Write(const std::string& recipe, const Crafting& job) {
  std::string text = Str(recipe, '*', job.TimeTmp, '*', int(job.IsBuilding), '*', int(job.IsComplete), '*',
                         int(job.IsWaiting), '*', job.CraftNum, '*');
  for (const auto& [stack, isTool] : job.ItemsInCrafting)
    if (stack->Item)
      text += Str(stack->Item->ItemKey, '!', stack->Num, '!', stack->AdditionDataTransfer(), '!',
                  Numbers::Shortest(isTool ? kToolMark : stack->Data), WriteExtras(*stack, '!'), '@');
  return text;
}

ItemStack JobText::ReadStack(const std::vector<std::string>& fields, size_t extras) {
  const bool isWhole = fields.size() >= extras && Quorvel.itemManager;
  const Ref<ItemData> item = isWhole ? Quorvel.itemManager->GetItemDataByItemKey(fields[0]) : Ref<ItemData>();
  if (!item) {
    Log::Warning("A station can't read what it held: ", Texts::Join(fields, " "));
    return nullptr;
  }
  const ItemStack stack = std::make_shared<ItemCollector>(item, fields[2], 0, 1, false);
  stack->Num = std::clamp(Numbers::IntOr0(fields[1]), 0, item->Stack ? kMostOfAStack : kMostOfAJob);
  if (fields.size() < extras + 2) return stack;
  if (const std::optional<Color> color = Color::Parse("#" + fields[extras])) stack->DataUpgrade = color->Hex() + "$";
  stack->Ammo = Numbers::FloatOr0(fields[extras + 1]);
  return stack;
}

void JobText::Read(const std::vector<std::string>& fields, Crafting& job) {
  job.TimeTmp = Numbers::Int64Or0(fields[1]);
  job.IsBuilding = fields[2] == "1" && job.TimeTmp > 0;
  job.IsComplete = fields[3] == "1";
  job.IsWaiting = fields[4] == "1" && job.IsComplete;
  job.CraftNum = std::clamp(Numbers::ParseInt(fields[5]).value_or(1), 1, kMostOfAJob);
  for (const std::string& entry : Texts::Split(fields[6], '@')) {
    if (entry.empty()) continue;
    const std::vector<std::string> parts = Texts::Split(entry, '!');
    if (const ItemStack stack = ReadStack(parts, 4))
      job.ItemsInCrafting.push_back({stack, Numbers::FloatOr0(parts[3]) == kToolMark});
  }
}
