#pragma once

#include "engine/scene/Component.hpp"

#include <string>

class CharacterRenderer;

namespace engine {
class TimelinePlayer;
class VirtualCamera;
}  // namespace engine

// On the root of a guide's template.
class GuideInfo : public engine::Component {
public:
  engine::Ref<engine::TimelinePlayer> director;  // the guide ends with it
  engine::Ref<engine::VirtualCamera> StartingCamera, EndCamera;
  engine::Ref<::CharacterRenderer> CharacterRenderer;  // is put together as the hero
  std::string GadgetID;                                // empty: none
  FIELDS(director, StartingCamera, EndCamera, CharacterRenderer, GadgetID)
};
