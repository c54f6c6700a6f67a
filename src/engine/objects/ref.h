#pragma once
#include <cstddef>
#include <cstdint>
#include <functional>
#include <type_traits>

// What a Ref can point to: objects and their components. Each holds a slot in one table for as long as it lives.
class Referable {
 public:
  Referable(const Referable&) = delete;
  Referable& operator=(const Referable&) = delete;

 protected:
  Referable();
  virtual ~Referable();

 private:
  friend class AnyRef;
  struct Slot {
    Referable* target;
    uint32_t generation;
  };
  static inline Slot none{};          // entry 0 stays empty: what default references ask
  static inline Slot* slots = &none;  // grows
  static void grow(size_t room);
  uint32_t slot_;
};

// A reference whose class isn't told. Reads as none once its target is gone.
class AnyRef {
 public:
  AnyRef() = default;
  explicit AnyRef(const Referable* target) {
    if (!target) return;
    slot_ = target->slot_;
    generation_ = Referable::slots[slot_].generation;
  }
  Referable* Target() const {
    const Referable::Slot& slot = Referable::slots[slot_];
    return slot.generation == generation_ ? slot.target : nullptr;
  }
  explicit operator bool() const { return Target() != nullptr; }
  size_t Hash() const { return slot_ ^ (static_cast<size_t>(generation_) << 32); }

 private:
  uint32_t slot_ = 0, generation_ = 0;
};

// The only way to keep an object or a component. It reads as none once its target is gone, wherever it is held.
// The target's class need only be declared.
template <class T>
class Ref : public AnyRef {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* target) : AnyRef(target) {}
  Ref(T& target) : AnyRef(&target) {}
  template <class U, class = std::enable_if_t<!std::is_same_v<U, T> && std::is_convertible_v<U*, T*>>>
  Ref(const Ref<U>& other) : AnyRef(other) {}

  T* get() const { return static_cast<T*>(Target()); }
  T* operator->() const { return get(); }
  T& operator*() const { return *get(); }

  // Two references are equal when they point to the same living thing, or both to none.
  template <class U>
  bool operator==(const Ref<U>& other) const {
    return Target() == other.Target();
  }
  bool operator==(const Referable* other) const { return Target() == other; }
  bool operator==(std::nullptr_t) const { return !Target(); }
};
template <class T>
struct std::hash<Ref<T>> {
  size_t operator()(const Ref<T>& ref) const { return ref.Hash(); }
};

// The same thing seen as another class, or none if it isn't one. Both classes must be known here.
template <class To, class From>
Ref<To> As(const Ref<From>& from) {
  return Ref<To>(dynamic_cast<To*>(from.get()));
}
