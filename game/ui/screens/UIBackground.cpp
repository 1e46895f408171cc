/*
 * Switches a background canvas between drawing above the scene and drawing through its own camera,
 * which is detached from the hierarchy for that time.
 */
#include "game/ui/screens/UIBackground.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/Camera.hpp"
#include "engine/ui/Canvas.hpp"
#include "game/framework/flow/MainBase.hpp"

using engine::Canvas;

COMPONENT(UIBackground, engine::Behaviour);

void UIBackground::ChangeToScreenSpaceCamera() {
  if (!PanelCamera) return;
  PanelCamera->setParent({}, true);
  const auto canvas = getComponent<Canvas>();
  canvas->setMode(Canvas::Mode::Camera);
  canvas->setPlaneDistance(10);
  canvas->setCamera(PanelCamera->getComponent<engine::Camera>());
  PanelCamera->object().setActive(true);
}

void UIBackground::ChangeToOverlayCamera() {
  getComponent<Canvas>()->setMode(Canvas::Mode::Overlay);
  if (PanelCamera) PanelCamera->object().setActive(false);
}

void UIBackground::onDestroy() {
  // A detached camera is no child of this object and would outlive it, so it is destroyed here,
  // except while quitting.
  if (PanelCamera && !MainBase::quitting) engine::destroy(&PanelCamera->object());
}
