/*
 * Keeps one table of layer names, which is filled by number and searched by name; numbers outside
 * the table are ignored or give an empty name.
 */
#include "engine/physics/Layers.hpp"

#include <array>
#include <cstddef>

namespace engine {

namespace {

std::array<std::string, Layers::count>& names() {
  static std::array<std::string, Layers::count> names{"Default"};
  return names;
}

bool exists(int layer) { return layer >= 0 && layer < Layers::count; }

}  // namespace

void Layers::set(int layer, std::string_view name) {
  if (exists(layer)) names()[static_cast<std::size_t>(layer)] = name;
}

int Layers::byName(std::string_view name) {
  // Unnamed layers hold empty strings, so an empty name would otherwise match the first of them.
  if (name.empty()) return -1;
  for (int layer = 0; layer < count; ++layer)
    if (names()[static_cast<std::size_t>(layer)] == name) return layer;
  return -1;
}

const std::string& Layers::name(int layer) {
  static const std::string none;
  return exists(layer) ? names()[static_cast<std::size_t>(layer)] : none;
}

}  // namespace engine
