#pragma once

#include "engine/base/Curve.hpp"
#include "engine/content/Asset.hpp"
#include "engine/graphics/VirtualCamera.hpp"

#include <vector>

namespace engine {

// A movement that shakes cameras, before it is scaled and faded.
class ImpulseSignal : public ConfigAsset {
public:
  // Adds the movement at this time: `move` in metres along the camera's axes, `turn` in Euler degrees.
  virtual void sample(float seconds, Vector3& move, Vector3& turn) const = 0;
  // In seconds; 0: endless.
  virtual float duration() const { return 0; }
};

struct NoiseWave {
  float frequency = 1;  // swings a second
  Vector3 move;         // metres
  Vector3 turn;         // degrees

  FIELDS(frequency, move, turn)
};

// Swings endlessly and irregularly.
class NoiseSignal : public ImpulseSignal {
public:
  std::vector<NoiseWave> waves;

  void sample(float seconds, Vector3& move, Vector3& turn) const override;

  FIELDS(waves)
};

// Moves along curves; the longest one sets the duration.
class CurveSignal : public ImpulseSignal {
public:
  Curve moveX, moveY, moveZ, turnX, turnY, turnZ;

  void sample(float seconds, Vector3& move, Vector3& turn) const override;
  float duration() const override;

  FIELDS(moveX, moveY, moveZ, turnX, turnY, turnZ)
};

// Shakes the view of all camera brains.
class ImpulseSource : public Behaviour {
public:
  Asset<ImpulseSignal> rawSignal;
  float sustainTime = 0.2f;  // seconds at full strength
  float decayTime = 0.7f;    // seconds of fading after that
  float gain = 1;

  // Starts another shake with the present settings. It goes on without its source. Without a signal nothing happens.
  void generate();

  FIELDS(rawSignal, sustainTime, decayTime, gain)
};

// All shakes that are running.
class Impulses {
public:
  static bool ignoresTimeScale();
  static void setIgnoreTimeScale(bool ignore);
  // Called once a frame.
  static void advance(float seconds);
  // Adds all shakes to the view of a camera.
  static void shake(CameraState& state);
  static void clear();
};

}  // namespace engine
