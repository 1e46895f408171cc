/*
 * Holds one argument with a separate member for each sort of value, and ties C++ parameter types
 * to those members at compile time. `kindOf` and `as` must sort types alike, or a call would read
 * a member that was not filled.
 */
#pragma once

#include "engine/base/ClassInfo.hpp"
#include "engine/scene/Ref.hpp"

#include <string>

namespace engine {

class SceneObject;

// One argument of an operation that is called by its name.
struct OperationArgument {
  std::int64_t integer = 0;  // also an enumeration's number
  float number = 0;
  std::string text;
  Ref<SceneObject> object;

  template <class T> static constexpr Operation::Parameter kindOf() {
    if constexpr (std::is_enum_v<T>)
      return Operation::Parameter::Enumeration;
    else if constexpr (std::is_integral_v<T>)
      return Operation::Parameter::Integer;
    else if constexpr (std::is_floating_point_v<T>)
      return Operation::Parameter::Float;
    else if constexpr (std::is_same_v<T, Ref<SceneObject>>)
      return Operation::Parameter::SceneObject;
    else {
      static_assert(std::is_same_v<T, std::string> || std::is_same_v<T, std::string_view>);
      return Operation::Parameter::Text;
    }
  }

  // A `bool` is read from `integer`, too. As a std::string_view the result points into `text`, so
  // it must not outlive this argument.
  template <class T> T as() const {
    if constexpr (std::is_enum_v<T> || std::is_integral_v<T>)
      return static_cast<T>(integer);
    else if constexpr (std::is_floating_point_v<T>)
      return static_cast<T>(number);
    else if constexpr (std::is_same_v<T, Ref<SceneObject>>)
      return object;
    else
      return T(text);
  }
};

}  // namespace engine
