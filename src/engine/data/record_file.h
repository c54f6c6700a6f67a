#pragma once
#include <string>

#include "engine/data/value.h"

// Reads data files that hold plain records instead of objects: no references, and every key must be a field.
class RecordReading : public Reading {
 public:
  explicit RecordReading(std::string file) : file_(std::move(file)) {}
  void Fail(const Data& at, const std::string& expected) override;
  void WantObject(const Data& name, AnyRef& into) override;
  void WantComponent(const Data& name, const ClassTable& kind, AnyRef& into) override;

  static std::unique_ptr<Data> Load(const std::string& file);

 private:
  std::string file_;
};

// The whole file as one value. False, and a line in the log, when there is no such file.
template <class T>
bool ReadRecord(const std::string& file, T& into) {
  std::unique_ptr<Data> data = RecordReading::Load(file);
  if (!data) return false;
  RecordReading reading(file);
  ValueOf<T>::read(into, *data, reading);
  return true;
}
