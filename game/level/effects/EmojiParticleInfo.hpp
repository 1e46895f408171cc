#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"
#include "engine/time/Tween.hpp"

#include <string_view>

namespace engine {
class Label;
}

// Displays the reaction of the audience: emojis, and the name of the move that earned them. It is attached to the
// camera, so its children keep their place on the screen.
class EmojiParticleInfo : public engine::Behaviour {
public:
  // Its children are the particle systems: an unused one, then like, fire, cool, heart and clap.
  engine::Ref<engine::Transform> particleParent;
  engine::Ref<engine::Label> actionText;

  // Shows a text that pops up, rises a little and shrinks away.
  void ShowActionText(std::string_view text);

  void onStart() override;
  void onLateFrame() override;

  FIELDS(particleParent, actionText)

private:
  void shrinkActionText();

  engine::TweenHandle actionTextTween;
  engine::Vector2 actionTextStartPosition;
};
