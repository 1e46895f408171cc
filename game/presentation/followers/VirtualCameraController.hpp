#pragma once

#include "engine/content/Asset.hpp"
#include "engine/scene/Behaviour.hpp"

#include <vector>

namespace engine {
class Material;
class MeshRenderer;
class Texture;
class TimelinePlayer;
class VirtualCamera;
}  // namespace engine

// Holds the cameras and the background of a cutscene. It deactivates its object before the first frame.
class VirtualCameraController : public engine::Behaviour {
public:
  engine::Ref<engine::Transform> cameraTransform;
  engine::Ref<engine::VirtualCamera> firstCamera, secondCamera;
  engine::Ref<engine::TimelinePlayer> director;
  engine::Ref<engine::MeshRenderer> BGEffectRenderer;
  std::vector<engine::Asset<engine::Texture>> backgroundImages;
  FIELDS(cameraTransform, firstCamera, secondCamera, director, BGEffectRenderer, backgroundImages)

  engine::Asset<engine::Material> BGEffectMat;  // the renderer's own copy of its material

  void onCreate() override;
  void onStart() override;
};
