#pragma once

#include "engine/base/Math.hpp"

#include <cstdint>
#include <string>

// Limits on single components, 0 for x and so on; another index throws std::out_of_range.
namespace Vector2Extensions {
void SetMax(engine::Vector2& v, int index, float value);  // raises it to the value
void SetMin(engine::Vector2& v, int index, float value);  // lowers it to the value
}  // namespace Vector2Extensions

namespace Vector3Extensions {
void SetMax(engine::Vector3& v, int index, float value);
void SetMin(engine::Vector3& v, int index, float value);
// "(1, 2.5, 0)" behind what the builder holds, which is empty afterwards.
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
// Its text; the builder keeps its memory for the next one.
std::string ToStringAndClear(std::string& builder);
}  // namespace StringBuilderExtensions
