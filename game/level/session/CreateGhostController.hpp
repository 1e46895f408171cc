#pragma once

#include "engine/scene/Ref.hpp"
#include "game/framework/core/JobQueue.hpp"
#include "game/opponents/ghosts/GhostDataForward.hpp"

#include <cstdint>
#include <memory>

class AsyncLoad;
namespace engine {
class SceneObject;
}
namespace Quennet::Database {
class ReadGhostData;
}

// A job that places one recorded opponent on the start grid and passes it to the `MultiplayerController`. If there is
// no playable run, the opponent is a substitute that is knocked out at the start.
class CreateGhostController : public JobQueue::JobBase {
public:
  // `readGhostData` may be null.
  CreateGhostController(std::int32_t spot,
      std::int32_t cycle,
      std::shared_ptr<Quennet::Database::ReadGhostData> readGhostData,
      std::shared_ptr<AsyncLoad> loadTemplate);
  UPDATE_STATUS Update(JobQueue* queue) override;

  const std::int32_t spot;
  const std::int32_t cycle;
  engine::Ref<engine::SceneObject> instance;  // the result; null if the template is missing

private:
  void placeOpponent();

  std::shared_ptr<Quennet::Database::ReadGhostData> readGhostData;
  std::shared_ptr<AsyncLoad> loadTemplate;
};
