#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/data/value.h"
#include "engine/objects/argument.h"

// What a control does when it is used: named methods of components, set in data, and functions, added by code.
// In data one call is [object, "Class.Method"] or [object, "Class.Method", constant]; an event is a list of calls. The
// object is named as in any reference; "." is the control's own object, "^" the nearest one above it that has the
// class. Without a constant the control's value is passed.
class Event {
 public:
  void Call(const Argument& value = {}) const;  // in order; calls may change this very event
  void Add(std::function<void(const Argument&)> function) { functions_.push_back(std::move(function)); }
  void Add(Ref<Object> target, std::string className, std::string method, Argument constant = {});
  void Clear();  // what code has added
  bool IsEmpty() const { return bindings_.empty() && functions_.empty(); }

 private:
  friend struct ValueOf<Event>;
  struct Binding {
    Ref<Object> target;
    bool upward = false;  // the target is where to begin looking
    std::string className, method;
    Argument constant;
  };
  static Ref<Component> receiverOf(const Binding& binding, const ClassTable& table);

  std::vector<Binding> bindings_;
  std::vector<std::function<void(const Argument&)>> functions_;
};
template <>
struct ValueOf<Event> {
  static void read(Event& event, const Data& data, Reading& reading);
  static void adopt(Event& event, const Adoption& adoption);
};
