#pragma once

#include "engine/base/Math.hpp"

#include <cstdint>
#include <string>

// Limit one component of a vector. `index` 0 is x, 1 is y and so on; any other index throws std::out_of_range.
namespace Vector2Extensions {
void SetMax(engine::Vector2& v, int index, float value);  // raises the component to at least `value`
void SetMin(engine::Vector2& v, int index, float value);  // lowers the component to at most `value`
}  // namespace Vector2Extensions

namespace Vector3Extensions {
void SetMax(engine::Vector3& v, int index, float value);
void SetMin(engine::Vector3& v, int index, float value);
// Appends the vector as "(1, 2.5, 0)" to `builder`, returns the whole text, and clears `builder`.
std::string ToStringFull(const engine::Vector3& v, std::string& builder);
inline std::string ToStringFull(const engine::Vector3& v) {
  std::string builder;
  return ToStringFull(v, builder);
}
}  // namespace Vector3Extensions

namespace Vector4Extensions {
void SetMax(engine::Vector4& v, int index, float value);
void SetMin(engine::Vector4& v, int index, float value);
}  // namespace Vector4Extensions

namespace Int32Extensions {
constexpr void SetMax(std::int32_t& n, std::int32_t value) { n = n < value ? value : n; }
constexpr void SetMin(std::int32_t& n, std::int32_t value) { n = n > value ? value : n; }
}  // namespace Int32Extensions

namespace StringBuilderExtensions {
// Returns the text and clears `builder`, which keeps its memory for the next text.
std::string ToStringAndClear(std::string& builder);
}  // namespace StringBuilderExtensions
