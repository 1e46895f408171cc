#pragma once

#include "engine/scene/Behaviour.hpp"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// A call that a signal causes: an operation of the components of `target`.
struct SignalCall {
  Ref<SceneObject> target;
  std::string operation;
  std::int32_t number = 0;
  std::string text;

  FIELDS(target, operation, number, text)
};

struct SignalReaction {
  std::string signal;
  std::vector<SignalCall> calls;

  FIELDS(signal, calls)
};

// Reacts to the signals that a timeline sends to this object.
class SignalReceiver : public Behaviour {
public:
  int reactionCount() const { return static_cast<int>(reactions_.size()); }
  const SignalReaction& reaction(int index) const { return reactions_.at(static_cast<std::size_t>(index)); }
  // From now on the reaction calls `callable` instead of its operations.
  void replaceReaction(int index, std::function<void()> callable);

  void receive(std::string_view signal);

  FIELDS(reactions_)

private:
  std::vector<SignalReaction> reactions_;
  std::vector<std::function<void()>> replacements_;
};

}  // namespace engine
