#pragma once

#include "engine/scene/Behaviour.hpp"

#include <string>
#include <vector>

// Shows in a few seconds what scenes are made of: places balls one after the other, moves on to another scene that
// loads meanwhile, and counts its own starts.
class DemoDirector : public engine::Behaviour {
public:
  void onStart() override;

  FIELDS(ball, places, nextScene)

private:
  engine::Routine show();

  engine::Ref<engine::SceneObject> ball;
  std::vector<engine::Ref<engine::Transform>> places;
  std::string nextScene;
};
