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

// A list of what is to be stepped. Steps may add and remove entries; a removed one is null until the round is over.
template <class T> class StepList {
public:
  std::uint32_t add(T& item) {
    items_.push_back(&item);
    return static_cast<std::uint32_t>(items_.size()) - 1;
  }
  void remove(std::uint32_t index) {
    items_[index] = nullptr;
    hasHoles_ = true;
  }
  template <class Step, class Renumber> void run(Step step, Renumber renumber) {
    for (std::size_t i = 0; i < items_.size(); ++i)
      if (items_[i]) step(*items_[i]);
    if (!std::exchange(hasHoles_, false)) return;
    std::erase(items_, nullptr);
    for (std::size_t i = 0; i < items_.size(); ++i) renumber(*items_[i], static_cast<std::uint32_t>(i));
  }

private:
  std::vector<T*> items_;
  bool hasHoles_ = false;
};

StepList<Animator> animators;
StepList<ClipPlayer> clipPlayers;
StepList<TimelinePlayer> timelines;

}  // namespace

void AnimationSteps::run() {
  const float scaledSeconds = Time::frameTime();
  const float realSeconds = Time::unscaledFrameTime();
  const auto renumber = [](auto& item, std::uint32_t index) { item.stepIndex_ = index; };
  animators.run(
      [&](Animator& animator) {
        animator.advance(animator.updateMode_ == AnimatorTime::Real ? realSeconds : scaledSeconds, false);
      },
      renumber);
  const auto advance = [&](auto& player) { player.advance(player.realTime_ ? realSeconds : scaledSeconds); };
  clipPlayers.run(advance, renumber);
  timelines.run(advance, renumber);
  Impulses::advance(Impulses::ignoresTimeScale() ? realSeconds : scaledSeconds);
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
  const OperationArgument arguments[Operation::maxParameters] = {argument, argument, argument, argument};

  bool called = false;
  std::vector<Ref<Component>> targets;  // a call may destroy components
  for (Component* component : object.components())
    if (component->classInfo().findOperation(name)) targets.push_back(component);
  for (const Ref<Component>& target : targets) {
    Component* const component = target.get();
    if (!component) continue;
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
