#include "game/meta/progress/RaceModule.hpp"

#include "engine/base/Registration.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/opponents/race/RacesAsset.hpp"

COMPONENT(RaceModule, engine::Behaviour);

static engine::Ref<RaceModule> instance;

engine::Ref<RaceModule> RaceModule::Instance() {
  if (!instance) engine::SceneObject::create("RaceModule")->addComponent<RaceModule>();
  return instance;
}

void RaceModule::onCreate() {
  instance = this;
  engine::keepAcrossScenes(&object());
  RaceRecordPlayerProgress = engine::createAsset<PlayerProgress::RaceRecordsPlayerProgress>();
  RaceRecordPlayerProgress->Load();
}

const RacesAsset::Race& RaceModule::Race() const {
  const std::vector<RacesAsset::Race>& races = ResLoad::instance->races->playedRaces();
  const auto index = static_cast<std::size_t>(RaceIndex());
  return races.at(index < races.size() ? index : 0);
}

void RaceModule::OffsetRaceIndex(std::int32_t step) {
  const auto count = static_cast<std::int32_t>(ResLoad::instance->races->playedRaces().size());
  if (count > 0) SetRaceIndex((RaceIndex() + count + step % count) % count);
}

void RaceModule::RecordAttempt() {
  RaceRecordPlayerProgress->value.AddRoundAttempt(RaceIndex(), roundsPassed);
  RaceRecordPlayerProgress->Save();
}

void RaceModule::Flush() {
  roundsPassed = 0;
  likesCurrent = 0;
  IsDoubleReward = false;
}
