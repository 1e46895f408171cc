/*
 * Sets the opacity and height of the name from its distance to the camera along z, using two
 * curves. While the canvas is inactive or no camera has been found, onFrame changes nothing.
 */
#include "game/ui/race/NameTag.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/Sprite.hpp"
#include "engine/ui/Canvas.hpp"
#include "engine/ui/Label.hpp"
#include "game/presentation/cameras/CameraController.hpp"
#include "game/presentation/cameras/SmartFollower.hpp"

COMPONENT(NameTag, engine::Behaviour);

const std::string& NameTag::_GetName() const { return nameTag->text(); }
void NameTag::SetName(std::string_view text) { nameTag->setText(text); }
void NameTag::ShowName() { nameTagCanvas->setActive(true); }
void NameTag::HideName() { nameTagCanvas->setActive(false); }

void NameTag::onFrame() {
  if (!nameTagCanvas->activeSelf()) return;
  // The running camera may not exist yet, so the search is repeated until it succeeds. The
  // transform is then kept, even if another camera starts running.
  if (!followCamera && CameraController::instance && CameraController::instance->RunningCamera)
    followCamera = CameraController::instance->RunningCamera->transform();
  if (!followCamera) return;

  // The sign counts: the distance is negative once the camera has passed the name, so the curves
  // can treat both sides differently.
  const float distance = transform().position().z - followCamera->position().z;
  canvasGroup->setAlpha(distanceToAlpha.evaluate(distance));
  engine::Vector3 position = canvasGroup->transform().localPosition();
  position.y = distanceToY.evaluate(distance);
  canvasGroup->transform().setLocalPosition(position);
}
