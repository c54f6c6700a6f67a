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
  if (!color && stack.Ammo <= 0 && !stack.Used) return "";
  return Str(separator, color ? color->Hex() : "", separator, Numbers::Shortest(stack.Ammo), separator,
             int(stack.Used));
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

ItemStack JobText::ReadStack(const Record& record, size_t extras) {
  const bool isWhole = record.Size() >= extras && Quorvel.itemManager;
  const Ref<ItemData> item = isWhole ? Quorvel.itemManager->GetItemDataByItemKey(record.Text(0)) : nullptr;
  if (!item) {
    Log::Warning("A station can't read what it held: ", Texts::Join(record.Fields(), " "));
    return nullptr;
  }
  const ItemStack stack = std::make_shared<ItemCollector>(item, record.Text(2), 0, 1, false);
  stack->Num = std::clamp(record.Int(1), 0, item->Stack ? kMostOfAStack : kMostOfAJob);
  if (record.Size() < extras + 2) return stack;
  if (const std::optional<Color> color = Color::Parse("#" + record.Text(extras)))
    stack->DataUpgrade = color->Hex() + "$";
  stack->Ammo = record.Float(extras + 1);
  stack->Used = record.Text(extras + 2) == "1";
  return stack;
}

void JobText::Read(const Record& record, Crafting& job) {
  job.TimeTmp = record.Time(1);
  job.IsBuilding = record.Text(2) == "1" && job.TimeTmp > 0;
  job.IsComplete = record.Text(3) == "1";
  job.IsWaiting = record.Text(4) == "1" && job.IsComplete;
  job.CraftNum = std::clamp(record.Int(5), 1, kMostOfAJob);
  for (const Record& item : Record::AllIn(record.Text(6), '@', '!'))
    if (const ItemStack stack = ReadStack(item, 4)) job.ItemsInCrafting.push_back({stack, item.Float(3) == kToolMark});
}
