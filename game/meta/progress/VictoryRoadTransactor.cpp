/*
 * Holds won trophies in one component that outlives scene changes, until they are saved.
 * AddRunTimeTrophies updates the pending count and mirrors it in UnclaimedWinnings, from which
 * onCreate restores it after a restart. PushToData moves the count into the saved progress, then
 * clears both copies.
 */
#include "game/meta/progress/VictoryRoadTransactor.hpp"

#include "engine/base/Registration.hpp"
#include "game/framework/core/Log.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/meta/progress/UnclaimedWinnings.hpp"
#include "game/meta/tables/VictoryRoadAsset.hpp"

#include <algorithm>

COMPONENT(VictoryRoadTransactor, engine::Behaviour);

static engine::Ref<VictoryRoadTransactor> theTransactor;

static const std::vector<VictoryRoadReward>& roadRows() {
  return PlayerProgressModule::instance()->VictoryRoadAsset()->rewards;
}

engine::Ref<VictoryRoadTransactor> VictoryRoadTransactor::Instance() {
  // onCreate sets theTransactor, so the result of addComponent is not needed here.
  if (!theTransactor) engine::SceneObject::create("VictoryRoadTransactor")->addComponent<VictoryRoadTransactor>();
  return theTransactor;
}

void VictoryRoadTransactor::onCreate() {
  if (theTransactor) return Log::WriteWarning("Cannot have more that one instance!");
  theTransactor = this;
  engine::keepAcrossScenes(&object());
  runtTimeThrophies = UnclaimedWinnings::Trophies();
}

std::int32_t VictoryRoadTransactor::TrophiesBeforeRun() const {
  return PlayerProgressModule::instance()->victoryRoadPlayerProgress->value.trophies;
}

std::int32_t VictoryRoadTransactor::l() const { return static_cast<std::int32_t>(roadRows().size()); }

std::int32_t VictoryRoadTransactor::ThropiesMax() const { return roadRows().empty() ? 0 : roadRows().back().unlock; }

void VictoryRoadTransactor::AddRunTimeTrophies(std::int32_t count) {
  // Room is measured from the saved trophies, so the cap applies to all pending ones together:
  // with a maximum of 1000, 980 saved and 5 pending, adding 30 gives 35, which is cut to 20.
  const std::int32_t room = ThropiesMax() - TrophiesBeforeRun();
  if (room > 0) runtTimeThrophies += count;
  runtTimeThrophies = std::min(runtTimeThrophies, room);
  UnclaimedWinnings::SetTrophies(runtTimeThrophies);
}

void VictoryRoadTransactor::PushToData() {
  PlayerProgress::VictoryRoadPlayerProgress& road = *PlayerProgressModule::instance()->victoryRoadPlayerProgress;
  // Must come before ClearRuntime, which sets the count to zero.
  road.value.AddTrophies(runtTimeThrophies);
  road.Save();
  ClearRuntime();
}

void VictoryRoadTransactor::ClearRuntime() {
  runtTimeThrophies = 0;
  UnclaimedWinnings::SetTrophies(0);
}
