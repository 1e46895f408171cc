/*
 * Holds what all drawable components share: their materials, their bounds in the world and their
 * place in `RenderWorld`. While enabled, a renderer listens to its transform; moves and changes of
 * shape merely mark the bounds as old, and `bounds` works them out at the next request.
 */
#include "engine/graphics/Renderer.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/RenderWorld.hpp"

namespace engine {

COMPONENT(Renderer, Behaviour);

void Renderer::setSharedMaterials(std::vector<Asset<Material>> materials) {
  materials_ = std::move(materials);
  // The new material is shared again, so the next call of `material` makes a new copy.
  ownsMaterial_ = false;
}

void Renderer::setSharedMaterial(const Asset<Material>& material) {
  if (materials_.empty()) materials_.emplace_back();
  materials_.front() = material;
  ownsMaterial_ = false;
}

Asset<Material> Renderer::material() {
  if (materials_.empty() || !materials_.front()) return nullptr;
  if (!ownsMaterial_) {
    materials_.front() = materials_.front()->copy();
    ownsMaterial_ = true;
  }
  return materials_.front();
}

const Material& Renderer::materialFor(int part, std::string_view standardShader) const {
  // Part 5 of a renderer with two materials gets index 1. For an empty list the subtraction wraps
  // round to the largest number, so the test for emptiness must come before the access.
  const std::size_t index = std::min(static_cast<std::size_t>(part), materials_.size() - 1);
  if (!materials_.empty() && materials_[index]) return *materials_[index];
  static std::vector<Asset<Material>> standard;
  for (const Asset<Material>& material : standard)
    if (material->name() == standardShader) return *material;
  return *standard.emplace_back(Material::create(standardShader));
}

// Returns the upright box around the turned one. A quarter turn about z makes half sizes (2, 1, 1)
// into (1, 2, 1).
Bounds transformed(const Bounds& box, const Matrix4& placement) {
  const Vector3 center = placement.point(box.center()), half = box.size() * 0.5f;
  const float* m = placement.m;
  const auto reach = [&](int row) {
    return std::abs(m[row]) * half.x + std::abs(m[4 + row]) * half.y + std::abs(m[8 + row]) * half.z;
  };
  const Vector3 extent(reach(0), reach(1), reach(2));
  return {center - extent, center + extent};
}

Bounds Renderer::worldBounds() const { return transformed(shapeBounds(), transform().localToWorld()); }

const Bounds& Renderer::bounds() const {
  // A disabled renderer is not told when its object moves.
  if (boundsOld_ || worldIndex_ < 0) {
    bounds_ = hasFixedBounds_ ? transformed(fixedBounds_, transform().localToWorld()) : worldBounds();
    boundsOld_ = false;
  }
  return bounds_;
}

void Renderer::setLocalBounds(const Bounds& bounds) {
  fixedBounds_ = bounds;
  hasFixedBounds_ = true;
  boundsOld_ = true;
}

void Renderer::onEnable() {
  RenderWorld::add(*this);
  transform().addListener(*this);
  // Moves made while it was disabled went unnoticed.
  boundsOld_ = true;
}

void Renderer::onDisable() {
  transform().removeListener(*this);
  RenderWorld::remove(*this);
}

}  // namespace engine
