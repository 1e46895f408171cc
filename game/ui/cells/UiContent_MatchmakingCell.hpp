#pragma once

#include "engine/content/Asset.hpp"
#include "engine/scene/Behaviour.hpp"

#include <string_view>

namespace engine {
class Animator;
class Image;
class Label;
class Sprite;
}  // namespace engine

// The gadget that a runner uses in the race.
struct UiSubject_Gadget {
  engine::Ref<engine::SceneObject> body;
  engine::Ref<engine::Label> level;
  engine::Ref<engine::Image> frame;
  engine::Ref<engine::Image> icon;
  FIELDS(body, level, frame, icon)
};

// A runner in the lobby before a race.
class UiContent_MatchmakingCell : public engine::Behaviour {
public:
  bool isPlayer = false;
  engine::Ref<engine::Label> nameText;
  engine::Ref<engine::Label> powerText;
  engine::Ref<engine::Image> potraitImage;
  engine::Ref<engine::Animator> animator;
  UiSubject_Gadget gadget;
  FIELDS(isPlayer, nameText, powerText, potraitImage, animator, gadget)

  void SetRunnerName(std::string_view name);
  void SetPower(std::int32_t power);
  void SetPotrait(const engine::Asset<engine::Sprite>& sprite);
  // The level of the gadget; 0 shows no text.
  void SetLevel(std::int32_t level);
  void SetGadgetIcon(const engine::Asset<engine::Sprite>& sprite);
  void SetGadgetFrame(const engine::Asset<engine::Sprite>& sprite);
  void SetGadgetActive(bool active) { gadget.body->setActive(active); }
};
