#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/data/data.h"
#include "engine/data/value.h"

// Builds objects from what a data file says. In the description of an object lower-case keys are its own (name, from,
// with, tag, layer, at, on, turn, scale, hidden, lasting, children, change); every other key names a component and sets
// its fields. A second component of a class is written "Sprite#2"; null takes one away that came with `from`; "off":
// true switches it off. `with` names templates whose descriptions count as if they were written in its place.
class TreeReader : public Reading {
 public:
  explicit TreeReader(std::string file) : file_(std::move(file)) {}

  const std::string& File() const { return file_; }
  std::unique_ptr<Object> Read(const Data& description, bool isTemplate);
  void Fill(Object& object, const Data& description);
  void Resolve(const std::vector<Object*>& tops);  // once the whole tree stands

  void BadFrom(const Data& from);
  void Fail(const Data& at, const std::string& expected) override;
  void WantObject(const Data& name, AnyRef& into) override;
  void WantComponent(const Data& name, const ClassTable& kind, AnyRef& into) override;

 private:
  struct Want {
    const Data* name;
    const ClassTable* kind;  // none: an object
    AnyRef* into;
    Object* holder;
    std::string field;
    bool isBorrowed;
  };
  struct Standing {
    const Data* where;
    Object* object;
  };
  void readStanding(Object& object, const Data& value);
  void standOnFloors(const std::vector<Object*>& tops);
  void fillOwn(Object& object, const std::string& key, const Data& value);
  void fillWith(Object& object, const Data& path);
  void fillComponent(Object& object, const std::string& key, const Data& value);
  void want(const Data& name, const ClassTable* kind, AnyRef& into);
  Object* find(const Want& want, const std::vector<Object*>& tops) const;
  void mistake(const Data& at, const std::string& what);

  std::string file_, field_;
  Object* object_ = nullptr;
  bool isBorrowed_ = false;  // what is read now belongs to a template taken in by "with"
  std::vector<Want> wants_;
  std::vector<Standing> standing_;
};
