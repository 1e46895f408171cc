// Junctions. A runner never turns: the whole track turns until the chosen branch lies straight ahead.

#include "game/level/track/Junctions.hpp"

#include "engine/scene/SceneObject.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/RuntimeStatisticsBase.hpp"
#include "game/framework/resources/ResLoadBase.hpp"
#include "game/level/LevelController.hpp"
#include "game/level/blocks/Block.hpp"
#include "game/level/blocks/BlockPromise.hpp"
#include "game/level/track/GenerationJobs.hpp"
#include "game/level/track/SiteTemplate.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "game/runner/paths/PathSliceBuilder.hpp"
#include "game/util/scene/TransformExtensions.hpp"
#include "game/util/text/ValueText.hpp"

#include <algorithm>

namespace JobQueueJobs {

namespace {

// Turns the blocks about a pivot while the runner keeps its heading. State 0 waits for the whole
// route, later calls turn it a little each frame, and the last call sets the exact angle and
// queues JunctionRotationDone, which sorts out the blocks.
class JunctionRotation : public JobQueue::JobBase {
public:
  JunctionRotation(MovementDirection direction, std::shared_ptr<BlockPromise> blockPromise, Site site)
      : direction(direction),
        blockPromise(std::move(blockPromise)),
        site(site) {}

  UPDATE_STATUS Update(JobQueue* queue) override {
    LevelController& level = *LevelController::instance;
    if (State == 0) {
      // The start placement of each block in the route is read next, so all of them must exist by
      // now.
      if (!level.AllBlocksActivated()) return UPDATE_STATUS::YieldFrame;
      begin(level);
      State = 1;
    }
    if (rTime < inTime) {
      rTime += engine::Time::frameTime();
      // The fraction is limited to 1: with inTime 0.5 and rTime 0.52 it would be 1.04 and turn too
      // far. The frame that reaches inTime still yields, and the turn is finished in the next
      // call.
      turnTo(level, engine::lerp(fromAngle, toAngle, std::min(rTime / inTime, 1.0f)));
      return UPDATE_STATUS::YieldFrame;
    }
    end(level);
    // Created only now, because its constructor records the player's z as the start of the
    // distance run while tidying.
    const auto tidy = std::make_shared<JunctionRotationDone>(blockPromise);
    tidy->RandomIndex = RandomIndex;
    queue->AddToQueue(tidy);
    return UPDATE_STATUS::Done;
  }

private:
  // The placement from before the turn. Each frame is calculated from it and not from the last
  // frame, so rounding errors do not add up.
  struct Turning {
    std::shared_ptr<BlockPromise> promise;
    engine::Placement start;
  };

  // Taken from the junction's own template, because the level's current site has already changed
  // when this is used.
  const SiteTemplate& oldSite() const { return *LevelController::GetSiteTemplate(blockPromise->Template->Site); }

  void begin(LevelController& level) {
    level.ChangeCurrentSiteTemplate(LevelController::GetSiteTemplate(site));
    BlockPromise::Junction& junction = *blockPromise->MyJunction;
    const engine::Vector3 offset = oldSite().BlockOffsetAfterJunction;
    const float radius = offset.x + junction.JunctionRotatorXOffset;
    MovementController& runner = *level.MainCharacterController_->ActiveController;
    // The turn lasts as long as the runner needs for the radius at base speed: 6 units at speed 12
    // take 0.5 seconds.
    inTime = radius / runner.BaseMovementSpeed();

    const std::int32_t side = direction == MovementDirection::Right ? 1 : -1;
    level.BlockGenYPosition = junction.AlternativeRouteBlockGenY(direction);
    // The pivot lies one radius to the side of the chosen branch, positive x for right and
    // negative x for left.
    rotatorPos = {radius * static_cast<float>(side),
        level.BlockGenYPosition,
        junction.AlternativeRouteStartZPos(direction) - offset.z + junction.JunctionRotatorZOffset};
    level.JunctionRotator->setPosition(rotatorPos);
    runner.WarpToLane(side, ResLoadBase::_instance->GeneralConfigs->MovementTransitionDuration);
    junction.AlternativeRouteTaken(direction);

    // The angle is negated because the track turns back by as much as the branch turns away. A
    // branch at 90 degrees turns the track by -90.
    const engine::Vector3 degrees(0, -junction.AlternativeRouteDirectionYAngle(direction), 0);
    fromAngle = level.transform().rotation();
    toAngle = engine::Quaternion::euler(level.JunctionRotator->eulerAngles() + degrees);
    for (const std::shared_ptr<BlockPromise>& promise : level.ActiveBlocks) {
      const engine::Transform& block = promise->Block->transform();
      transformsToRotate.push_back({promise, {block.position(), block.localRotation()}});
    }
  }

