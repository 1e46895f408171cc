/*
 * Moves the runner along a rope and throws the handle away afterwards. Entering measures how far
 * the runner is from the rope, and each tick shrinks that difference towards a fixed hanging
 * position while the speed modifier follows a curve. The ride ends when the rope is gone, its end
 * is passed or a slide is requested. Leaving starts a flight and a spinning routine for the
 * handle, and the next ride stops both before it takes the handle back.
 */
#include "game/runner/states/ZiplineState.hpp"

#include "engine/animation/Animator.hpp"
#include "engine/base/Random.hpp"
#include "engine/time/Routine.hpp"
#include "engine/time/Time.hpp"
#include "game/level/objects/Zipline.hpp"
#include "game/presentation/audio/AudioClips.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "game/runner/movement/RunnerSupport.hpp"
#include "game/util/scene/TransformExtensions.hpp"

#include <utility>

using engine::Vector3;
using RunnerSupport::count;
using RunnerSupport::level;

namespace {

constexpr Vector3 targetOffset{0, -1.9f, 0.465f};  // position of the runner relative to the rope
constexpr float hangerFlyTime = 0.65f;
// Must stay below `hangerFlyTime`, because `exitingZipline` is cleared inside the loop that lasts
// that long.
constexpr float ropeIgnoredTime = 0.5f;  // seconds after a ride during which ropes are ignored

// Spins the handle away after a ride and then puts it back.
engine::Routine ExitRoutine(engine::Ref<BasicRunnerController> runner, engine::Ref<engine::Transform> hanger) {
  // The vector is not normalized, so its random length also varies the speed of the spin.
  const Vector3 axis = engine::Random::insideUnitSphere();
  runner->exitingZipline = true;
  for (float seconds = 0; seconds < hangerFlyTime;) {
    seconds += engine::Time::frameTime();
    if (seconds > ropeIgnoredTime) runner->exitingZipline = false;
    // The spin slows down from a factor of 600 at the start to 600 - 400 * 0.65 = 340 at the end.
    if (hanger) hanger->rotate(axis * (engine::Time::frameTime() * (600 - 400 * seconds)));
    co_await engine::nextFrame;
  }
  // The handle may have been destroyed during the flight, so it is tested again after the waiting.
  if (!hanger) co_return;
  hanger->object().setActive(false);
  hanger->setParent(runner->MainController->VehicleParent);
}

}  // namespace

void ZiplineState::OnStateEnter() {
  // A throw left over from the last ride would otherwise go on moving the handle and hide it
  // during this one.
  hangerThrowRoutine.kill();
  exitRoutine.kill();
  if (const engine::Ref<engine::Transform> hanger = runner.MainController->ziplineHanger) {
    hanger->setParent(runner.MainController->VehicleParent);
    TransformExtensions::ResetTransform(hanger);
  }
  if (std::exchange(runner.ziplineQuickEnter, false)) animator().setSpeed(2.25f);
  animator().resetTriggers();
  animator().setTrigger(ZiplineID);
  runner.inZipline = true;
  // Starting from the real distance lets the runner glide into the hanging position without a
  // jump.
  currentOffset = runner.Position() - runner.activeZipline->GetPositionRelative(runner.Position());
  timeElapsed = 0;
  RunnerSupport::record(runner, &GhostDataRecorder::Drop_PosY, runner.Position().y);  // a replay does not know ziplines

  setCamera(FollowerSettingType::Zipline);
  count(RUNTIMESTAT::Ziplines, isPlayer());
  level().PlayZiplineActivateSound(isPlayer());
  level().StopCharacterSoundLooping(AudioEffectLoopingClips::SFX_Zipline, isPlayer());
  level().PlayCharacterSoundLooping(AudioEffectLoopingClips::SFX_Zipline, isPlayer());
}

void ZiplineState::Tick() {
  const engine::Ref<Zipline> rope = runner.activeZipline;
  if (!rope) return runner.OnZiplineStateExit();
  const float seconds = runner.StepTime();
  const Vector3 at = runner.Position();
  timeElapsed += seconds;
  RunnerSupport::recordPosition(runner);

  // The curve limits the step: at a value of 1 and 0.02 seconds, the offset changes by at most
  // 0.5.
  currentOffset =
      engine::moveTowards(currentOffset, targetOffset, settings().ZipBlend.evaluate(timeElapsed) * seconds * 25);
  // The rope is sampled ahead by the z offset. Of the result only x and y are used, since the
  // speed carries the runner forward.
  const Vector3 place = rope->GetPositionRelative(at + Vector3::forward * currentOffset.z) + currentOffset;
  runner.Movement.x = place.x - at.x;
  runner.Movement.y = place.y - at.y;
  runner.SetSpeedUpModifier(1 + settings().ZipSpeedUpCurve.evaluate(timeElapsed));

  if (timeElapsed > 0.2f) {
    if (const engine::Ref<engine::Transform> hanger = runner.MainController->ziplineHanger)
      hanger->object().setActive(true);
    // Eases the faster animation of a quick entry back to normal. A step of 0.02 seconds takes
    // away a tenth of the difference, from 2.25 to 2.125.
    animator().setSpeed(engine::lerp(animator().speed(), 1, seconds * 5));
  }
  if (at.z > rope->GetEndPosition().z) runner.OnZiplineStateExit();
}

void ZiplineState::RequestSlide() { runner.OnZiplineStateExit(); }

void ZiplineState::OnStateExit() {
  animator().setTrigger(ZiplineID);
  animator().setSpeed(1);
  runner.inZipline = false;

  const engine::Ref<engine::Transform> hanger = runner.MainController->ziplineHanger;
  if (hanger) {
    hanger->setParent(level().transform());  // without a parent the handle would not be destroyed with the scene
    hangerThrowRoutine = level().FlyObjectToPos(hanger,
        runner.Position() + Vector3{5, 0, 10},
        hangerFlyTime,
        2,
        /*checkLandingPos=*/true,
        0.4f,
        2,
        /*disableObjects=*/false,
        /*unscaledDeltaTime=*/false);
  }
  // Also started without a handle, because the routine sets and clears `exitingZipline`.
  exitRoutine = runner.startRoutine(ExitRoutine(runner, hanger));
  setCamera(FollowerSettingType::Default);
  level().StopCharacterSoundLooping(AudioEffectLoopingClips::SFX_Zipline, isPlayer());
}
