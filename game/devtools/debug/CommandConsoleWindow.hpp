#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/devtools/debug/CommandConsole.hpp"

namespace engine {
class InputField;
class Label;
}  // namespace engine

// A line to type commands into, which Enter runs. Below it stand the answer and the commands that begin as typed.
class CommandConsoleWindow : public engine::Behaviour {
public:
  void OpenConsole(CommandTarget& target);

  FIELDS(input, answer, suggestions)

private:
  void suggest(std::string_view line);
  void runLine(std::string line);

  engine::Ref<engine::InputField> input;
  engine::Ref<engine::Label> answer, suggestions;
  std::optional<CommandConsole> console;
};
