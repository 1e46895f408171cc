/*
 * Turns a typed line into a call of a command. The constructor gathers the commands of the
 * targets. Invoke splits the line into words, finds the command by the first word, checks the
 * number of arguments, parses each by the type of its parameter, and only then runs the command.
 * The sample value in each parameter selects the parser, so that the parsed values have the types
 * which the command's function unpacks.
 */
#include "game/devtools/debug/CommandConsole.hpp"

#include "engine/base/LowerCase.hpp"
#include "game/framework/core/Log.hpp"
#include "game/util/Tools.hpp"

#include <algorithm>
#include <set>
#include <sstream>
#include <typeindex>

using engine::lowerCase;

namespace {

using Parameter = Command::Parameter;

std::string typeNameOf(const Parameter& parameter) {
  // In the order of the types in Command::Value.
  constexpr const char* names[] = {"int", "float", "double", "bool", "string"};
  // Enumerations come first: their sample has index 5 in Command::Value, past the end of `names`.
  // A string has index 4.
  return parameter.enumeration ? std::string(parameter.enumeration->typeName()) : names[parameter.sample.index()];
}

std::string nameAndType(const Parameter& parameter) { return parameter.name + " : " + typeNameOf(parameter); }

template <class Range, class ToText> std::string commaList(const Range& range, ToText textOf) {
  std::string list;
  for (const auto& element : range) list.append(list.empty() ? "" : ", ").append(textOf(element));
  return list;
}

// --- reading arguments

// The first word is the command's name. Two spaces in a row make an empty word.
std::vector<std::string_view> wordsOf(std::string_view line) {
  // The whole line becomes the name, so that the message about an unknown name shows it. Splitting
  // " Gold 5" would give an empty name.
  if (line.starts_with(' ')) return {line};
  std::vector<std::string_view> words;
  // The words are views into the caller's line, which must outlive them.
  for (std::size_t space; (space = line.find(' ')) != line.npos; line.remove_prefix(space + 1))
    words.push_back(line.substr(0, space));
  // Added even if it is empty, so there is at least one word. "Gold " gives "Gold" and an empty
  // word.
  words.push_back(line);
  return words;
}

std::optional<Command::Value> parseArgument(std::string_view word, const Parameter& parameter) {
  // Only the type of the sample matters here; its value is ignored.
  const auto read = [&]<class T>(const T&) -> std::optional<Command::Value> {
    if constexpr (std::is_same_v<T, std::int32_t>) {
      return Tools::parseInt(word);
    } else if constexpr (std::is_floating_point_v<T>) {
      return Tools::parseFloat<T>(word);
    } else if constexpr (std::is_same_v<T, std::string>) {
      return std::string(word);
    } else if constexpr (std::is_same_v<T, bool>) {
      const std::string lower = lowerCase(word);
      return lower == "true" || lower == "false" ? std::optional(lower == "true") : std::nullopt;
    } else {
      // The type left over is std::int64_t, which stands for an enumerator, so `enumeration` must
      // be set.
      for (const auto& [name, value] : parameter.enumeration->entries())
        if (engine::equalIgnoringCase(name, word)) return value;
      return std::nullopt;
    }
  };
  return std::visit(read, parameter.sample);
}

std::string expectation(const Parameter& parameter) {
  if (parameter.enumeration)
    return "One of: " + commaList(parameter.enumeration->entries(), [](const auto& entry) { return entry.name; });
  if (std::holds_alternative<bool>(parameter.sample)) return "One of: true, false";
  // A string argument cannot fail to parse, so only the number types get this far.
  return std::holds_alternative<std::int32_t>(parameter.sample) ? "Not a whole number, or too large"
                                                                : "Not a number, or too large";
}

std::string textOfValue(const Command::Value& value, const Parameter& parameter) {
  // Gives the enumerator's own spelling: for BagRarity, a typed "epic" is reported as "EPIC".
  if (parameter.enumeration) return parameter.enumeration->nameOf(std::get<std::int64_t>(value));
  std::ostringstream text;
  std::visit([&](const auto& held) { text << std::boolalpha << held; }, value);
  return text.str();
}

}  // namespace

CommandConsole::CommandConsole(const std::vector<CommandTarget*>& targets) {
  // CommandTarget has a virtual function, so typeid gives the class of the object itself, not of
  // the pointer. The order of the targets is kept, which decides between commands of the same
  // name.
  std::set<std::type_index> classes;
  for (CommandTarget* const target : targets)
    if (classes.insert(typeid(*target)).second) std::ranges::move(target->commands(), std::back_inserter(commands));
}

bool CommandConsole::Invoke(std::string_view line) const {
  std::string message;
  return Invoke(line, message);
}

bool CommandConsole::Invoke(std::string_view line, std::string& message) const {
  const std::vector<std::string_view> words = wordsOf(line);
  // Valid for any line, because wordsOf returns at least one word.
  const std::span arguments = std::span(words).subspan(1);
  const auto command = std::ranges::find_if(
      commands, [&](const Command& candidate) { return engine::equalIgnoringCase(candidate.name, words[0]); });
  if (command == commands.end()) {
    message = "No method found with given name: " + std::string(words[0]);
    return false;
  }
  // The second test refuses "Gold " too: its one empty argument would fit the count. Later
  // arguments may be empty here and are left to the parser.
  if (arguments.size() != command->parameters.size() || (!arguments.empty() && arguments[0].empty())) {
    message =
        "Argument count is invalid for: " + command->name + "(" + commaList(command->parameters, nameAndType) + ")";
    return false;
  }

  std::vector<Command::Value> values;
  std::vector<std::string> understood;
  for (const Parameter& parameter : command->parameters) {
    // One value is added per parameter, so the number of values so far is the index of the next
    // argument.
    const std::string word(arguments[values.size()]);
    const std::optional<Command::Value> value = parseArgument(word, parameter);
    if (!value) {
      message = "Could not parse argument " + word + " to " + typeNameOf(parameter) + ". " + expectation(parameter);
      Log::WriteError(message);
      return false;
    }
    values.push_back(*value);
    understood.push_back(textOfValue(*value, parameter));
  }

  // Reached only when all arguments were parsed, so a bad argument never leaves a command half
  // done. The command relies on one value per parameter, in the same order.
  const Command::Refusal refusal = command->run(values);
  message = refusal.value_or("Method invoked: " + command->name + "(" + commaList(understood, std::identity()) + ")");
  return !refusal;
}

std::vector<std::string> CommandConsole::GetMethodNames(std::string_view prefix) const {
  // An empty prefix matches every command.
  std::vector<std::string> names;
  for (const Command& command : commands)
    if (lowerCase(command.name).starts_with(lowerCase(prefix))) names.push_back(command.name);
  return names;
}

std::vector<std::string> CommandConsole::GetMethodNamesAndParams(std::string_view prefix) const {
  std::vector<std::string> lines;
  for (const Command& command : commands) {
    if (!lowerCase(command.name).starts_with(lowerCase(prefix))) continue;
    std::string& line = lines.emplace_back(command.name);
    for (const Parameter& parameter : command.parameters) line += " <" + nameAndType(parameter) + ">";
  }
  return lines;
}
