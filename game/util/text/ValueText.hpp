/*
 * Writes a float as the shortest text that reads back as the same value, and hands vectors to
 * Vector3Extensions.
 */
#pragma once

#include "game/util/maths/VectorExtensions.hpp"

#include <charconv>
#include <string>

// For log lines, such as "2.5" or "(1, 2.5, 0)".
inline std::string toText(float value) {
  char text[32];
  return {text, std::to_chars(text, text + sizeof text, value).ptr};
}
inline std::string toText(const engine::Vector3& value) { return Vector3Extensions::ToStringFull(value); }
