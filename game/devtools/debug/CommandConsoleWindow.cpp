/*
 * Connects an input field to a CommandConsole. Each change of the text updates the suggestions;
 * Enter runs the line, shows the answer and empties the field. OpenConsole must come first,
 * because the other methods use the console it creates.
 */
#include "game/devtools/debug/CommandConsoleWindow.hpp"

#include "engine/base/Registration.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/ui/Controls.hpp"
#include "engine/ui/EventSystem.hpp"
#include "engine/ui/Keyboard.hpp"
#include "engine/ui/Label.hpp"

COMPONENT(CommandConsoleWindow, engine::Behaviour);

void CommandConsoleWindow::OpenConsole(CommandTarget& target) {
  console.emplace(target);
  input->changed.listen(this, [this](std::string_view line) { suggest(line); });
  // Editing can end without Enter, and then the line must not run.
  input->endEdit.listen(this, [this](std::string_view line) {
    if (engine::keyWentDown(engine::Key::Enter) && !line.empty()) runLine(std::string(line));
  });
  suggest("");
}

void CommandConsoleWindow::suggest(std::string_view line) {
  // Only the first word is looked up, so the parameters stay visible while arguments are typed:
  // "Gold 5" still finds "Gold".
  std::string text;
  for (const std::string& command : console->GetMethodNamesAndParams(line.substr(0, line.find(' '))))
    text.append(text.empty() ? "" : ",  ").append(command);
  suggestions->setText(text);
}

void CommandConsoleWindow::runLine(std::string line) {
  constexpr engine::Color good{0.55f, 0.9f, 0.6f}, bad{1, 0.55f, 0.55f};
  std::string message;
  const bool ran = console->Invoke(line, message);
  answer->setText(message);
  answer->setColor(ran ? good : bad);
  input->setText("");
  // Selects the field again, once it has finished with this line.
  callDelayed(0, [this] { engine::EventSystem::current()->setSelected(input->object()); });
}
