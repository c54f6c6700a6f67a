#pragma once
#include <coroutine>
#include <cstdint>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <type_traits>
#include <utility>

// A timed step of the game: a function that waits and goes on.
//
//   Routine Door::opening(Ref<Object> guest) {     // parameters by value
//     co_await Seconds(0.3f);
//     if (!guest) co_return;                       // anything may be gone after a wait
//     co_await Until([&] { return IsOpen; });
//   }
//   ...  Run(opening(guest));
//
// It runs at once up to its first wait. Task<T> is the same with a result, for other routines to await.

template <class T = void>
class Task;
using Routine = Task<void>;

namespace RoutineDetail {
enum class Wait : uint8_t { None, Frame, Seconds, RealSeconds, Condition, FrameEnd };

// One chain of routines that await each other, as the scheduler sees it.
struct Chain {
  std::coroutine_handle<> innermost;
  Wait wait = Wait::None;
  double until = 0;
  bool (*condition)(void*) = nullptr;
  void* conditionData = nullptr;
  bool ended = false;
};

struct PromiseBase {
  Chain* chain = nullptr;
  std::coroutine_handle<> outer;  // who awaits this one
  std::exception_ptr error;
  std::suspend_always initial_suspend() noexcept { return {}; }
  struct Final {
    bool await_ready() noexcept { return false; }
    template <class P>
    std::coroutine_handle<> await_suspend(std::coroutine_handle<P> self) noexcept {
      PromiseBase& p = self.promise();
      if (p.chain) {
        p.chain->innermost = p.outer;
        if (!p.outer) p.chain->ended = true;
      }
      return p.outer ? p.outer : std::noop_coroutine();
    }
    void await_resume() noexcept {}
  };
  Final final_suspend() noexcept { return {}; }
  void unhandled_exception() { error = std::current_exception(); }
};
template <class T>
struct Promise : PromiseBase {
  std::optional<T> value;
  Task<T> get_return_object();
  void return_value(T v) { value = std::move(v); }
};
template <>
struct Promise<void> : PromiseBase {
  Task<void> get_return_object();
  void return_void() {}
};
double ScaledNow();
double RealNow();
}  // namespace RoutineDetail

template <class T>
class [[nodiscard("a routine does nothing until it is run or awaited")]] Task {
 public:
  using promise_type = RoutineDetail::Promise<T>;
  using Handle = std::coroutine_handle<promise_type>;

  Task() = default;
  explicit Task(Handle handle) : handle_(handle) {}
  Task(Task && other) noexcept : handle_(std::exchange(other.handle_, {})) {}
  Task& operator=(Task&& other) noexcept {
    std::swap(handle_, other.handle_);
    return *this;
  }
  ~Task() {
    if (handle_) handle_.destroy();
  }
  Handle handle() const { return handle_; }

  // Awaited by another routine: it runs at once, in the same chain.
  bool await_ready() const { return !handle_ || handle_.done(); }
  template <class P>
  std::coroutine_handle<> await_suspend(std::coroutine_handle<P> outer) {
    handle_.promise().outer = outer;
    handle_.promise().chain = outer.promise().chain;
    if (handle_.promise().chain) handle_.promise().chain->innermost = handle_;
    return handle_;
  }
  T await_resume() {
    if (handle_ && handle_.promise().error) std::rethrow_exception(handle_.promise().error);
    if constexpr (!std::is_void_v<T>) return std::move(*handle_.promise().value);
  }

 private:
  Handle handle_;
};
template <class T>
Task<T> RoutineDetail::Promise<T>::get_return_object() {
  return Task<T>(std::coroutine_handle<Promise>::from_promise(*this));
}
inline Task<void> RoutineDetail::Promise<void>::get_return_object() {
  return Task<void>(std::coroutine_handle<Promise>::from_promise(*this));
}

// --- what a routine can wait for
struct WaitFor {
  RoutineDetail::Wait wait;
  float seconds = 0;
  bool await_ready() const { return false; }
  template <class P>
  void await_suspend(std::coroutine_handle<P> self) const {
    RoutineDetail::Chain& chain = *self.promise().chain;
    chain.wait = wait;
    if (wait == RoutineDetail::Wait::Seconds) chain.until = RoutineDetail::ScaledNow() + seconds;
    if (wait == RoutineDetail::Wait::RealSeconds) chain.until = RoutineDetail::RealNow() + seconds;
  }
  void await_resume() const {}
};
inline WaitFor NextFrame() { return {RoutineDetail::Wait::Frame}; }
inline WaitFor EndOfFrame() { return {RoutineDetail::Wait::FrameEnd}; }  // after drawing
inline WaitFor Seconds(float seconds) {
  return {RoutineDetail::Wait::Seconds, seconds};
}  // 0 still waits for the next frame
inline WaitFor RealSeconds(float seconds) { return {RoutineDetail::Wait::RealSeconds, seconds}; }

template <class F>
struct WaitUntil {
  F condition;
  bool await_ready() { return condition(); }
  template <class P>
  void await_suspend(std::coroutine_handle<P> self) {
    RoutineDetail::Chain& chain = *self.promise().chain;
    chain.wait = RoutineDetail::Wait::Condition;
    chain.condition = [](void* data) { return static_cast<bool>((*static_cast<F*>(data))()); };
    chain.conditionData = &condition;
  }
  void await_resume() {}
};
// Tested now, then once a frame. Capture by reference or `this`, never by value: GCC 12 destroys twice what a lambda
// inside a co_await expression holds.
template <class F>
WaitUntil<F> Until(F condition) {
  static_assert(std::is_trivially_destructible_v<F>, "capture by reference: see above");
  return {condition};
}

// An answer that comes later, from the web or an account: the giver keeps a copy and sets it, routines await it.
template <class T>
class Answer {
 public:
  void Set(T value) const {
    if (!state_->has_value()) *state_ = std::move(value);
  }
  bool IsThere() const { return state_->has_value(); }
  const T& Value() const { return **state_; }

  bool await_ready() const { return IsThere(); }
  template <class P>
  void await_suspend(std::coroutine_handle<P> self) const {
    RoutineDetail::Chain& chain = *self.promise().chain;
    chain.wait = RoutineDetail::Wait::Condition;
    chain.condition = [](void* data) { return static_cast<std::optional<T>*>(data)->has_value(); };
    chain.conditionData = state_.get();
  }
  T await_resume() const { return **state_; }

 private:
  std::shared_ptr<std::optional<T>> state_ = std::make_shared<std::optional<T>>();
};

// A routine that was begun; it can be asked and stopped. Letting go of it changes nothing.
class Running {
 public:
  bool IsRunning() const;
  void Stop();

 private:
  friend class Scheduler;
  uint64_t id_ = 0;
};

// Begins a routine that belongs to no object and outlives scenes: what must go on when its starter vanishes.
Running RunLasting(Routine routine);
