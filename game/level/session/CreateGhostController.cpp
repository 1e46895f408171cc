/*
 * Adds a recorded or substitute opponent to the race as a job that the queue polls through
 * `Update`. The job first waits for the template and then for the optional database read, and
 * `placeOpponent` does all the building in a single call. The run is chosen before anything is
 * instantiated, because the run decides which character the new object plays. A missing row or an
 * unplayable recording does not stop the job, whereas a missing template leaves `instance` null.
 */
#include "game/level/session/CreateGhostController.hpp"

#include "engine/scene/SceneObject.hpp"
#include "engine/scene/Transform.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/input/InputHandler.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/LevelController.hpp"
#include "game/level/objects/CollisionAnimType.hpp"
#include "game/opponents/ghosts/GhostDataReader.hpp"
#include "game/opponents/ghosts/GhostDataRecorder.hpp"
#include "game/opponents/ghosts/GhostPlaybackController.hpp"
#include "game/opponents/race/MultiplayerController.hpp"
#include "game/persistence/tables/GhostData.hpp"
#include "game/presentation/characters/CharacterInfoAsset.hpp"
#include "game/runner/character/MainCharacterController.hpp"

namespace {

// Checks the recorded run, which may come from any source.
bool isPlayable(const GhostDataReader& run) {
  // Character ids count from 1: with 8 characters, 1 to 8 pass, and 0 and 9 fail. A negative id
  // would become a huge `size_t`, so the upper bound rejects it too.
  const std::size_t character = run.metaData.characterId;
  return run.IsValid() && character >= 1 && character <= ResLoad::instance->characterInfoAsset->Characters.size();
}

// The metadata comes from the player's own recorder, so the substitute needs no database row.
std::shared_ptr<GhostDataReader> substituteRun(std::int32_t cycle, std::int32_t spot, const engine::Vector3& start) {
  const GhostDataRecorder& own = *LevelController::instance->MainCharacterController_->ghostDataRecorder;
  const Quennet::GhostData::KnockoutData knockout{start, engine::toInt(CollisionAnimType::Col_Front1), {}};
  return std::make_shared<GhostDataReader>(
      GhostDataRecorder::CreateDummyKnockoutData(own.metaData, cycle, spot, knockout), false);
}

}  // namespace

CreateGhostController::CreateGhostController(std::int32_t spot,
    std::int32_t cycle,
    std::shared_ptr<Quennet::Database::ReadGhostData> readGhostData,
    std::shared_ptr<AsyncLoad> loadTemplate)
    : spot(spot),
      cycle(cycle),
      readGhostData(std::move(readGhostData)),
      loadTemplate(std::move(loadTemplate)) {}

JobQueue::JobBase::UPDATE_STATUS CreateGhostController::Update(JobQueue*) {
  if (!loadTemplate->isDone()) return UPDATE_STATUS::YieldFrame;
  if (readGhostData && !readGhostData->isDone()) return UPDATE_STATUS::AsyncLoad;
  // The job ends as `Done` with or without a template. Only the job for cycle 0, spot 0 logs the
  // error, so one missing template does not fill the log with a line per opponent.
  if (loadTemplate->transform())
    placeOpponent();
  else if (spot == 0 && cycle == 0)
    Log::WriteError("Template not found " + loadTemplate->path);
  return UPDATE_STATUS::Done;
}

void CreateGhostController::placeOpponent() {
  // The last round only uses the front row. A run that began further back was recorded in an earlier round.
  const engine::Vector3 start = GhostPlaybackController::GetStartPos(cycle, spot, 0);
  // `row` points into `readGhostData`, which this job keeps alive until after the last use of
  // `row` below.
  const Quennet::Database::GhostData* const row = readGhostData ? readGhostData->ghostData.get() : nullptr;
  std::shared_ptr<GhostDataReader> run = row ? std::make_shared<GhostDataReader>(row->rawData, false) : nullptr;
  // This can only be true if `row` is not null, because `run` is made from nothing else up to
  // here. The read of `row->runId` below relies on that. A substitute gets run id 0.
  const bool recorded = run && isPlayable(*run);
  if (!recorded) run = substituteRun(cycle, spot, start);

  instance = engine::instantiate(&loadTemplate->transform()->object());
  instance->setName(instance->name() + "_cycle" + std::to_string(cycle) + "_spot" + std::to_string(spot));
  instance->transform().setPosition(start);
  const auto character = static_cast<Character>(run->metaData.characterId);
  const engine::Ref<GhostPlaybackController> playback = instance->getComponent<GhostPlaybackController>();
  playback->Init(run,
      character,
      ResLoad::instance->GetCharacterInfo(character).defaultAccessory,
      false,
      cycle,
      recorded ? row->runId : 0);

  // The object and its playback controller are added together, and `opponentsAlive` grows by the
  // same one. `TryRecordGiveUp` derives a placement from that count.
  MultiplayerController& race = *LevelController::instance->multiplayerController;
  race.characterSceneObjects.push_back(instance);
  race.playbackControllers.push_back(playback);
  ++race.opponentsAlive;
  InputHandler::instance->inputUsedForFrameStuck = 0;
}
