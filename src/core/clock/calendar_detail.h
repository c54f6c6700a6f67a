#pragma once
#include <string>
#include <vector>

#include "engine/objects/component.h"

class Label;

// What people do in one month of the year.
struct Tradition {
  std::string TextHeaderENG, TextHeader, DetailENG, Detail;
};

// Beside the calendar: tells the tradition of the present month.
class GUICalenderDetail : public Component {
 public:
  Ref<Label> HeaderTexts, DetailTexts;
  std::vector<Tradition> AllTraditions;  // by month

  void CloseCalendar();

  void frame() override;
};
