#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>
#include <vector>

#include "engine/base/color.h"
#include "engine/base/vec.h"
#include "engine/objects/ref.h"

class Object;
class Component;

// What a message carries: nothing, one plain value, an object, a component, or any record by reference, into which the
// receivers may write. Only lives as long as the call.
class Argument {
 public:
  Argument() = default;
  Argument(bool value) : value_(value) {}
  Argument(int32_t value) : value_(value) {}
  Argument(float value) : value_(value) {}
  Argument(const char* text) : value_(std::string(text)) {}
  Argument(std::string_view text) : value_(std::string(text)) {}
  Argument(std::string text) : value_(std::move(text)) {}
  Argument(std::vector<std::string> texts) : value_(std::move(texts)) {}
  Argument(Vec2 value) : value_(value) {}
  Argument(Vec3 value) : value_(value) {}
  Argument(Color value) : value_(value) {}
  template <class T>
  Argument(const Ref<T>& ref) {
    if constexpr (std::is_same_v<T, Object>)
      value_ = ref;
    else
      value_ = Ref<Component>(ref);
  }
  Argument(Object* object);
  Argument(Object& object) : Argument(&object) {}

  // A record by reference: Argument::Record(hit). Receivers take `Hit&` or `const Hit&`.
  template <class R>
  static Argument Record(R& record) {
    Argument a;
    a.value_ = RecordRef{const_cast<std::remove_const_t<R>*>(&record), typeMark<std::remove_const_t<R>>()};
    return a;
  }

  bool IsNone() const { return std::holds_alternative<std::monostate>(value_); }
  template <class T>
  const T* If() const {
    return std::get_if<T>(&value_);
  }
  template <class R>
  R* IfRecord() const {
    const RecordRef* r = std::get_if<RecordRef>(&value_);
    return r && r->type == typeMark<R>() ? static_cast<R*>(r->record) : nullptr;
  }
  std::string Kind() const;  // for the log: "a text", "a whole number", ...

 private:
  struct RecordRef {
    void* record;
    const void* type;
  };
  template <class R>
  static const void* typeMark() {
    static const char mark = 0;
    return &mark;
  }
  std::variant<std::monostate, bool, int32_t, float, std::string, std::vector<std::string>, Vec2, Vec3, Color,
               Ref<Object>, Ref<Component>, RecordRef>
      value_;
};
