#pragma once

#include "engine/content/Asset.hpp"
#include "engine/scene/Behaviour.hpp"

namespace engine {
class Image;
class Material;
}  // namespace engine

// For a button that starts a rewarded video, on a screen that does not control the button itself. While no video is
// available, the button is grey and disabled; if the game has no adverts, it is hidden.
class VideoButton : public engine::Behaviour {
public:
  static void setAvailable(engine::Image& button, bool available, const engine::Asset<engine::Material>& grey);

  void onEnable() override;
  void onFrame() override;

  FIELDS(grey)

private:
  engine::Asset<engine::Material> grey;
};
