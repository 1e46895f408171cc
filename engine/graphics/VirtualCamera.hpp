#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"

namespace engine {

// The view of a virtual camera.
struct CameraState {
  Vector3 position;
  Quaternion rotation;
  float fieldOfView = 60;
};

// A view for the real camera: the position and rotation of its object, and a lens. Of the enabled virtual cameras on
// active objects, the one with the highest priority is live; among equals the one that was enabled or raised last. A
// CameraBrain shows it.
class VirtualCamera : public Behaviour {
public:
  int priority() const { return priority_; }
  void setPriority(int priority);
  // Vertical, in degrees.
  float fieldOfView() const { return fieldOfView_; }
  void setFieldOfView(float degrees) { fieldOfView_ = degrees; }

  // The view, after the extensions on the same object have changed it.
  CameraState state() const;

  // Returns null if no virtual camera is enabled.
  static Ref<VirtualCamera> live();

  void onEnable() override;
  void onDisable() override;

  FIELDS(fieldOfView_, priority_)

private:
  float fieldOfView_ = 60;
  int priority_ = 10;
};

// Changes the view of the virtual camera on the same object while it is enabled.
class VirtualCameraExtension : public Behaviour {
public:
  // Called after the camera's own placement, before blending and shaking.
  virtual void afterBody(CameraState& state) = 0;
};

}  // namespace engine
