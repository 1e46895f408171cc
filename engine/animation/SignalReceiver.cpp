/*
 * Answers a named signal by going through the receiver's reactions in order and running those with
 * that name: a replacement callable if one is set, otherwise the listed operations on their target
 * objects.
 */
#include "engine/animation/SignalReceiver.hpp"

#include "engine/animation/AnimationSteps.hpp"
#include "engine/base/Log.hpp"
#include "engine/base/Registration.hpp"

namespace engine {

COMPONENT(SignalReceiver, Behaviour);

void SignalReceiver::replaceReaction(int index, std::function<void()> callable) {
  // Makes a slot for each reaction, so an index is valid here exactly if it names a reaction;
  // otherwise `at` throws.
  replacements_.resize(reactions_.size());
  replacements_.at(static_cast<std::size_t>(index)) = std::move(callable);
}

void SignalReceiver::receive(std::string_view signal) {
  const Ref<SignalReceiver> self = this;
  for (std::size_t i = 0; self && i < reactions_.size(); ++i) {
    if (reactions_[i].signal != signal) continue;
    if (i < replacements_.size() && replacements_[i]) {
      // Copied, because the callable may replace itself while it runs.
      const auto callable = replacements_[i];
      try {
        callable();
      } catch (...) {
        logCurrentException("the reaction to a signal");
      }
      continue;
    }
    const auto calls = reactions_[i].calls;
    for (const SignalCall& call : calls) {
      SceneObject* const target = call.target.get();
      if (target && !callOperation(*target, call.operation, call.number, call.text))
        logWarning("Nothing on " + target->name() + " answers the signal's call " + call.operation);
    }
  }
}

}  // namespace engine
