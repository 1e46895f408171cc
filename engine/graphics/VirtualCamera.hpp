#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"

namespace engine {

// What a virtual camera sees from where.
struct CameraState {
  Vector3 position;
  Quaternion rotation;
  float fieldOfView = 60;
};

// A place to look from: the pose of its object and a lens. Among the enabled, active ones that of the highest priority
// is live; a tie goes to the one that was enabled or raised last. A CameraBrain shows it.
class VirtualCamera : public Behaviour {
public:
  int priority() const { return priority_; }
  void setPriority(int priority);
  // Vertical, in degrees.
  float fieldOfView() const { return fieldOfView_; }
  void setFieldOfView(float degrees) { fieldOfView_ = degrees; }

  // The pose after the extensions on its object.
  CameraState state() const;

  // None when there is none.
  static Ref<VirtualCamera> live();

  void onEnable() override;
  void onDisable() override;

  FIELDS(fieldOfView_, priority_)

private:
  float fieldOfView_ = 60;
  int priority_ = 10;
};

// Changes what the virtual camera on the same object gives, while enabled.
class VirtualCameraExtension : public Behaviour {
public:
  // After the camera's own placement, before blending and shaking.
  virtual void afterBody(CameraState& state) = 0;
};

}  // namespace engine
