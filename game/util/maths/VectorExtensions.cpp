/*
 * Limits single vector components chosen by number, and writes vectors as text. The Set functions
 * call `raise` or `lower`, which get a reference from the `at` overload for the vector's type, and
 * that passes its member pointers to `component`. The text is collected in a string that the
 * caller provides.
 */
#include "game/util/maths/VectorExtensions.hpp"

#include <algorithm>
#include <array>
#include <charconv>
#include <stdexcept>

using engine::Vector2;
using engine::Vector3;
using engine::Vector4;

template <class Vector, std::size_t N>
static float& component(Vector& v, const std::array<float Vector::*, N>& axes, int index) {
  // `N` follows from the list of axes, so index 2 is valid for a `Vector3` and throws for a
  // `Vector2`.
  if (index < 0 || index >= static_cast<int>(N))
    throw std::out_of_range("Invalid vector index " + std::to_string(index));
  return v.*axes[index];
}

static float& at(Vector2& v, int index) { return component(v, std::array{&Vector2::x, &Vector2::y}, index); }
static float& at(Vector3& v, int index) {
  return component(v, std::array{&Vector3::x, &Vector3::y, &Vector3::z}, index);
}
static float& at(Vector4& v, int index) {
  return component(v, std::array{&Vector4::x, &Vector4::y, &Vector4::z, &Vector4::w}, index);
}

// Setting a maximum here means taking the larger number: with `value` 5, a component of 3 becomes
// 5 and one of 7 stays.
template <class Vector> static void raise(Vector& v, int index, float value) {
  at(v, index) = std::max(at(v, index), value);
}
template <class Vector> static void lower(Vector& v, int index, float value) {
  at(v, index) = std::min(at(v, index), value);
}

void Vector2Extensions::SetMax(Vector2& v, int index, float value) { raise(v, index, value); }
void Vector2Extensions::SetMin(Vector2& v, int index, float value) { lower(v, index, value); }
void Vector3Extensions::SetMax(Vector3& v, int index, float value) { raise(v, index, value); }
void Vector3Extensions::SetMin(Vector3& v, int index, float value) { lower(v, index, value); }
void Vector4Extensions::SetMax(Vector4& v, int index, float value) { raise(v, index, value); }
void Vector4Extensions::SetMin(Vector4& v, int index, float value) { lower(v, index, value); }

// Text already in `builder` becomes part of the result: after "at " it is "at (1, 2.5, 0)".
std::string Vector3Extensions::ToStringFull(const Vector3& v, std::string& builder) {
  const auto append = [&](const char* before, float value) {
    char digits[32];
    // Without a precision, to_chars writes the shortest text that reads back as the same float,
    // independent of the locale. That always fits into 32 characters.
    builder.append(before).append(digits, std::to_chars(digits, std::end(digits), value).ptr);
  };
  append("(", v.x);
  append(", ", v.y);
  append(", ", v.z);
  builder += ")";
  return StringBuilderExtensions::ToStringAndClear(builder);
}

std::string StringBuilderExtensions::ToStringAndClear(std::string& builder) {
  // Copied, not moved, because a move could give the builder's memory away.
  std::string text = builder;
  builder.clear();
  return text;
}
