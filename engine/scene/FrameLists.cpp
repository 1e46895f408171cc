/*
 * Decides which behaviours get onStart, onFrame and onLateFrame, and in which order. An enabled
 * behaviour first waits in `waiting_`; `runStarts` calls its onStart and then joins it to the
 * frame lists whose callbacks it overrides. Each behaviour stores its own positions, counted from
 * 1, so that it can be removed without a search. Removal leaves a null entry, because a loop may
 * be walking over the list; the gaps are closed later and the positions renumbered. Pause, focus
 * and quit go to a fresh list instead, newest first.
 */
#include "engine/scene/FrameLists.hpp"

#include "engine/base/Log.hpp"
#include "engine/scene/Scenes.hpp"
#include "engine/time/Time.hpp"

#include <algorithm>
#include <stdexcept>
#include <string>
#include <utility>

namespace engine {

namespace {

// Marks a place that refers to `added_` instead of `live_`. The third entry is 0x80000003 in
// `added_` and 3 in `live_`.
constexpr std::uint32_t inAdded = 0x80000000u;

// Names before the "…" get negative ranks, those after it positive ones, and all other classes 0.
// The list A, …, B gives A the rank -1 and B the rank 1. Without a "…" every named class runs
// before the unnamed ones.
void setRanks(std::int16_t ClassInfo::*rank, const std::vector<std::string_view>& names) {
  const auto gap = std::find(names.begin(), names.end(), "…");
  const auto number = static_cast<int>(gap - names.begin());
  std::vector<std::pair<const ClassInfo*, std::int16_t>> ranks;
  for (int i = 0; i < static_cast<int>(names.size()); ++i) {
    if (i == number) continue;
    const ClassInfo* info = ClassInfo::find(names[i]);
    if (!info) throw std::logic_error("the frame order names an unknown class: " + std::string(names[i]));
    ranks.emplace_back(info, static_cast<std::int16_t>(i - number));
  }
  for (ClassInfo* info = ClassInfo::first(); info; info = info->next) {
    info->*rank = 0;
    // Goes from the class up through its bases, so the nearest named one decides. No named class
    // has rank 0, which can therefore mean that nothing has been found yet.
    for (const ClassInfo* base = info; base; base = base->base)
      for (const auto& [named, value] : ranks)
        if (named == base && info->*rank == 0) info->*rank = value;
  }
}

std::vector<Ref<Behaviour>> newestFirst(Callback callback) {
  std::vector<Ref<Behaviour>> found;
  for (const auto& behaviour : Scenes::findAll<Behaviour>())
    if (behaviour->overrides(callback)) found.push_back(behaviour);
  FrameLists::sortNewestFirst(found);
  return found;
}

// The list is complete before the first call, so each entry is tested again: an earlier callback
// may have deactivated its object.
template <class Call> void tellAll(Callback callback, Call call) {
  for (const auto& behaviour : newestFirst(callback))
    if (behaviour && behaviour->object().activeInHierarchy()) callGuarded(*behaviour, callback, call);
}

constexpr std::string_view callbackNames[] = {
#define ENGINE_CALLBACK_TEXT(name) #name,
    ENGINE_CALLBACKS(ENGINE_CALLBACK_TEXT)
#undef ENGINE_CALLBACK_TEXT
};

}  // namespace

bool FrameList::before(const Behaviour* a, const Behaviour* b) const {
  const int rankA = a->classInfo().*rank_, rankB = b->classInfo().*rank_;
  return rankA != rankB ? rankA < rankB : a->sequence_ < b->sequence_;
}

void FrameList::add(Behaviour& behaviour) {
  // A behaviour that is already in the list keeps its place, so joining twice does no harm.
  if (behaviour.*place_ != 0) return;
  added_.push_back(&behaviour);
  behaviour.*place_ = static_cast<std::uint32_t>(added_.size()) | inAdded;
}

void FrameList::remove(Behaviour& behaviour) {
  const std::uint32_t place = std::exchange(behaviour.*place_, 0u);
  if (place == 0) return;
  if (place & inAdded) {
    // Needs no `holes_`, since `settle` always runs its course while `added_` has entries.
    added_[(place & ~inAdded) - 1] = nullptr;
  } else {
    live_[place - 1] = nullptr;
    holes_ = true;
  }
}

// Removes the null entries and merges in the new behaviours.
void FrameList::settle() {
  if (!holes_ && added_.empty()) return;
  const auto ordered = [this](const Behaviour* a, const Behaviour* b) { return before(a, b); };
  std::erase(live_, nullptr);
  std::erase(added_, nullptr);
  // Behaviours of equal rank that were added in the order of creation are sorted already.
  if (!std::is_sorted(added_.begin(), added_.end(), ordered)) std::sort(added_.begin(), added_.end(), ordered);
  // Merges from the back, so that no second list is needed.
  std::size_t old = live_.size(), fresh = added_.size();
  live_.resize(old + fresh);
  // Writes the later of the two last entries to the end each time. With 1, 4 in `live_` and 2, 3
  // in `added_`, it places 4, 3, 2 and stops; the 1 is already where it belongs.
  for (std::size_t to = live_.size(); fresh > 0; --to)
    live_[to - 1] = old > 0 && before(added_[fresh - 1], live_[old - 1]) ? live_[--old] : added_[--fresh];
  added_.clear();
  holes_ = false;
  for (std::size_t i = 0; i < live_.size(); ++i) live_[i]->*place_ = static_cast<std::uint32_t>(i + 1);
}

template <class Call> void FrameList::run(Callback callback, Call call) {
  settle();
  // A callback may set entries to null, but never changes the length of the list.
  Behaviour* const* next = live_.data();
  Behaviour* const* const end = next + live_.size();
  Behaviour* running = nullptr;
  // The inner loop runs under a single `try`. After an exception the outer loop enters it again,
  // and since `next` has already moved on, the failed behaviour is not called twice. Behaviours
  // added meanwhile wait in `added_` until the next run.
  while (next != end) {
    try {
      while (next != end) {
        running = *next++;
        if (running) call(*running);
      }
    } catch (...) {
      logCallbackFailure(*running, callback);
    }
  }
}

void FrameList::clear() {
  live_.clear();
  added_.clear();
  holes_ = false;
}

constinit std::vector<Behaviour*> FrameLists::waiting_;
constinit FrameList FrameLists::frames_(&Behaviour::frameIndex_, &ClassInfo::frameRank);
constinit FrameList FrameLists::lateFrames_(&Behaviour::lateIndex_, &ClassInfo::lateRank);

void FrameLists::setOrder(
    const std::vector<std::string_view>& frameOrder, const std::vector<std::string_view>& lateOrder) {
  setRanks(&ClassInfo::frameRank, frameOrder);
  setRanks(&ClassInfo::lateRank, lateOrder);
}

// A behaviour that was started earlier and is enabled again skips the waiting list, so onStart
// runs only once.
void FrameLists::add(Behaviour& behaviour) {
  if (behaviour.started_) return join(behaviour);
  waiting_.push_back(&behaviour);
  behaviour.startIndex_ = static_cast<std::uint32_t>(waiting_.size());
}

void FrameLists::remove(Behaviour& behaviour) {
  if (behaviour.startIndex_ != 0) waiting_[std::exchange(behaviour.startIndex_, 0u) - 1] = nullptr;
  frames_.remove(behaviour);
  lateFrames_.remove(behaviour);
}

void FrameLists::join(Behaviour& behaviour) {
  if (behaviour.overrides(Callback::onFrame)) frames_.add(behaviour);
  if (behaviour.overrides(Callback::onLateFrame)) lateFrames_.add(behaviour);
}

void FrameLists::start(Behaviour& behaviour) {
  behaviour.startIndex_ = 0;
  behaviour.started_ = true;
  callGuarded(behaviour, Callback::onStart, [](Behaviour& b) { b.onStart(); });
  // Tested after onStart, which may have disabled the behaviour.
  if (behaviour.enableCalled_) join(behaviour);
}

void FrameLists::runStarts(bool onlyCreatedNow) {
  // The list grows while this loop runs: a behaviour that an `onStart` activates is started here, too.
  for (std::size_t i = 0; i < waiting_.size(); ++i) {
    Behaviour* behaviour = waiting_[i];
    // Those created in an earlier frame stay in the list for a call without `onlyCreatedNow`.
    if (!behaviour || (onlyCreatedNow && behaviour->createdInFrame_ != Time::frameCount())) continue;
    waiting_[i] = nullptr;
    start(*behaviour);
  }
  // Entries move only after the loop, because `remove` finds them by `startIndex_` while the
  // callbacks run.
  std::erase(waiting_, nullptr);
  for (std::size_t i = 0; i < waiting_.size(); ++i) waiting_[i]->startIndex_ = static_cast<std::uint32_t>(i + 1);
}

void FrameLists::runFrames() {
  frames_.run(Callback::onFrame, [](Behaviour& behaviour) { behaviour.onFrame(); });
}

void FrameLists::runLateFrames() {
  lateFrames_.run(Callback::onLateFrame, [](Behaviour& behaviour) { behaviour.onLateFrame(); });
}

void FrameLists::clear() {
  waiting_.clear();
  frames_.clear();
  lateFrames_.clear();
}

// No entry may be null, since the comparison reads both behaviours.
void FrameLists::sortNewestFirst(std::vector<Ref<Behaviour>>& behaviours) {
  std::sort(
      behaviours.begin(), behaviours.end(), [](const auto& a, const auto& b) { return a->sequence_ > b->sequence_; });
}

// Must be called while the exception is being handled. The text has the form RigidBody.onFrame of
// "name".
void logCallbackFailure(const Behaviour& behaviour, Callback callback) {
  logCurrentException(std::string(behaviour.classInfo().name) + "." +
                      std::string(callbackNames[static_cast<int>(callback)]) + " of \"" + behaviour.name() + "\"");
}

void tellPause(bool paused) {
  tellAll(Callback::onPause, [paused](Behaviour& behaviour) { behaviour.onPause(paused); });
}
void tellFocus(bool focused) {
  tellAll(Callback::onFocus, [focused](Behaviour& behaviour) { behaviour.onFocus(focused); });
}
void tellQuit() {
  tellAll(Callback::onQuit, [](Behaviour& behaviour) { behaviour.onQuit(); });
}

}  // namespace engine
