/*
 * Keeps the object at the place and rotation of the active camera, and animates the action text in
 * two chained tweens: a pop with a slow rise, then a shrink that ends by hiding the text. One
 * handle holds the tween of either phase, so a new text can interrupt both and start again from
 * the position stored in `onStart`.
 */
#include "game/level/effects/EmojiParticleInfo.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/Camera.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/time/Time.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/RectTransform.hpp"
#include "game/framework/flow/MainBase.hpp"

COMPONENT(EmojiParticleInfo, engine::Behaviour);

void EmojiParticleInfo::onStart() {
  actionTextStartPosition = actionText->getComponent<engine::RectTransform>()->anchoredPosition();
}

void EmojiParticleInfo::onLateFrame() {
  if (!MainBase::ActiveCamera) return;
  const engine::Transform& camera = MainBase::ActiveCamera->transform();
  transform().setPosition(camera.position());
  transform().setRotation(camera.rotation());
}

void EmojiParticleInfo::ShowActionText(std::string_view text) {
  constexpr float popSeconds = 0.75f;
  constexpr float riseSpeed = 0.2f;
  const engine::Ref<engine::RectTransform> label = actionText->getComponent<engine::RectTransform>();
  actionText->setText(text);
  actionText->object().setActive(true);
  // The old tween must end before the reset, or it would go on changing the scale and could hide
  // the new text.
  actionTextTween.cancel();
  label->setLocalScale(engine::Vector3::one);
  label->setAnchoredPosition(actionTextStartPosition);

  engine::TweenOptions options;
  options.onUpdate = [label] {
    // Moves along the label's own up direction, since it turns with the camera. Over 0.75 s this
    // adds up to about 0.15 units.
    label->setPosition(label->position() + label->up() * (riseSpeed * engine::Time::frameTime()));
  };
  options.onDone = [this] { shrinkActionText(); };
  actionTextTween = engine::punchScale(label, engine::Vector3::one, popSeconds, std::move(options));
}

void EmojiParticleInfo::shrinkActionText() {
  constexpr float shrinkSeconds = 0.4f;
  engine::TweenOptions options;
  options.onDone = [this] { actionText->object().setActive(false); };
  // The empty vector is a scale of zero.
  actionTextTween = engine::scaleTo(&actionText->transform(), {}, shrinkSeconds, std::move(options));
}
