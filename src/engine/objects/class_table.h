#pragma once
#include <bit>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/base/log.h"
#include "engine/data/value.h"
#include "engine/objects/argument.h"
#include "engine/time/routine.h"

class Component;

// The steps a class can override. The engine calls only those that it does.
enum class Step : uint8_t { PhysicsStep, Frame, LateFrame, DrawGui, kCount };
// What a class can want to be told: touches on its element of the interface, and colliders that touch its own.
enum class Wants : uint8_t { Press, Drag, Contact, View };

// A method that messages, controls and data can call by name.
class Method {
 public:
  virtual ~Method() = default;
  enum class Fit { No, Ignores, Yes };  // Ignores: takes no parameter, so any argument will do
  virtual Fit Fits(const Argument& argument) const = 0;
  virtual void Call(Component& on, const Argument& argument) const = 0;
  virtual const char* Wants() const = 0;  // for the log: "a text"
};

// What is known of a component class: its name, the fields that data may set, the methods that can be called by name,
// its place in the order of a frame. Filled by DESCRIBE, once, with what its base has.
class ClassTable {
 public:
  ClassTable();
  ~ClassTable();

  std::string name;

  bool Is(const ClassTable& other) const;  // the same, or derived from it
  const ClassTable* Base() const { return base_; }
  const FieldEntry* FindField(std::string_view field) const;  // own and inherited
  const std::vector<const FieldEntry*>& AllFields() const;
  // Within a pass lower runs earlier; among equals the older component does. Inherited unless a class sets its own.
  int Order() const { return hasOrder_ || !base_ ? order_ : base_->Order(); }
  bool Overrides(Step step) const { return steps_ & (1 << static_cast<int>(step)); }
  bool Overrides(Wants what) const { return wants_ & (1 << static_cast<int>(what)); }

  // Calls the method of that name which fits the argument. False: there is none of that name. One that exists but does
  // not fit is logged and skipped, and counts as received.
  bool Call(Component& on, std::string_view method, const Argument& argument) const;
  bool CallNumbered(Component& on, int method, const Argument& argument) const;  // by its number in MethodNames()
  bool HasMethod(std::string_view method) const;

  const std::vector<Component*>& Live() const { return live_; }  // active ones, subclasses too, oldest first

  static ClassTable* Find(std::string_view className);
  static std::vector<ClassTable*> All();

 private:
  template <class T>
  friend class Describing;
  friend class World;
  friend class Object;
  friend void AddMethod(ClassTable&, const char*, std::unique_ptr<Method>);
  using Make = Component* (*)();
  struct MethodEntry {
    int name;  // interned
    std::unique_ptr<Method> method;
  };
  void seal() const;  // gathers what is inherited, at the first use

  ClassTable* base_ = nullptr;
  Make make_ = nullptr;  // none for abstract classes
  uint8_t steps_ = 0, wants_ = 0;
  int order_ = 0;
  bool hasOrder_ = false;
  FieldList fields_;
  std::vector<MethodEntry> methods_;
  mutable bool sealed_ = false;
  mutable std::vector<const FieldEntry*> allFields_;
  mutable std::vector<std::vector<const Method*>> overloads_ =
      decltype(overloads_)(1);            // of each name; the first is of none
  mutable std::vector<uint16_t> byName_;  // by interned name: the place among the overloads
  mutable std::vector<Component*> live_;  // active ones of this class and its subclasses, oldest first (World)
};

template <class T>
ClassTable& ClassOf() {
  static ClassTable table;
  return table;
}

// --- from an argument to a parameter
template <class P>
struct Parameter {
  using Plain = std::remove_cvref_t<P>;
  static constexpr bool isPlain = std::is_same_v<Plain, bool> || std::is_same_v<Plain, int32_t> ||
                                  std::is_same_v<Plain, float> || std::is_same_v<Plain, std::string> ||
                                  std::is_same_v<Plain, std::vector<std::string>> || std::is_same_v<Plain, Vec2> ||
                                  std::is_same_v<Plain, Vec3> || std::is_same_v<Plain, Color>;
  static bool Fits(const Argument& a) {
    if constexpr (std::is_same_v<Plain, float>)
      return a.If<float>() || a.If<int32_t>();
    else if constexpr (isPlain)
      return a.If<Plain>();
    else
      return a.IfRecord<Plain>();
  }
  static decltype(auto) Get(const Argument& a) {
    if constexpr (std::is_same_v<Plain, float>)
      return a.If<float>() ? *a.If<float>() : static_cast<float>(*a.If<int32_t>());
    else if constexpr (isPlain)
      return *a.If<Plain>();
    else
      return *a.IfRecord<Plain>();
  }
};
template <class T>
struct Parameter<Ref<T>> {  // no argument is taken as "none"
  static bool Fits(const Argument& a) {
    if (a.IsNone()) return true;
    if constexpr (std::is_same_v<T, Object>)
      return a.If<Ref<Object>>();
    else
      return a.If<Ref<Component>>() && (!*a.If<Ref<Component>>() || dynamic_cast<T*>(a.If<Ref<Component>>()->get()));
  }
  static Ref<T> Get(const Argument& a) {
    if (a.IsNone()) return {};
    if constexpr (std::is_same_v<T, Object>)
      return *a.If<Ref<Object>>();
    else
      return As<T>(*a.If<Ref<Component>>());
  }
};
template <class T>
struct Parameter<const Ref<T>&> : Parameter<Ref<T>> {};
template <class P>
const char* ParameterName() {
  return "another kind of record or component";
}
#define PARAMETER_NAME(...) \
  template <>               \
  const char* ParameterName<__VA_ARGS__>();
