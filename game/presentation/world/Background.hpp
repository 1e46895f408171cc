#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"

#include <string>
#include <vector>

namespace Enums {
ENUM(LevelBackground, std::uint8_t, None, City, Multiplayer, Downtown_Greybox, Mexico_Greybox)
}
using Enums::LevelBackground;

// The sky and the distant city behind the track. In a race it is the template in "Backgrounds/" that the race names, in
// a free run that of the site. If the template contains a light, this becomes the light of the level.
class Background : public engine::Behaviour {
public:
  // Where the level keeps the background: its height, and its distance ahead of the player, in metres.
  float backgroundYPos = -10;
  float backgroundZPos = 120;

  // Also true if there is no such template.
  bool IsBackgroundLoaded() const { return backgroundLoaded; }
  // Fades over to another template, through the colour of the fog.
  void ChangeTo(std::string name);
  // Moves city and clouds by one frame, against the bend of the track.
  void UpdateBackground();

  void onEnable() override;

  FIELDS(cityBackgroundHolder,
      cloudsHolder,
      cloudsMinHeight,
      cloudsMaxHeight,
      backgroundYPos,
      backgroundZPos,
      cityBackgrounds,
      clouds,
      screenWidth,
      citySpeedBase,
      cloudSpeedBase,
      cityExtentsX,
      cloudExtentsX)

private:
  engine::Routine load(std::string name);
  engine::Routine fade(float from, float to);
  bool drift(engine::Transform& piece, float speed, float extents) const;

  engine::Ref<engine::Transform> cityBackgroundHolder;
  engine::Ref<engine::Transform> cloudsHolder;
  float cloudsMinHeight = 20;
  float cloudsMaxHeight = 40;
  std::vector<engine::Ref<engine::Transform>> cityBackgrounds;
  std::vector<engine::Ref<engine::Transform>> clouds;
  float screenWidth = 0;
  float citySpeedBase = 0.1f;
  float cloudSpeedBase = 0.3f;
  float cityExtentsX = 0;
  float cloudExtentsX = 0;

  engine::Ref<engine::Transform> loadedBackground;
  std::string currentBackground;
  engine::RoutineHandle loading;
  bool backgroundLoaded = false;
};
