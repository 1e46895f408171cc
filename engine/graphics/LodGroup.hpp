#pragma once

#include "engine/graphics/Renderer.hpp"

#include <vector>

namespace engine {

class Camera;

// Shows one of several looks by how much of the screen's height the object covers.
class LodGroup : public Behaviour {
public:
  struct Level {
    float screenHeight = 0.5f;  // shown down to this part of the screen's height; below the last nothing is
    std::vector<Ref<Renderer>> renderers;
    FIELDS(screenHeight, renderers)
  };

  std::vector<Level> levels;
  float size = 1;  // metres, unscaled

  void onEnable() override;
  void onDisable() override;

  FIELDS(levels, size)

private:
  friend class RenderWorld;
  // As the camera sees it now.
  void choose(const Camera& camera);
  void show(int level);
  int current_ = -1;  // the count of levels when none is shown
};

}  // namespace engine