PARAMETER_NAME(bool)
PARAMETER_NAME(int32_t)
PARAMETER_NAME(float)
PARAMETER_NAME(std::string)
PARAMETER_NAME(std::vector<std::string>)
PARAMETER_NAME(Vec2)
PARAMETER_NAME(Vec3)
PARAMETER_NAME(Color)
PARAMETER_NAME(Ref<Object>)
#undef PARAMETER_NAME

void RegisterClass(ClassTable& table);
void AddMethod(ClassTable& table, const char* name, std::unique_ptr<Method> method);
void StartRoutine(Component& on, Routine routine);  // a method that is a timed step is begun by its call

template <class T, class Pointer, class R, class... P>
class MethodOf final : public Method {
 public:
  static_assert(sizeof...(P) <= 1, "a message carries at most one argument");
  explicit MethodOf(Pointer pointer) : pointer_(pointer) {}
  Fit Fits(const Argument& a) const override {
    if constexpr (sizeof...(P) == 0)
      return a.IsNone() ? Fit::Yes : Fit::Ignores;
    else
      return (Parameter<P>::Fits(a) && ...) ? Fit::Yes : Fit::No;
  }
  void Call(Component& on, const Argument& a) const override {
    T& self = static_cast<T&>(on);
    if constexpr (std::is_same_v<R, Routine>)
      StartRoutine(on, (self.*pointer_)(Parameter<P>::Get(a)...));
    else
      (self.*pointer_)(Parameter<P>::Get(a)...);
  }
  const char* Wants() const override {
    if constexpr (sizeof...(P) == 0)
      return "nothing";
    else
      return (ParameterName<std::remove_cvref_t<P>>(), ...);
  }

 private:
  Pointer pointer_;
};

template <class... P>
struct Taking {  // picks one of several methods of one name: by what it takes
  template <class R, class C>
  static auto pick(R (C::*method)(P...)) {
    return method;
  }
};

template <class F, class T>
size_t OffsetOf(F T::*member) {
  return static_cast<size_t>(std::bit_cast<ptrdiff_t>(member));
}

// Fills the table of class T. Used through the macros below.
template <class T>
class Describing {
 public:
  using Self = T;
  ClassTable& table = ClassOf<T>();

  template <class F, class C>
  void field(const char* name, F C::*member) {
    table.fields_.Add(name, OffsetOf(static_cast<F T::*>(member)), KindOf<F>());
  }
  template <class R, class C, class... P>
  void method(const char* name, R (C::*method)(P...)) {
    add(name, std::make_unique<MethodOf<C, R (C::*)(P...), R, P...>>(method));
  }
  template <class R, class C, class... P>
  void method(const char* name, R (C::*method)(P...) const) {
    add(name, std::make_unique<MethodOf<C, R (C::*)(P...) const, R, P...>>(method));
  }
  void order(int order) {
    table.order_ = order;
    table.hasOrder_ = true;
  }

  template <class Base>
  static bool Register(const char* name, void (*describe)(Describing&)) {
    ClassTable& table = ClassOf<T>();
    table.name = name;
    if constexpr (!std::is_same_v<Base, Component>) table.base_ = &ClassOf<Base>();
    if constexpr (std::is_default_constructible_v<T>) table.make_ = []() -> Component* { return new T; };
    auto takes = [&](Step step, bool overridden) { table.steps_ |= overridden << static_cast<int>(step); };
    takes(Step::PhysicsStep, isOverridden(&T::physicsStep));
    takes(Step::Frame, isOverridden(&T::frame));
    takes(Step::LateFrame, isOverridden(&T::lateFrame));
    takes(Step::DrawGui, isOverridden(&T::drawGui));
    auto wants = [&](Wants what, bool overridden) { table.wants_ |= overridden << static_cast<int>(what); };
    wants(Wants::Press,
          isOverridden(&T::pointerPressed) || isOverridden(&T::pointerReleased) || isOverridden(&T::pointerClicked));
    wants(Wants::Drag, isOverridden(&T::pointerDragged));
    wants(Wants::View, isOverridden(&T::seen) || isOverridden(&T::unseen));
    wants(Wants::Contact, isOverridden(&T::touchBegan) || isOverridden(&T::touching) || isOverridden(&T::touchEnded));
    RegisterClass(table);
    Describing describing;
    describe(describing);
    return true;
  }

