/*
 * Holds the settings for automated runs as plain data: the reaction to errors, the bounds of the
 * test cases, and the control of frame rate and main thread freezes. It has no logic of its own.
 */
#pragma once

#include "engine/content/Asset.hpp"

#include <cstdint>

// How automated test runs behave.
class AutomationSettingsAssetBase : public engine::ConfigAsset {
public:
  ENUM_IN_CLASS(BehaviourOnError, std::int32_t, Quit, Pause, PauseAndLogState, LogStateAndTryRecover, Custom)

  template <class T> struct Range {
    // Both ends start at 0, and nothing here keeps the minimum below the maximum.
    T minimum{};
    T maximum{};
    FIELDS(minimum, maximum)
  };

  BehaviourOnError behaviourOnError = BehaviourOnError::Quit;
  std::int32_t automationTestCaseMin = 0;
  std::int32_t automationTestCaseMax = 0;
  std::int32_t forceFPS = 0;
  Range<std::int32_t> randomFPS;
  bool fpsLimitEnforced = false;
  bool useMainThreadFreezes = false;
  Range<float> mainThreadFreezeDuration;
  Range<float> mainThreadFreezeCooldown;
  float mainThreadFreezeCounter = 0;

  FIELDS(behaviourOnError,
      automationTestCaseMin,
      automationTestCaseMax,
      forceFPS,
      randomFPS,
      fpsLimitEnforced,
      useMainThreadFreezes,
      mainThreadFreezeDuration,
      mainThreadFreezeCooldown,
      mainThreadFreezeCounter)
};
