#include "engine/base/Registration.hpp"
#include "engine/graphics/Camera.hpp"
#include "engine/graphics/Graphics.hpp"

// Mirrors what the camera on its object shows.
class FlipCameraProjection : public engine::Behaviour {
public:
  void onBeforeCull(engine::Camera& camera) override {
    camera.resetWorldToCamera();
    camera.resetProjection();
    camera.setProjection(camera.projection() * engine::Matrix4::placement({}, {}, flipAxis));
  }
  void onBeforeRender(engine::Camera&) override { engine::Graphics::setInvertCulling(true); }
  void onAfterRender(engine::Camera&) override { engine::Graphics::setInvertCulling(false); }

  FIELDS(flipAxis)

private:
  engine::Vector3 flipAxis{-1, 1, 1};
};

COMPONENT(FlipCameraProjection, engine::Behaviour);
