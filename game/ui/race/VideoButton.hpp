#pragma once

#include "engine/content/Asset.hpp"
#include "engine/scene/Behaviour.hpp"

namespace engine {
class Image;
class Material;
}  // namespace engine

// On a button for a rewarded video whose screen does not look after it: grey and deaf while there is no video, and gone
// in a game without adverts.
class VideoButton : public engine::Behaviour {
public:
  static void setAvailable(engine::Image& button, bool available, const engine::Asset<engine::Material>& grey);

  void onEnable() override;
  void onFrame() override;

  FIELDS(grey)

private:
  engine::Asset<engine::Material> grey;
};
