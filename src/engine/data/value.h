#pragma once
#include <array>
#include <functional>
#include <limits>
#include <map>
#include <memory>
#include <string>
#include <type_traits>
#include <unordered_map>
#include <vector>

#include "engine/base/color.h"
#include "engine/base/vec.h"
#include "engine/data/data.h"
#include "engine/objects/ref.h"

class ClassTable;
class Object;
template <class T>
ClassTable& ClassOf();

// Where a value is being read: what an error names, and how names become references.
class Reading {
 public:
  virtual ~Reading() = default;
  virtual void Fail(const Data& at, const std::string& expected) = 0;  // one clear line; the field keeps its value
  // Names are resolved when the whole tree stands: first in the same file, then among the templates.
  virtual void WantObject(const Data& name, AnyRef& into) = 0;
  virtual void WantComponent(const Data& name, const ClassTable& kind, AnyRef& into) = 0;
};

// Which objects and components of an original became which ones of its copy. References to anything else stay.
class Adoption {
 public:
  std::unordered_map<const Referable*, Referable*> copies;
  void Adopt(AnyRef& ref) const;
};

// --- records: plain structs with fields that data can set, described by RECORD (class_table.h)
struct ValueKind;
struct FieldEntry {
  std::string_view name;
  size_t offset = 0;
  const ValueKind* kind = nullptr;
  void* In(void* holder) const { return static_cast<char*>(holder) + offset; }
  const void* In(const void* holder) const { return static_cast<const char*>(holder) + offset; }
};
struct FieldList {
  std::string record;  // its name; empty until it is described
  std::vector<FieldEntry> entries;
  void Add(const char* name, size_t offset, const ValueKind& kind);
  const FieldEntry* Find(std::string_view name) const;
  void Read(void* holder, const Data& map, Reading& reading) const;  // every key must be a field
  void Adopt(void* holder, const Adoption& adoption) const;
};
template <class T>
FieldList& FieldsOf() {
  static FieldList list;
  return list;
}

// --- enumerations, described by ENUM or FLAGS (class_table.h)
struct EnumNames {
  std::vector<std::pair<std::string, int64_t>> names;
  bool flags = false;  // several names may be joined: "Chop|Dig"
  bool Read(const Data& data, int64_t& value) const;
  std::string List() const;               // for errors
  std::string Name(int64_t value) const;  // "" when it has none
};
template <class T>
EnumNames& NamesOf() {
  static EnumNames names;
  return names;
}
template <class T>
std::string NameOf(T value) {
  return NamesOf<T>().Name(static_cast<int64_t>(value));
}

// Wraps a record that copies share with their template: definitions, that is, which exist once.
template <class T>
class Shared {
 public:
  std::shared_ptr<T> record;
  T* operator->() const { return record.get(); }
  T& operator*() const { return *record; }
  explicit operator bool() const { return bool(record); }
  bool operator==(const Shared&) const = default;
};

// How values of one C++ type are read from data, and what becomes of the references in them when their holder is
// copied. Other parts of the engine add their own types by specialising it; what nobody specialised is a record.
template <class T, class = void>
struct ValueOf {
  static void read(T& v, const Data& d, Reading& r) { FieldsOf<T>().Read(&v, d, r); }
  static void adopt(T& v, const Adoption& a) { FieldsOf<T>().Adopt(&v, a); }
};

// The same without its type, one table a type: what a field keeps.
struct ValueKind {
  void (*read)(void* into, const Data&, Reading&);
  void (*copy)(void* into, const void* from);
  void (*adopt)(void* value, const Adoption&);  // nullptr: nothing inside can refer to the copied tree
};
template <class T>
const ValueKind& KindOf();

#include "engine/data/value_kinds.inl"
