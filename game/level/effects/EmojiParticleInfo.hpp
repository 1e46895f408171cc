#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"
#include "engine/time/Tween.hpp"

#include <string_view>

namespace engine {
class Label;
}

// What the audience shows: emojis, and the name of the feat that has earned them. It stays on the camera, so
// its children stand in the view.
class EmojiParticleInfo : public engine::Behaviour {
public:
  // Its children are the particle systems: one that is never used, then like, fire, cool, heart and clap.
  engine::Ref<engine::Transform> particleParent;
  engine::Ref<engine::Label> actionText;

  // The text pops up, rises a little and shrinks away.
  void ShowActionText(std::string_view text);

  void onStart() override;
  void onLateFrame() override;

  FIELDS(particleParent, actionText)

private:
  void shrinkActionText();

  engine::TweenHandle actionTextTween;
  engine::Vector2 actionTextStartPosition;
};
