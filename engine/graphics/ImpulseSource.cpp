/*
 * Keeps one list of running shakes for the whole program and adds their sum to a camera's view. An
 * ImpulseSource copies its settings into a new entry, advance ages the entries and drops the
 * finished ones, and Impulses::shake samples each signal at the entry's age and scales it by the
 * strength left.
 */
#include "engine/graphics/ImpulseSource.hpp"

#include "engine/base/Registration.hpp"

#include <algorithm>
#include <cmath>

namespace engine {

ASSET(ImpulseSignal, ConfigAsset);
ASSET(NoiseSignal, ImpulseSignal);
ASSET(CurveSignal, ImpulseSignal);
COMPONENT(ImpulseSource, Behaviour);
OPERATION(ImpulseSource, generate);

namespace {

struct Shake {
  Asset<ImpulseSignal> signal;
  float sustain, decay, gain;
  float age = 0;

  // Full gain until `sustain`, then a fade with the square of the time left. With a sustain of
  // 0.2, a decay of 0.7 and an age of 0.55, `left` is 0.5 and a quarter of the gain remains.
  float strength() const {
    if (age <= sustain) return gain;
    const float left = decay > 0 ? 1 - (age - sustain) / decay : 0;
    return left > 0 ? gain * left * left : 0;
  }
};

std::vector<Shake> shakes;
bool ignoreTimeScale = false;

// Irregular swinging between -1 and 1, different for each channel.
float swing(float phase, int channel) {
  const float shift = 1.7f * static_cast<float>(channel + 1);
  constexpr float turn = 2 * pi;
  // The weights add up to 1, which keeps the result between -1 and 1.
  return 0.6f * std::sin(turn * (phase + shift)) + 0.4f * std::sin(turn * (phase * 1.618f + shift * 2.3f));
}

}  // namespace

void NoiseSignal::sample(float seconds, Vector3& move, Vector3& turn) const {
  for (const NoiseWave& wave : waves) {
    const float phase = seconds * wave.frequency;
    move += wave.move * Vector3(swing(phase, 0), swing(phase, 1), swing(phase, 2));
    turn += wave.turn * Vector3(swing(phase, 3), swing(phase, 4), swing(phase, 5));
  }
}

void CurveSignal::sample(float seconds, Vector3& move, Vector3& turn) const {
  move += {moveX.evaluate(seconds), moveY.evaluate(seconds), moveZ.evaluate(seconds)};
  turn += {turnX.evaluate(seconds), turnY.evaluate(seconds), turnZ.evaluate(seconds)};
}

float CurveSignal::duration() const {
  return std::max(
      {moveX.duration(), moveY.duration(), moveZ.duration(), turnX.duration(), turnY.duration(), turnZ.duration()});
}

void ImpulseSource::generate() {
  if (rawSignal) shakes.push_back({rawSignal, std::max(sustainTime, 0.0f), std::max(decayTime, 0.0f), gain});
}

bool Impulses::ignoresTimeScale() { return ignoreTimeScale; }
void Impulses::setIgnoreTimeScale(bool ignore) { ignoreTimeScale = ignore; }
void Impulses::clear() { shakes.clear(); }

void Impulses::advance(float seconds) {
  for (Shake& shake : shakes) shake.age += seconds;
  std::erase_if(shakes, [](const Shake& shake) { return shake.age >= shake.sustain + shake.decay; });
}

void Impulses::shake(CameraState& state) {
  Vector3 move, turn;
  for (const Shake& shake : shakes) {
    // `sample` adds to what it is given, so each shake needs vectors of its own before its
    // strength scales them.
    Vector3 ownMove, ownTurn;
    shake.signal->sample(shake.age, ownMove, ownTurn);
    move += ownMove * shake.strength();
    turn += ownTurn * shake.strength();
  }
  // Uses the rotation from before the turn, so this must come first.
  state.position += state.rotation * move;
  state.rotation = state.rotation * Quaternion::euler(turn);
}

}  // namespace engine
