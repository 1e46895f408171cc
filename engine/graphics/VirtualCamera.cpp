/*
 * Keeps a list of the enabled virtual cameras and picks the live one by priority, where the later
 * place wins a tie. Enabling appends a camera and raising its priority moves it to the end, so the
 * order of the list decides between equals.
 */
#include "engine/graphics/VirtualCamera.hpp"

#include "engine/base/Registration.hpp"
#include "engine/scene/Transform.hpp"

#include <algorithm>
#include <vector>

namespace engine {

COMPONENT(VirtualCamera, Behaviour);
COMPONENT(VirtualCameraExtension, Behaviour);

namespace {

// The enabled cameras. The one that was enabled or raised last is at the end.
std::vector<VirtualCamera*> cameras;

}  // namespace

void VirtualCamera::onEnable() { cameras.push_back(this); }
void VirtualCamera::onDisable() { std::erase(cameras, this); }

void VirtualCamera::setPriority(int priority) {
  const bool raised = priority > priority_;
  priority_ = priority;
  const auto place = std::find(cameras.begin(), cameras.end(), this);
  // The others keep their order: raising A in [A, B, C] gives [B, C, A].
  if (raised && place != cameras.end()) std::rotate(place, place + 1, cameras.end());
}

Ref<VirtualCamera> VirtualCamera::live() {
  const VirtualCamera* best = nullptr;
  // The >= lets a later camera replace an equal one.
  for (const VirtualCamera* camera : cameras)
    if (!best || camera->priority_ >= best->priority_) best = camera;
  return best;
}

CameraState VirtualCamera::state() const {
  CameraState state{transform().position(), transform().rotation(), fieldOfView_};
  // Extensions run in component order, and each sees the changes of those before it.
  for (Component* component : object().components()) {
    if (!component->isA<VirtualCameraExtension>()) continue;
    auto& extension = static_cast<VirtualCameraExtension&>(*component);
    if (extension.enabled()) extension.afterBody(state);
  }
  return state;
}

}  // namespace engine
