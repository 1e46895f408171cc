#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/devtools/debug/CommandConsole.hpp"

namespace engine {
class InputField;
class Label;
}  // namespace engine

// An input field for commands. Enter runs the line. The answer and the commands that match the text are below it.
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