  void turnTo(LevelController& level, const engine::Quaternion& angle) const {
    for (const auto& [promise, start] : transformsToRotate) {
      // Only the offset from the pivot is rotated. With the pivot at z 100 and a block at z 110 on
      // the same x, a half turn would put the block at z 90.
      promise->Block->transform().setPosition(rotatorPos + angle * (start.position - rotatorPos));
      promise->Block->transform().setLocalRotation(start.rotation * angle);
    }
    level.RotateAllCollectables();
  }

  void end(LevelController& level) const {
    level.JunctionRotator->setRotation(toAngle);
    turnTo(level, toAngle);
    // So far only the blocks have moved. The promises still hold their positions from before the
    // turn and must catch up before the route is measured again.
    for (const Turning& one : transformsToRotate) one.promise->Position = one.promise->Block->transform().position();
    MainCharacterController& player = *level.MainCharacterController_;
    // A very short turn is only logged; the steps below still finish it.
    if (rTime < 0.1f)
      Log::WriteError(
          "Pause, something went wrong. InTime: " + toText(inTime) +
          "  CurrentSiteTemplate.site: " + engine::nameOf(oldSite().site) +
          " CurrentSiteTemplate.BlockOffsetAfterJunction.x: " + toText(oldSite().BlockOffsetAfterJunction.x) +
          " Speed: " + toText(player.ActiveController->BaseMovementSpeed()));
    PathSliceBuilder::Instance->ResetToNewYHeight(level.CurrentGroundY);
    player.Continue();
  }

