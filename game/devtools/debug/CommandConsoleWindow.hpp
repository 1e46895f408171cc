#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/devtools/debug/CommandConsole.hpp"

namespace engine {
class InputField;
class Label;
}  // namespace engine

// An input field for commands. Enter runs the line. Below the field are the answer and the commands that begin with the
// typed text.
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
