#pragma once

#include "engine/scene/Behaviour.hpp"

#include <cstdint>

// Holds the trophies that are won but not yet added to the saved ones. The victory road shows how they arrive, if
// necessary after a restart.
class VictoryRoadTransactor : public engine::Behaviour {
public:
  // Creates the object on the first call.
  static engine::Ref<VictoryRoadTransactor> Instance();

  std::int32_t RuntTimeThrophies() const { return runtTimeThrophies; }
  std::int32_t TrophiesBeforeRun() const;
  std::int32_t TrophiesAfterRun() const { return TrophiesBeforeRun() + runtTimeThrophies; }
  // `l` is the number of rows of the road, `ThropiesMax` the number of trophies that its last row requires.
  std::int32_t l() const;
  std::int32_t ThropiesMax() const;

  // Adds won trophies, but never more than the road has room for.
  void AddRunTimeTrophies(std::int32_t count);
  // Adds the won trophies to the saved ones, and saves.
  void PushToData();
  void ClearRuntime();

  void onCreate() override;

private:
  std::int32_t runtTimeThrophies = 0;
};
