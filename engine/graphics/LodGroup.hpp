#pragma once

#include "engine/graphics/Renderer.hpp"

#include <vector>

namespace engine {

class Camera;

// Shows one of several versions of an object, depending on how much of the screen's height the object covers.
class LodGroup : public Behaviour {
public:
  struct Level {
    float screenHeight = 0.5f;  // least share of the screen's height; below that of the last level nothing shows
    std::vector<Ref<Renderer>> renderers;
    FIELDS(screenHeight, renderers)
  };

  std::vector<Level> levels;
  float size = 1;  // metres, before scaling

  void onEnable() override;
  void onDisable() override;

  FIELDS(levels, size)

private:
  friend class RenderWorld;
  // Chooses the level for the camera's present view.
  void choose(const Camera& camera);
  void show(int level);
  int current_ = -1;  // -1: not chosen yet; the number of levels: none is shown
};

}  // namespace engine
