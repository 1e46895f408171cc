#pragma once

#include "engine/scene/Component.hpp"

#include <string>

class CharacterRenderer;

namespace engine {
class TimelinePlayer;
class VirtualCamera;
}  // namespace engine

// The settings of a guide. This component is on the root of the guide's template.
class GuideInfo : public engine::Component {
public:
  engine::Ref<engine::TimelinePlayer> director;  // the guide ends when this timeline ends
  engine::Ref<engine::VirtualCamera> StartingCamera, EndCamera;
  engine::Ref<::CharacterRenderer> CharacterRenderer;  // gets the parts of the hero
  std::string GadgetID;                                // empty: no gadget
  FIELDS(director, StartingCamera, EndCamera, CharacterRenderer, GadgetID)
};
