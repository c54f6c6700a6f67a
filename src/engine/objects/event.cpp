#include "engine/objects/event.h"

#include "engine/objects/class_table.h"
#include "engine/objects/component.h"

Ref<Component> Event::receiverOf(const Binding& binding, const ClassTable& table) {
  for (Ref<Object> o = binding.target; o; o = binding.upward ? o->Parent() : nullptr)
    for (const Ref<Component>& c : o->Components())
      if (c->Class().Is(table)) return c;
  return {};
}

void Event::Call(const Argument& value) const {
  std::vector<Binding> bindings = bindings_;
  std::vector<std::function<void(const Argument&)>> functions = functions_;
  for (const Binding& b : bindings) {
    ClassTable* table = ClassTable::Find(b.className);
    Ref<Component> receiver = table ? receiverOf(b, *table) : nullptr;
    if (receiver) receiver->Class().Call(*receiver, b.method, b.constant.IsNone() ? value : b.constant);
  }
  for (const auto& function : functions) function(value);
}

void Event::Add(Ref<Object> target, std::string className, std::string method, Argument constant) {
  bindings_.push_back({target, false, std::move(className), std::move(method), std::move(constant)});
}
void Event::Clear() { functions_.clear(); }

static Argument constantOf(const Data& d, Reading& reading) {
  switch (d.kind) {
    case Data::Kind::Bool:
      return d.truth;
    case Data::Kind::Whole:
      return static_cast<int32_t>(d.whole);
    case Data::Kind::Number:
      return static_cast<float>(d.number);
    case Data::Kind::Text:
      return d.text;
    default:
      reading.Fail(d, "a constant: true, false, a number or a text");
      return {};
  }
}

void ValueOf<Event>::read(Event& event, const Data& data, Reading& reading) {
  static const char* form = "[object, \"Class.Method\"] or [object, \"Class.Method\", constant], or a list of these";
  if (!data.Is(Data::Kind::List)) return reading.Fail(data, form);
  event.bindings_.clear();
  std::vector<const Data*> calls;
  if (!data.items.empty() && data.items[0].Is(Data::Kind::Text))
    calls.push_back(&data);
  else
    for (const Data& call : data.items) calls.push_back(&call);
  event.bindings_.resize(calls.size());
  for (size_t i = 0; i < calls.size(); ++i) {
    const Data& call = *calls[i];
    if (!call.Is(Data::Kind::List) || call.items.size() < 2 || call.items.size() > 3 ||
        !call.items[1].Is(Data::Kind::Text)) {
      reading.Fail(call, form);
      continue;
    }
    Event::Binding& b = event.bindings_[i];
    size_t dot = call.items[1].text.find('.');
    b.className = call.items[1].text.substr(0, dot);
    b.method = dot == std::string::npos ? "" : call.items[1].text.substr(dot + 1);
    ClassTable* table = ClassTable::Find(b.className);
    if (!table || !table->HasMethod(b.method)) {
      reading.Fail(call.items[1], "\"Class.Method\" of a known class and method");
      continue;
    }
    if (call.items.size() == 3) b.constant = constantOf(call.items[2], reading);
    static const Data own = Data::Of(std::string("."));
    b.upward = call.items[0].Is(Data::Kind::Text) && call.items[0].text == "^";
    reading.WantObject(b.upward ? own : call.items[0], b.target);
  }
}

void ValueOf<Event>::adopt(Event& event, const Adoption& adoption) {
  for (Event::Binding& b : event.bindings_) adoption.Adopt(b.target);
}
