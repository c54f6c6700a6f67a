#include "world/interaction/gate_board.h"

#include "hud/controls/gui_interactive.h"
#include "world/interaction/interactive_trigger.h"

DESCRIBE(GateBoard, Component) { FIELDS(Gate, Words, Room) }

void GateBoard::lateFrame() {
  if (!Gate || !Words) return;
  Words->SetEnabled(!Gate->ActiveTrigger);
  const std::string name = Gate->HeaderText.substr(0, Gate->HeaderText.find(" ("));  // levels and hours are for later
  if (Words->Text == name) return;
  Words->Text = name;
  Words->object().SetScale(std::min(1.0f, Room / std::max(Words->TextSize().x, 0.1f)));
}
