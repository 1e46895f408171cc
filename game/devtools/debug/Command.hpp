#pragma once

#include "engine/base/Enum.hpp"

#include <functional>
#include <optional>
#include <span>
#include <string>
#include <utility>
#include <variant>
#include <vector>

// A function that the console can call. It is made from a C++ function with typed parameters:
//   Command("Gold", {"amount"}, [](std::int32_t amount) { … })
// A parameter is an int32_t, float, double, bool, std::string or an enumeration with names. A function that may refuse
// a call returns a Refusal.
class Command {
public:
  using Refusal = std::optional<std::string>;  // why the command did nothing; nullopt if it ran
  using Value = std::variant<std::int32_t, float, double, bool, std::string, std::int64_t /* an enumerator */>;

  struct Parameter {
    std::string name;
    Value sample;                                    // any value of the parameter's type
    const engine::EnumTable* enumeration = nullptr;  // null unless it is an enumeration
  };

  std::string name;
  std::vector<Parameter> parameters;
  std::function<Refusal(std::span<const Value>)> run;

  template <class Function>
  Command(std::string name_, const std::vector<std::string>& parameterNames, Function function)
      : name(std::move(name_)) {
    bind(parameterNames, std::function(std::move(function)));
  }

private:
  template <class T> static Parameter parameterOf(std::string name) {
    if constexpr (std::is_enum_v<T>)
      return {std::move(name), std::int64_t{}, &engine::enumTable<T>()};
    else
      return {std::move(name), Value(std::in_place_type<T>)};
  }

  template <class T> static T as(const Value& value) {
    return static_cast<T>(std::get<std::conditional_t<std::is_enum_v<T>, std::int64_t, T>>(value));
  }

  template <class Result, class... Types>
  void bind(const std::vector<std::string>& names, std::function<Result(Types...)> function) {
    (parameters.push_back(parameterOf<std::remove_cvref_t<Types>>(names.at(parameters.size()))), ...);
    run = [function](
              std::span<const Value> values) { return call(function, values, std::index_sequence_for<Types...>()); };
  }

  template <class Result, class... Types, std::size_t... I>
  static Refusal call(const std::function<Result(Types...)>& function,
      [[maybe_unused]] std::span<const Value> values,
      std::index_sequence<I...>) {
    if constexpr (std::is_void_v<Result>) {
      function(as<std::remove_cvref_t<Types>>(values[I])...);
      return std::nullopt;
    } else {
      return function(as<std::remove_cvref_t<Types>>(values[I])...);
    }
  }
};

// The base of classes that offer commands. A target must outlive the consoles that use it.
class CommandTarget {
public:
  virtual std::vector<Command> commands() = 0;

protected:
  ~CommandTarget() = default;
};
