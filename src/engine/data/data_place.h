#pragma once
#include <functional>
#include <string>
#include <string_view>

#include "engine/data/data.h"

class Object;

// Where something is written in the data, for checks that tell whoever wrote it what is wrong.
struct DataPlace {
  std::string File;
  const Data* Description = nullptr;

  static DataPlace OfTemplate(std::string_view path);
  // Reads the scene without opening it, and shows each object at its top with its place.
  static void InspectScene(std::string_view name, const std::function<void(const Object&, const DataPlace&)>& look);

  DataPlace Entry(std::string_view list, size_t index) const;  // of the first list with this name

  // A mistake unless it holds, told as "file:line: name: field: rule". The line is that of the field; of the thing with
  // that name where the field is left out or comes with a template; else of the whole description.
  void Demand(bool holds, std::string_view name, std::string_view field, std::string_view rule) const;
};
