/*
 * Drives animation once a frame from three lists of registered players, one list for each kind.
 * run() first closes the gaps in the lists, then advances the entries by scaled or real time, and
 * showNew() makes further passes with zero seconds until no list has an unstepped entry left. An
 * entry stores its place in its list as `stepIndex_`, which remove() relies on, so places may
 * change only in beginFrame(). callOperation() does not use the lists: it turns a name and a
 * number into calls on an object's components.
 */
#include "engine/animation/AnimationSteps.hpp"

#include "engine/animation/Animator.hpp"
#include "engine/animation/ClipPlayer.hpp"
#include "engine/animation/Timeline.hpp"
#include "engine/base/Log.hpp"
#include "engine/graphics/ImpulseSource.hpp"
#include "engine/scene/OperationArgument.hpp"
#include "engine/time/Time.hpp"

#include <algorithm>
#include <vector>

namespace engine {

namespace {

// A list of what is to be stepped once in a frame. Steps may add and remove entries.
template <class T> class StepList {
public:
  // The entry lands behind `next_`, so a pass that is under way, or else the next showNew(), still
  // reaches it in this frame.
  std::uint32_t add(T& item) {
    items_.push_back(&item);
    return static_cast<std::uint32_t>(items_.size()) - 1;
  }
  // Leaves a hole instead of erasing, because erasing would shift the later entries and make their
  // stored indices wrong in the middle of a pass.
  void remove(std::uint32_t index) {
    items_[index] = nullptr;
    hasHoles_ = true;
  }
  template <class Renumber> void beginFrame(Renumber renumber) {
    next_ = 0;
    if (!std::exchange(hasHoles_, false)) return;
    std::erase(items_, nullptr);
    // Closing holes moves entries forward: in [A, null, C], C goes from index 2 to 1 and must be
    // told.
    for (std::size_t i = 0; i < items_.size(); ++i) renumber(*items_[i], static_cast<std::uint32_t>(i));
  }
  // Steps what has not been stepped in this frame. Returns false if there was nothing.
  template <class Step> bool run(Step step) {
    const std::size_t first = next_;
    // Works by index and reads the size anew each time, since a step may add an entry and so
    // reallocate the vector.
    while (next_ < items_.size())
      if (T* const item = items_[next_++]) step(*item);
    return next_ > first;
  }

private:
  std::vector<T*> items_;  // a removed entry is null until the next frame
  std::size_t next_ = 0;
  bool hasHoles_ = false;
};

StepList<Animator> animators;
StepList<ClipPlayer> clipPlayers;
StepList<TimelinePlayer> timelines;

}  // namespace

void AnimationSteps::run() {
  const auto renumber = [](auto& item, std::uint32_t index) { item.stepIndex_ = index; };
  animators.beginFrame(renumber);
  clipPlayers.beginFrame(renumber);
  timelines.beginFrame(renumber);

  const float scaledSeconds = Time::frameTime();
  const float realSeconds = Time::unscaledFrameTime();
  animators.run([&](Animator& animator) {
    animator.advance(animator.updateMode_ == AnimatorTime::Real ? realSeconds : scaledSeconds, false);
  });
  const auto advance = [&](auto& player) { player.advance(player.realTime_ ? realSeconds : scaledSeconds); };
  clipPlayers.run(advance);
  timelines.run(advance);
  showNew();
  Impulses::advance(Impulses::ignoresTimeScale() ? realSeconds : scaledSeconds);
}

void AnimationSteps::showNew() {
  bool found = true;
  while (found) {  // one animation may switch on the next
    found = animators.run([](Animator& animator) { animator.advance(0, false); });
    const auto show = [](auto& player) { player.advance(0); };
    // `|=` does not short-circuit, so the later lists run even if an earlier one found something.
    found |= clipPlayers.run(show);
    found |= timelines.run(show);
  }
}

void AnimationSteps::clear() {
  Impulses::clear();
  Impulses::setIgnoreTimeScale(false);
}

void AnimationSteps::add(Animator& animator) { animator.stepIndex_ = animators.add(animator); }
void AnimationSteps::remove(Animator& animator) { animators.remove(animator.stepIndex_); }
void AnimationSteps::add(ClipPlayer& player) { player.stepIndex_ = clipPlayers.add(player); }
void AnimationSteps::remove(ClipPlayer& player) { clipPlayers.remove(player.stepIndex_); }
void AnimationSteps::add(TimelinePlayer& player) { player.stepIndex_ = timelines.add(player); }
void AnimationSteps::remove(TimelinePlayer& player) { timelines.remove(player.stepIndex_); }

bool callOperation(SceneObject& object, std::string_view name, std::int32_t number, std::string_view text) {
  OperationArgument argument;
  argument.integer = number;
  argument.number = static_cast<float>(number);
  argument.text = text;
  // Every parameter slot gets the same argument, filled in all three forms, so the operation can
  // take the form that its type needs.
  const OperationArgument arguments[Operation::maxParameters] = {argument, argument, argument, argument};

  bool called = false;
  std::vector<Ref<Component>> targets;  // a call may destroy components
  for (Component* component : object.components())
    if (component->classInfo().findOperation(name)) targets.push_back(component);
  for (const Ref<Component>& target : targets) {
    Component* const component = target.get();
    if (!component) continue;
    // Set before the call, so an operation that throws still counts as found, and the remaining
    // components are called too.
    called = true;
    try {
      component->classInfo().findOperation(name)->call(*component, arguments);
    } catch (...) {
      logCurrentException(name);
    }
  }
  return called;
}

}  // namespace engine
