// MainCharacterController: the celebration at the end of a mission.

#include "engine/animation/Animator.hpp"
#include "engine/animation/Timeline.hpp"
#include "engine/graphics/Camera.hpp"
#include "engine/graphics/VirtualCamera.hpp"
#include "engine/time/Tween.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/LevelController.hpp"
#include "game/level/blocks/LaneAsset.hpp"
#include "game/level/objects/LaneObject.hpp"
#include "game/presentation/cameras/CameraController.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/character/RunEndScreens.hpp"
#include "game/runner/cutscenes/MissionEnding.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "game/ui/menus/UIController.hpp"
#include "game/util/gameplay/GameUtil.hpp"
#include "game/util/gameplay/Gval.hpp"
#include "game/util/scene/SceneTools.hpp"

#include <array>

using engine::Ref;
using engine::Vector3;

namespace {

constexpr auto confetti = ResLoad::EffectTemplates::Effect_Win_Confetti_in_Game;

// All three conditions must hold: an obstacle trigger, on the obstacle layer, below a lane asset
// of the solid type. An object without such a parent is never solid.
bool isSolidLane(const LaneObject& object) {
  const auto lane = object.getComponentInParents<LaneAsset>();
  return object.ObjectType == LaneObjectType::Obstacle_Trigger && object.object().layer() == Gval::layer_Obstacle &&
         lane && lane->LaneType == LaneType::Solid;
}

// Hides the objects at the place where the hero celebrates. Returns false if one of them is part of the lane itself.
bool clearStage(const Vector3& place, float heroRadius, bool isOwnLane) {
  // The swept box is sized by the lane width and the hero's radius, so it follows changes to
  // either.
  const float lane = LevelController::LaneWidth;
  // There is room for eight hits; further objects would stay visible.
  std::array<engine::RayHit, 8> hits;
  const int count = engine::Physics::boxSweep(
      place, {0.4f * lane, 6 * lane, 3 * heroRadius}, Vector3::forward, 3 * heroRadius, Gval::LayerMask_Ground, hits);
  bool isFree = true;
  for (const engine::RayHit& hit : std::span(hits).first(static_cast<std::size_t>(count))) {
    const Ref<LaneObject> object = GameUtil::GetLaneObjectFromCollider(hit.collider);
    // Colliders that belong to no lane object are left as they are.
    if (!object) continue;
    if (isSolidLane(*object)) {
      isFree = false;
      // Reported for the hero's own lane, because that lane is the fallback of `runOut` and there
      // is no other one to turn to.
      if (isOwnLane && object->LaneObjectGraphics)
        Log::WriteError("Solid lane found on final position on same lane as current, not sure what to do " +
                        Tools::getFullPath(object->transform()));
    }
    // Solid objects are hidden as well. The result merely tells the caller that one was there.
    object->object().setActive(false);
  }
  return isFree;
}

// Sets `duration` to the length of the cutscene in seconds.
engine::Routine startCutscene(TimelineType type, float* duration) {
  const AsyncLoadPtr load = ResLoad::LoadBundleAssetAsync<engine::Transform>(
      "Templates/Cutscenes/" + engine::nameOf(type), ResLoad::TemplateExtension);
  co_await loaded(load);
  // On failure `duration` keeps the caller's value, so `runOut` goes on with the camera's blend
  // time.
  if (!load->transform()) co_return Log::WriteError("No cutscene player found for " + engine::nameOf(type));
  *duration = TimelineController::PlayTimeline(type, load->transform()->object())->duration();
}

// Brings the hero to a standstill and sets `stage` to that place.
engine::Routine runOut(Ref<MainCharacterController> hero, Vector3* stage) {
  const Ref<LevelController> level = LevelController::instance;
  const Ref<BasicRunnerController> runner = hero->BasicRunner;
  // Remembered before anything moves, as the lane to return to if the chosen one is blocked.
  const std::int32_t ownLane = runner->CurrentLane;
  // Clears the track from 4 units ahead of the runner, so that nothing is hit while running out.
  level->DisableLaneObjectsInCurrentBlock(
      runner->Position().z + 4, /*flyOff=*/false, /*force=*/true, /*recordDisabled=*/false);

  // Lane 0 and the blend time apply if there is no `MissionEnding` or its type is `None`. In the
  // latter case its object is hidden, too.
  std::int32_t lane = 0;
  float duration = CameraController::instance->GetDefaultBlendDuration();
  const Ref<MissionEnding> ending = MissionEnding::instance;
  if (ending && ending->timelineType == TimelineType::None) {
    ending->object().setActive(false);
  } else if (ending) {
    lane = LevelController::GetClosestLane(ending->transform().position().x);
    if (lane != ownLane) {
      // The hero changes lanes at once, while the camera needs `duration` to follow. The wait
      // keeps the cutscene from starting before the camera has arrived.
      hero->transform().setPosition(
          {LevelController::GetLaneXPos(lane, 1), level->CurrentGroundY, runner->Position().z});
      CameraController::instance->MoveCameraToLane(lane, hero);
      co_await engine::seconds(duration);
    }
    // Replaces the blend time by the length of the cutscene, which then also sets the pace of the
    // final move.
    co_await startCutscene(ending->timelineType, &duration);
  }

  *stage = {LevelController::GetLaneXPos(lane, 1), level->CurrentGroundY, runner->Position().z};
  // With own lane -1 and a solid object in target lane 0, the hero goes back to lane -1. That is
  // why x is computed again below.
  if (!clearStage(*stage, runner->StandCollider->radius(), lane == ownLane)) lane = ownLane;
  stage->x = LevelController::GetLaneXPos(lane, 1);
  runner->CurrentLane = lane;
  CameraController::instance->MoveCameraToLane(lane, hero);
  // The controller must stop before the tween starts, or both would move the same transform.
  runner->DisableController();
  engine::moveTo(hero->transform(), *stage, duration);
  // The tween runs by itself. Waiting just as long means that the caller resumes when the hero has
  // reached the stage.
  co_await engine::seconds(duration);
}

engine::Routine MissionVictorySequence(Ref<MainCharacterController> hero) {
  const Ref<LevelController> level = LevelController::instance;
  // Whatever controller is active, the steps below work on `BasicRunner`, so it has to take over
  // first.
  hero->ChangeActiveController(hero->BasicRunner, 0, true);
  hero->BasicRunner->ControlState = CONTROLSTATE::InputControl;
  level->RunEnding = true;
  hero->BasicRunner->TargetReached();
  co_await engine::nextFrame;

  // The pool is requested before the run-out and awaited after it, so most of the loading can
  // overlap with the movement.
  const JobQueue::Job confettiPool = level->CreateEffectPool(confetti, 1, level->transform(), 1);
  // Lives in the frame of this routine, so the pointer stays valid while `runOut` is awaited.
  Vector3 stage;
  co_await runOut(hero, &stage);
  const Ref<engine::Animator> animator = hero->MyAnimator;
  animator->setBool(RunnerAnimatorIds::OnGroundId, true);
  // Bots must not move the camera, so it is placed only for the player's character.
  if (const CameraController& cameras = *CameraController::instance; hero->AllowCameraControl())
    cameras.mainCamera->transform().setPosition(cameras.ActiveCamera->transform().position());
  while (confettiPool && !confettiPool->IsDone()) co_await engine::nextFrame;

  level->PlayEffect(confetti, hero->transform().position());
  level->PlayCharacterSound(AudioEffectClips::SFX_Mission_Completed, true);
  RunEndScreens::PlayWinMusic();
  // If the body is hidden, the animation and the wait for it are skipped, and the sequence goes
  // straight on.
  if (hero->Visuals->object().activeSelf()) {
    hero->transform().setRotation({});
    // Old triggers are removed first, so that none of them competes with the goal animation.
    // `GoalType` is set before the trigger that starts it.
    animator->resetTriggers();
    animator->setInt(RunnerAnimatorIds::GoalType, 0);
    animator->setTrigger(RunnerAnimatorIds::CompleteGoalID);
    co_await engine::seconds(animator->clipLength("Super_Brinmo_Comp_Mission_General_Phase_1"));
  }
  // Checked again after the animation, which may have changed the flag or the height. A hero above
  // the stage is put down to `stage.y`.
  if (!animator->getBool(RunnerAnimatorIds::OnGroundId) || hero->transform().position().y > stage.y) {
    animator->setBool(RunnerAnimatorIds::OnGroundId, true);
    hero->BasicRunner->SetY(stage.y);
    Log::WriteError("Final safety check failed, animator was not on ground");
  }
  // Leaves the scene visible for two more seconds before the next screen or round takes over.
  co_await engine::seconds(2);
  RunEndScreens::ShowNext();
}

}  // namespace

void MainCharacterController::PlayMissionVictorySequence() {
  isInvulnerable = true;
  UIController::instance->SetGameplayItemsVisibility(false);
  // Only starts the sequence; the caller continues long before it ends. The level runs the
  // routine, not the hero.
  LevelController::instance->startRoutine(MissionVictorySequence(this));
}
