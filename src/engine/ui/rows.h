#pragma once
#include <vector>

#include "engine/objects/component.h"

// Lists on the screen: copies of a row template below one object, from its upper left corner.
namespace Rows {
struct Layout {
  float gap = 8;
  int columns = 1;  // 0: all in one line
  Vec2 margin{};    // left of the rows, and above them
};

// Takes all rows away. They are out of the list at once, not only when the frame ends.
void Clear(const Ref<Object>& list);
// Puts the shown children in order, each as large as it is, and makes the list as high as they need (as wide, if they
// stand in one line). A ScrollView around it keeps its place.
void Arrange(const Ref<Object>& list, Layout layout = {});

// One more row, not yet arranged.
template <class Row>
Ref<Row> Add(const Ref<Object>& list, const Ref<Row>& rowTemplate) {
  const Ref<Object> made = list && rowTemplate ? Object::Copy(rowTemplate->object(), list) : nullptr;
  Show(made);
  return made ? made->Get<Row>() : nullptr;
}

// The whole list anew, a row for each entry:  Rows::Build(List, Row, quests, [](QuestRow& row, const Quest& quest)
// {...})
template <class Row, class Entries, class Fill>
std::vector<Ref<Row>> Build(const Ref<Object>& list, const Ref<Row>& rowTemplate, const Entries& entries, Fill fill,
                            Layout layout = {}) {
  Clear(list);
  std::vector<Ref<Row>> rows;
  for (const auto& entry : entries) {
    const Ref<Row> row = Add(list, rowTemplate);
    if (!row) break;
    fill(*row, entry);
    rows.push_back(row);
  }
  Arrange(list, layout);
  return rows;
}
}  // namespace Rows
