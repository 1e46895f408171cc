#pragma once

#include "engine/base/Curve.hpp"
#include "engine/content/Asset.hpp"
#include "engine/scene/Behaviour.hpp"

#include <string>
#include <string_view>

namespace engine {
class CanvasGroup;
class Label;
class Sprite;
}  // namespace engine

// The name above a character's head, and the portrait that represents the character in the race display. The name fades
// and rises with its distance from the follow camera. Characters have "Templates/GUI/NameTag.template" as a child.
class NameTag : public engine::Behaviour {
public:
  const std::string& _GetName() const;
  void SetName(std::string_view text);
  void _SetName(std::string_view text) { SetName(text); }
  void ShowName();
  void _Show() { ShowName(); }
  void HideName();

  const engine::Asset<engine::Sprite>& _GetPortrait() const { return characterSprite; }
  void SetCharacterSprite(engine::Asset<engine::Sprite> sprite) { characterSprite = std::move(sprite); }
  void _SetPortrait(engine::Asset<engine::Sprite> sprite) { SetCharacterSprite(std::move(sprite)); }

  void onFrame() override;

  FIELDS(distanceToAlpha, distanceToY, canvasGroup, nameTagCanvas, nameTag, characterSprite)

private:
  engine::Curve distanceToAlpha, distanceToY;  // by the distance from the camera along the track, in metres
  engine::Ref<engine::CanvasGroup> canvasGroup;
  engine::Ref<engine::SceneObject> nameTagCanvas;
  engine::Ref<engine::Label> nameTag;
  engine::Asset<engine::Sprite> characterSprite;
  engine::Ref<engine::Transform> followCamera;
};
