#pragma once

#include "engine/scene/Behaviour.hpp"

#include <cstdint>

// Trophies that are won but uncounted: the victory road shows them arrive, if need be after a restart.
class VictoryRoadTransactor : public engine::Behaviour {
public:
  // Made when it is first asked for.
  static engine::Ref<VictoryRoadTransactor> Instance();

  std::int32_t RuntTimeThrophies() const { return runtTimeThrophies; }
  std::int32_t TrophiesBeforeRun() const;
  std::int32_t TrophiesAfterRun() const { return TrophiesBeforeRun() + runtTimeThrophies; }
  // The number of rows of the road, and what its last one asks for.
  std::int32_t l() const;
  std::int32_t ThropiesMax() const;

  // No further than the end of the road.
  void AddRunTimeTrophies(std::int32_t count);
  // Adds them to the saved ones, and saves.
  void PushToData();
  void ClearRuntime();

  void onCreate() override;

private:
  std::int32_t runtTimeThrophies = 0;
};