 private:
  void add(const char* name, std::unique_ptr<Method> method) { AddMethod(table, name, std::move(method)); }
  template <class C, class... P>
  static constexpr bool isOverridden(void (C::*)(P...)) {
    return !std::is_same_v<C, Component>;
  }
};

template <class T>
class DescribingRecord {
 public:
  using Self = T;
  template <class F, class C>
  void field(const char* name, F C::*member) {
    FieldsOf<T>().Add(name, OffsetOf(static_cast<F T::*>(member)), KindOf<F>());
  }
  static bool Register(const char* name, void (*describe)(DescribingRecord&)) {
    FieldsOf<T>().record = name;
    DescribingRecord describing;
    describe(describing);
    return true;
  }
};

// Apply MACRO to each of up to some 250 names.
#define EACH_PARENS ()
#define EACH_EXPAND(...) EACH_EXPAND3(EACH_EXPAND3(EACH_EXPAND3(EACH_EXPAND3(__VA_ARGS__))))
#define EACH_EXPAND3(...) EACH_EXPAND2(EACH_EXPAND2(EACH_EXPAND2(EACH_EXPAND2(__VA_ARGS__))))
#define EACH_EXPAND2(...) EACH_EXPAND1(EACH_EXPAND1(EACH_EXPAND1(EACH_EXPAND1(__VA_ARGS__))))
#define EACH_EXPAND1(...) EACH_EXPAND0(EACH_EXPAND0(EACH_EXPAND0(EACH_EXPAND0(__VA_ARGS__))))
#define EACH_EXPAND0(...) __VA_ARGS__
#define EACH(MACRO, ...) __VA_OPT__(EACH_EXPAND(EACH_ONE(MACRO, __VA_ARGS__)))
#define EACH_ONE(MACRO, first, ...) MACRO(first) __VA_OPT__(EACH_AGAIN EACH_PARENS(MACRO, __VA_ARGS__))
#define EACH_AGAIN() EACH_ONE

#define DESCRIBE_SELF std::remove_reference_t<decltype(describing)>::Self
#define DESCRIBE_FIELD(name) describing.field(#name, &DESCRIBE_SELF::name);
#define DESCRIBE_METHOD(name) describing.method(#name, &DESCRIBE_SELF::name);

// In a class's source file, once:
//   DESCRIBE(TeleportOnPress, Component) {
//     FIELDS(SceneTarget, DoorKey, TravelTime)
//     METHODS(Select)
//     METHOD(Dead, bool) METHOD(Dead)    // methods that share a name: one line each, with what they take
//     ORDER(10)
//   }
#define DESCRIBE(T, Base)                                                                                     \
  static void describe##T(Describing<T>& describing);                                                         \
  [[maybe_unused]] static const bool described##T = Describing<T>::template Register<Base>(#T, &describe##T); \
  static void describe##T([[maybe_unused]] Describing<T>& describing)
#define FIELDS(...) EACH(DESCRIBE_FIELD, __VA_ARGS__)
#define METHODS(...) EACH(DESCRIBE_METHOD, __VA_ARGS__)
#define METHOD(name, ...) describing.method(#name, Taking<__VA_ARGS__>::pick(&DESCRIBE_SELF::name));
#define ORDER(n) describing.order(n);

// A plain struct that can be the value of a field:  RECORD(DropItem) { FIELDS(Item, Min, Max, Rate) }
#define RECORD(T)                                                                                    \
  static void describe##T(DescribingRecord<T>& describing);                                          \
  [[maybe_unused]] static const bool described##T = DescribingRecord<T>::Register(#T, &describe##T); \
  static void describe##T([[maybe_unused]] DescribingRecord<T>& describing)

// The names of an enumeration as data writes them:  ENUM(GameLanguage, TH, EN)
// FLAGS the same for sets: "Chop|Dig".
#define DESCRIBE_NAME(n) {#n, static_cast<int64_t>(Named::n)},
#define DESCRIBE_ENUM(T, isFlags, ...)                                     \
  [[maybe_unused]] static const bool named##T = [] {                       \
    using Named = T;                                                       \
    NamesOf<T>() = EnumNames{{EACH(DESCRIBE_NAME, __VA_ARGS__)}, isFlags}; \
    return true;                                                           \
  }();
#define ENUM(T, ...) DESCRIBE_ENUM(T, false, __VA_ARGS__)
#define FLAGS(T, ...) DESCRIBE_ENUM(T, true, __VA_ARGS__)
