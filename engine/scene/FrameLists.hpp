#pragma once

#include "engine/scene/Behaviour.hpp"

#include <string_view>
#include <vector>

namespace engine {

// The live behaviours that have a per-frame (or late) callback, side by side in the order in which they are called.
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
  std::vector<Behaviour*> live_;   // sorted; those that left are none until the next run
  std::vector<Behaviour*> added_;  // since the last run
  bool holes_ = false;
};

// Which behaviours the frame calls.
class FrameLists {
public:
  // The lists of ApplicationSettings; a class that derives from a named one goes with it.
  static void setOrder(const std::vector<std::string_view>& frameOrder, const std::vector<std::string_view>& lateOrder);
  static void add(Behaviour& behaviour);
  static void remove(Behaviour& behaviour);

  // First-frame callbacks; later in the frame only for those that were created in it.
  static void runStarts(bool onlyCreatedNow);
  static void runFrames();
  static void runLateFrames();
  static void clear();

  static void sortNewestFirst(std::vector<Ref<Behaviour>>& behaviours);

private:
  static void start(Behaviour& behaviour);
  static void join(Behaviour& behaviour);

  static std::vector<Behaviour*> waiting_;  // for their first frame; none where one has left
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

// Pause, focus and quit: newest behaviour first.
void tellPause(bool paused);
void tellFocus(bool focused);
void tellQuit();

}  // namespace engine
