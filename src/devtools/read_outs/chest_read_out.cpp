#include "devtools/read_outs/chest_read_out.h"

#include <imgui.h>

#include "core/ext/ext.h"
#include "core/ext/sizes.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"

DESCRIBE(ChestReadOut, Component) {}

static int64_t bufferSize() {
  int64_t size = 0;
  for (const SaveBuffer& entry : SaveTool::SaveGameBuffers)
    size += GetObjectSize(entry.Key) + std::visit([](const auto& value) { return GetObjectSize(value); }, entry.Value);
  return size;
}

void ChestReadOut::drawGui() {
  if (!Quorvel.ShowDebugObj) return Destroy();
  const std::string chest = SaveTool::GetString("GlobalInventory_GLOBAL1");
  ImGui::Begin("Save");
  ImGui::TextColored({1, 0.92f, 0.016f, 1}, "Buffer Size %s", Facade::ByteToFormatSize(bufferSize()).c_str());
  for (const std::string& stack : Ext::ReadList(chest, '|'))
    ImGui::TextColored({0, 1, 0.2f, 1}, "%s", stack.substr(0, stack.find(',')).c_str());
  ImGui::TextWrapped("Global Chest : %s", chest.c_str());
  ImGui::End();
}
