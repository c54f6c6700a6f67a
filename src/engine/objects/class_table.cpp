#include "engine/objects/class_table.h"

#include <algorithm>

#include "engine/objects/component.h"
#include "engine/objects/interned.h"

ClassTable::ClassTable() = default;
ClassTable::~ClassTable() = default;

static std::vector<ClassTable*>& Classes() {
  static std::vector<ClassTable*> classes;
  return classes;
}
void RegisterClass(ClassTable& table) { Classes().push_back(&table); }

ClassTable* ClassTable::Find(std::string_view className) {
  static std::unordered_map<std::string_view, ClassTable*> byName = [] {
    std::unordered_map<std::string_view, ClassTable*> map;
    for (ClassTable* table : Classes()) map[table->name] = table;
    return map;
  }();
  auto found = byName.find(className);
  return found == byName.end() ? nullptr : found->second;
}
std::vector<ClassTable*> ClassTable::All() { return Classes(); }

bool ClassTable::Is(const ClassTable& other) const {
  for (const ClassTable* t = this; t; t = t->base_)
    if (t == &other) return true;
  return &other == &ClassOf<Component>();
}

void AddMethod(ClassTable& table, const char* name, std::unique_ptr<Method> method) {
  table.methods_.push_back({MethodNames().Number(name), std::move(method)});
}

// A method hides all methods of its name that the base classes have, as in C++.
void ClassTable::seal() const {
  if (sealed_) return;
  if (base_) {
    base_->seal();
    allFields_ = base_->allFields_;
    byName_ = base_->byName_;
    overloads_ = base_->overloads_;
  }
  for (const FieldEntry& field : fields_.entries) allFields_.push_back(&field);
  std::vector<int> own;
  for (const MethodEntry& entry : methods_) {
    size_t at = static_cast<size_t>(entry.name);
    if (byName_.size() <= at) byName_.resize(at + 1);
    if (std::ranges::find(own, entry.name) == own.end()) {
      byName_[at] = static_cast<uint16_t>(overloads_.size());
      overloads_.emplace_back();
      own.push_back(entry.name);
    }
    overloads_[byName_[at]].push_back(entry.method.get());
  }
  sealed_ = true;
}

const std::vector<const FieldEntry*>& ClassTable::AllFields() const {
  seal();
  return allFields_;
}
const FieldEntry* ClassTable::FindField(std::string_view field) const {
  seal();
  for (size_t i = allFields_.size(); i-- > 0;)
    if (allFields_[i]->name == field) return allFields_[i];
  return nullptr;
}

bool ClassTable::HasMethod(std::string_view method) const {
  seal();
  int name = MethodNames().Find(method);
  return name >= 0 && static_cast<size_t>(name) < byName_.size() && byName_[static_cast<size_t>(name)] != 0;
}

bool ClassTable::Call(Component& on, std::string_view method, const Argument& argument) const {
  return CallNumbered(on, MethodNames().Find(method), argument);
}

bool ClassTable::CallNumbered(Component& on, int name, const Argument& argument) const {
  seal();
  if (name < 0 || static_cast<size_t>(name) >= byName_.size()) return false;
  const std::vector<const Method*>& named = overloads_[byName_[static_cast<size_t>(name)]];
  if (named.empty()) return false;
  const Method* lenient = nullptr;
  for (const Method* m : named) {
    Method::Fit fit = m->Fits(argument);
    if (fit == Method::Fit::Yes) {
      m->Call(on, argument);
      return true;
    }
    if (fit == Method::Fit::Ignores) lenient = m;
  }
  if (lenient)
    lenient->Call(on, argument);
  else
    Log::Warning(this->name, ".", MethodNames().Text(name), " on ", on.object().Name(), " takes ", named[0]->Wants(),
                 ", but was sent ", argument.Kind());
  return true;
}

Argument::Argument(Object* object) : value_(Ref<Object>(object)) {}

std::string Argument::Kind() const {
  static const char* kinds[] = {"nothing",  "yes or no",       "a whole number", "a number",
                                "a text",   "a list of texts", "a 2D vector",    "a 3D vector",
                                "a colour", "an object",       "a component",    "a record"};
  return kinds[value_.index()];
}

#define PARAMETER_NAME(T, text)    \
  template <>                      \
  const char* ParameterName<T>() { \
    return text;                   \
  }
PARAMETER_NAME(bool, "yes or no")
PARAMETER_NAME(int32_t, "a whole number")
PARAMETER_NAME(float, "a number")
PARAMETER_NAME(std::string, "a text")
PARAMETER_NAME(std::vector<std::string>, "a list of texts")
PARAMETER_NAME(Vec2, "a 2D vector")
PARAMETER_NAME(Vec3, "a 3D vector")
PARAMETER_NAME(Color, "a colour")
PARAMETER_NAME(Ref<Object>, "an object")
