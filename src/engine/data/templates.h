#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/object.h"

// The templates of data/templates: whole object trees outside the world. Their steps never run; their fields can be
// read and written, and later copies carry what was written. A path is the folder and the name: "Items/MILK".
//
// A file holds one template, or a family of them ({ "templates": { "MILK": {...}, ... } }), or a table (.tsv) with a
// row a template: the columns are `name`, `from`, and Component.Field or Component.Record.Field; after it, `.Field`
// names a further field of the same record. A row named "*" tells what an empty cell of the rows after it means, with
// {NAME} and, in small letters, {name} for the row's own; "-" is a cell that is really empty.
namespace Templates {
Ref<Object> Load(std::string_view path);  // none, and a line in the log, when there is none
bool Exists(std::string_view path);
std::vector<std::string> Paths(std::string_view folder);  // stable order

std::vector<Ref<Object>> AllWith(std::string_view folder, const ClassTable& table);
template <class T>
std::vector<Ref<T>> All(std::string_view folder = "") {  // all that carry T below a folder
  std::vector<Ref<T>> found;
  for (const Ref<Object>& t : AllWith(folder, ClassOf<T>())) found.push_back(t->template Get<T>());
  return found;
}
template <class T>
Ref<T> Load(std::string_view path) {
  Ref<Object> t = Load(path);
  return t ? t->template Get<T>() : nullptr;
}
}  // namespace Templates
