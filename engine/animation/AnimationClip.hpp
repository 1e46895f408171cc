#pragma once

#include "engine/base/Curve.hpp"
#include "engine/content/Asset.hpp"

#include <cstdint>
#include <string>
#include <vector>

namespace engine {

// One number that a clip moves. In content: ["Body", "position.y", [[0, 0], [0.5, 1], [1, 0]]].
struct AnimationTrack {
  // The object that the track animates, as names joined with "/" below the animated object; empty for that object
  // itself.
  std::string path;
  // "position.x", "rotation.y" (Euler angle in degrees) and "scale.z" are local. "active" switches the object on above
  // 0.5. Anything else is a field of a component, such as "Image.color.a" or "Lamp.brightness". A track that finds
  // nothing to animate is left out with a warning.
  std::string value;
  Curve curve;

  FIELDS(path, value, curve)
};

// Calls an operation of the animated object's components when the clip passes `time`, in seconds.
struct AnimationEvent {
  float time = 0;
  std::string operation;
  std::int32_t argument = 0;

  FIELDS(time, operation, argument)
};

// Changes values over a few seconds. A clip without tracks can still be used for its name, length and events.
class AnimationClip : public AssetObject {
public:
  float length = 1;  // seconds
  float frameRate = 30;
  bool loop = false;
  std::vector<AnimationTrack> tracks;
  std::vector<AnimationEvent> events;

  FIELDS(length, frameRate, loop, tracks, events)
};

}  // namespace engine
