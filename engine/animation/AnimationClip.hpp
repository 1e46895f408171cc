#pragma once

#include "engine/base/Curve.hpp"
#include "engine/content/Asset.hpp"

#include <cstdint>
#include <string>
#include <vector>

namespace engine {

// One number that a clip moves. In content: ["Body", "position.y", [[0, 0], [0.5, 1], [1, 0]]].
struct AnimationTrack {
  // The child that it moves, names joined with "/"; empty: the animated object itself.
  std::string path;
  // "position.x", "rotation.y" (Euler degrees) and "scale.z" are local; "active" is on above 0.5; anything else is a
  // component's field: "Image.color.a", "Lamp.brightness". What isn't there is left out with a warning.
  std::string value;
  Curve curve;

  FIELDS(path, value, curve)
};

// Calls an operation on the animated object's components when the clip passes its time.
struct AnimationEvent {
  float time = 0;
  std::string operation;
  std::int32_t argument = 0;

  FIELDS(time, operation, argument)
};

// What things do over a few seconds. A clip without tracks is still good for its name and length.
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
