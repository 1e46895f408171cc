#pragma once

#include "engine/scene/Behaviour.hpp"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// An operation that a signal calls on the components of its target.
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

// Answers the signals of a timeline on the same object.
class SignalReceiver : public Behaviour {
public:
  int reactionCount() const { return static_cast<int>(reactions_.size()); }
  const SignalReaction& reaction(int index) const { return reactions_.at(static_cast<std::size_t>(index)); }
  // From now on the reaction calls this instead.
  void replaceReaction(int index, std::function<void()> callable);

  void receive(std::string_view signal);

  FIELDS(reactions_)

private:
  std::vector<SignalReaction> reactions_;
  std::vector<std::function<void()>> replacements_;
};

}  // namespace engine
