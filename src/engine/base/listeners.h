#pragma once
#include <functional>
#include <map>

// Functions that want to hear of something. They may come and go while they are told.
template <class... Told>
class Listeners {
 public:
  using Listener = std::function<void(Told...)>;

  int Add(Listener listener) {
    all_[++last_] = std::move(listener);
    return last_;
  }
  void Remove(int id) { all_.erase(id); }
  void Tell(Told... what) const {
    const auto now = all_;
    for (const auto& [id, listener] : now)
      if (all_.contains(id)) listener(what...);
  }

 private:
  std::map<int, Listener> all_;
  int last_ = 0;
};
