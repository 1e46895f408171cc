#pragma once

#include "engine/base/Curve.hpp"
#include "engine/content/Asset.hpp"
#include "engine/graphics/VirtualCamera.hpp"

#include <vector>

namespace engine {

// A shake before it is scaled and faded.
class ImpulseSignal : public ConfigAsset {
public:
  // Moves in metres along the camera's axes, turns in Euler degrees.
  virtual void sample(float seconds, Vector3& move, Vector3& turn) const = 0;
  // Of its own; 0: endless.
  virtual float duration() const { return 0; }
};

struct NoiseWave {
  float frequency = 1;  // swings a second
  Vector3 move;         // metres
  Vector3 turn;         // degrees

  FIELDS(frequency, move, turn)
};

// Endless, uneven swinging.
class NoiseSignal : public ImpulseSignal {
public:
  std::vector<NoiseWave> waves;

  void sample(float seconds, Vector3& move, Vector3& turn) const override;

  FIELDS(waves)
};

// A movement of its own length.
class CurveSignal : public ImpulseSignal {
public:
  Curve moveX, moveY, moveZ, turnX, turnY, turnZ;

  void sample(float seconds, Vector3& move, Vector3& turn) const override;
  float duration() const override;

  FIELDS(moveX, moveY, moveZ, turnX, turnY, turnZ)
};

// Shakes what the camera brains show.
class ImpulseSource : public Behaviour {
public:
  Asset<ImpulseSignal> rawSignal;
  float sustainTime = 0.2f;  // seconds at full strength
  float decayTime = 0.7f;    // seconds of fading after that
  float gain = 1;

  // One more shake with the present settings; nothing without a signal. It goes on without its source.
  void generate();

  FIELDS(rawSignal, sustainTime, decayTime, gain)
};

// All shakes under way.
class Impulses {
public:
  static bool ignoresTimeScale();
  static void setIgnoreTimeScale(bool ignore);
  // Once a frame.
  static void advance(float seconds);
  // Adds the present shaking to what a camera shows.
  static void shake(CameraState& state);
  static void clear();
};

}  // namespace engine