  const MovementDirection direction;
  const std::shared_ptr<BlockPromise> blockPromise;
  const Site site;
  float inTime = 0;  // duration of the turn in seconds
  float rTime = 0;   // seconds since the turn began
  engine::Quaternion fromAngle, toAngle;
  engine::Vector3 rotatorPos;
  std::vector<Turning> transformsToRotate;
};

}  // namespace

JunctionRotationDone::JunctionRotationDone(std::shared_ptr<BlockPromise> blockPromise)
    : blockPromise(std::move(blockPromise)),
      playerPosZ(LevelController::instance->playerPosition().z) {}

JobQueue::JobBase::UPDATE_STATUS JunctionRotationDone::Update(JobQueue*) {
  LevelController& level = *LevelController::instance;
  // Runs once, before the first block is looked at, and only after a turn.
  if (blockPromise && Index == 0) level.ResetPowerUpLimits();
  if (Index >= std::ssize(level.ActiveBlocks)) {
    if (blockPromise) goOn();
    return UPDATE_STATUS::Done;
  }
  // Index walks along the route, one promise per call. Disabled blocks stay in ActiveBlocks, so
  // the walk does not skip any.
  BlockPromise& promise = *level.ActiveBlocks[Index++];
  if (promise.Activated()) blockPromise ? tidyAfterTurn(promise) : tidyAfterPassing(promise);
  return UPDATE_STATUS::CallAgain;
}

void JunctionRotationDone::DisableBlock(Block& block) {
  block.object().setActive(false);
  // After a turn the current site is already the one behind the junction, so blocks of the old
  // site are marked for destruction if the site has changed.
  const bool ofThisSite = block.MyBlockTemplate->Site == LevelController::instance->CurrentSite();
  block.MyStatus = ofThisSite ? ObjectStatus::ToBePooled : ObjectStatus::ToBeDestoyed;
}

void JunctionRotationDone::tidyAfterTurn(BlockPromise& promise) {
  Block& block = *promise.Block;
  engine::Transform& transform = block.transform();
  // Only blocks on a branch of this very junction can stay. The old main route and other
  // junctions' branches are switched off.
  if (!block.AlternativeRoute || promise.MyJunctionRoot != blockPromise) return DisableBlock(block);
  // The limit 0.4 allows about 66 degrees off straight ahead. With branches at right angles, the
  // chosen one now has about 1 and the opposite one about -1.
  if (transform.forward().z > 0.4f) {
    // Setting x and rotation to exact values removes what the turn left over.
    TransformExtensions::SetLocalX(&transform, 0);
    transform.setLocalRotation({});
  } else if (promise.Template->TransitionBlock) {
    const float pivotX = LevelController::instance->JunctionRotator->localPosition().x;
    TransformExtensions::SetLocalX(&transform, pivotX + blockPromise->MyJunction->JunctionRotatorZOffset);
  } else {
    return DisableBlock(block);
  }
  block.SetAsDefaultRoute();
  // Read after the corrections above, so that the promise and the range below match the final
  // place of the block.
  promise.Position = transform.position();
  zMin = std::min(zMin, promise.Position.z);
  zMax = std::max(zMax, promise.EndZ());
}

// Junction blocks stay. Branch blocks go at once, others only when they are more than 50 behind:
// with an end at z 200, the slowest runner must be past z 250.
void JunctionRotationDone::tidyAfterPassing(BlockPromise& promise) {
  if (promise.MyJunction) return;
  const float behind = LevelController::instance->slowestRunnerZ() - promise.EndZ();
  if (promise.MyJunctionRoot || behind > LevelController_CheckActivesForPooling::minDistanceBackwards)
    DisableBlock(*promise.Block);
}

void JunctionRotationDone::goOn() const {
  LevelController& level = *LevelController::instance;
  level.RotatingWithJunction = false;
  level.MainCharacterController_->ActiveController->ForgetCollision();
  level.MainCharacterController_->BasicRunner->ForgetCollision();
  // If no block has stayed, the range is still minus infinity and the clamp turns it into 0.
  const float laidOut = std::clamp(zMax - zMin, 0.0f, 1000.0f);
  const float ran = level.playerPosition().z - playerPosZ;
  // With 300 units laid out and 20 run since the turn, the site timer gets 320 and the check
  // counter below gets 280.
  level.SetSiteDistanceTimer(level.CurrentSite(), ran + laidOut);
  level.BlockGenerationOnHoldUntil = -LevelController::infinity;
  level.ResetCheckPosDistanceCounter(laidOut - ran);
  // The next turn adds its angle to the pivot's rotation, so that has to start from zero again.
  // The reset must wait until here, because tidyAfterTurn reads the pivot's x.
  level.JunctionRotator->setPosition({});
  level.JunctionRotator->setRotation({});
  level.CheckEnergyCheckpointMissed();
}

}  // namespace JobQueueJobs

void LevelController::JunctionEntered(GLOBALTYPE JunctionDirection, const Promise& blockPromise, Site site) {
  const bool right = JunctionDirection == GLOBALTYPE::Junction_Right;
  // A second entry during a turn, a direction other than left or right, or a block without a
  // junction is refused before anything changes.
  if (RotatingWithJunction || (!right && JunctionDirection != GLOBALTYPE::Junction_Left) || !blockPromise->MyJunction)
    return Log::WriteError(
        "Tried to enter junction even when transition was already on going or JunctionDirection was bad!");
  MovementController& runner = *MainCharacterController_->ActiveController;
  runner.ForceStopAllMovement();
  runner.CancelJump(ResLoadBase::_instance->GeneralConfigs->MovementTransitionDuration, true, false);
  // Generation stops until goOn lifts the hold. A block added after the turn has begun would not
  // be among the recorded placements and would not turn with the rest.
  BlockGenerationOnHoldUntil = infinity;
  RotatingWithJunction = true;
  const auto job = std::make_shared<JobQueueJobs::JunctionRotation>(
      right ? MovementDirection::Right : MovementDirection::Left, blockPromise, site);
  job->RandomIndex = RANDOMGENS::BasicRunnerController;
  MyJobQueue.AddToQueue(job);
  RuntimeStatisticsBase::Add(RUNTIMESTAT::JunctionsTaken, 1);
  ExitingBlockBecauseOfTransition(blockPromise->Block);
}
