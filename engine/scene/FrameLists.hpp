#pragma once

#include "engine/scene/Behaviour.hpp"

#include <string_view>
#include <vector>

namespace engine {

// The enabled behaviours that override `onFrame` (or `onLateFrame`), in the order in which they are called.
class FrameList {
public:
  constexpr FrameList(std::uint32_t Behaviour::*place, std::int16_t ClassInfo::*rank) : place_(place), rank_(rank) {}

  void add(Behaviour& behaviour);
  void remove(Behaviour& behaviour);
  template <class Call> void run(Callback callback, Call call);
  void clear();

private:
  void settle();
  bool before(const Behaviour* a, const Behaviour* b) const;

  std::uint32_t Behaviour::*place_;
  std::int16_t ClassInfo::*rank_;
  std::vector<Behaviour*> live_;   // sorted; a removed behaviour is null until the next run
  std::vector<Behaviour*> added_;  // since the last run; a removed behaviour is null
  bool holes_ = false;
};

// Decides which behaviours get `onStart`, `onFrame` and `onLateFrame`, and in which order.
class FrameLists {
public:
  // Takes the lists of ApplicationSettings. A class that derives from a listed one has the same place.
  static void setOrder(const std::vector<std::string_view>& frameOrder, const std::vector<std::string_view>& lateOrder);
  static void add(Behaviour& behaviour);
  static void remove(Behaviour& behaviour);

  // Calls `onStart` of all behaviours that wait for it, or with `onlyCreatedNow` only of those created in this frame.
  static void runStarts(bool onlyCreatedNow);
  static void runFrames();
  static void runLateFrames();
  static void clear();

  static void sortNewestFirst(std::vector<Ref<Behaviour>>& behaviours);

private:
  static void start(Behaviour& behaviour);
  static void join(Behaviour& behaviour);

  static std::vector<Behaviour*> waiting_;  // for `onStart`; a removed behaviour is null
  static FrameList frames_;
  static FrameList lateFrames_;
};

// Logs the exception that left a callback.
void logCallbackFailure(const Behaviour& behaviour, Callback callback);
template <class Call> void callGuarded(Behaviour& behaviour, Callback callback, Call call) {
  if (!behaviour.overrides(callback)) return;
  try {
    call(behaviour);
  } catch (...) {
    logCallbackFailure(behaviour, callback);
  }
}

// Call `onPause`, `onFocus` and `onQuit` of all active behaviours, the newest first.
void tellPause(bool paused);
void tellFocus(bool focused);
void tellQuit();

}  // namespace engine
