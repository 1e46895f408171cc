/*
 * Connects one runner, the hero or a bot, with the level around it. Swipes and keys are turned
 * into calls on `ActiveController`, while collisions come back as timed hit flags, throws, camera
 * shakes and effects. `onCreate` selects `BasicRunner` but leaves it disabled; `EnableCharacter`
 * then starts it through `CheckGameMode` and `ChangeActiveController`. Bots share the state and
 * hit flags with the hero, but input, energies, shakes and hit effects are held back by `isPlayer`
 * checks.
 */
#include "game/runner/character/MainCharacterController.hpp"

#include "engine/base/Random.hpp"
#include "engine/base/Registration.hpp"
#include "engine/graphics/ImpulseSource.hpp"
#include "engine/time/Scheduler.hpp"
#include "engine/time/Time.hpp"
#include "engine/ui/Keyboard.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/framework/input/InputActions.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/LevelController.hpp"
#include "game/level/effects/EffectPlayer.hpp"
#include "game/level/objects/LaneObject.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/meta/tables/DifficultyConfigAsset.hpp"
#include "game/opponents/bots/AutopilotController.hpp"
#include "game/presentation/cameras/CameraController.hpp"
#include "game/presentation/world/CurveController.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "game/runner/skills/EnergyController.hpp"
#include "game/runner/skills/GadgetSystem.hpp"
#include "game/runner/skills/StatSystem.hpp"
#include "game/ui/race/NameTag.hpp"
#include "game/ui/race/UiCanvas_PauseMenu.hpp"
#include "game/util/scene/TransformExtensions.hpp"

#include <algorithm>
#include <cmath>

using engine::Ref;
using engine::Vector3;
using MabbetRozadev::CharacterController;

COMPONENT(MainCharacterController, CharacterController);

namespace {

// Looks up the asset at each call instead of keeping a reference, so values read after a reload
// come from the asset that `ResLoad` holds then.
const GeneralConfigsAsset& brainTuning() { return *ResLoad::instance->GeneralConfigs; }

// Modifiers below 1 are raised to 1, so slowdowns drop out and boosts stay. With a base speed of
// 10, a modifier of 0.5 gives 10 and one of 1.5 gives 15.
float unhinderedSpeed(const MovementController& controller) {
  return controller.BaseMovementSpeed() * std::max(1.0f, controller.SpeedUpModifier());
}

// The order matters: the level pointer is tested before it is used, and the later terms are
// evaluated only once the level is initialised.
bool takesPlayersInput() {
  return LevelController::instance && LevelController::instance->InitializeDone() &&
         Main::instance->gameState() == GAMESTATE::Game && !Main::instance->menuIsLoading &&
         !UiCanvas_PauseMenu::MenuActive;
}

// During a lane change two lanes count. With `CurrentLane` 0 and `RequestedLane` 1, a ramp in lane
// 0 or 1 matches, but one in lane -1 does not.
bool isHeadingOnto(const Ref<engine::Transform>& ramp, const MovementController& controller) {
  const std::int32_t lane = LevelController::GetClosestLane(ramp->position().x);
  return lane == controller.CurrentLane || (controller.LaneChangeInProgress && lane == controller.RequestedLane);
}

// Throws the character away from the obstacle and returns the animation for it.
CollisionAnimType throwAside(const MovementController& controller, const LaneObject& obstacle) {
  // Positive if the character's centre has the larger x. An offset of 0.3 leads to `Side_Spin_R`,
  // one of -0.3 to `Side_Spin_L`.
  const float offset = controller.GetCenterInWorld().x - obstacle.GetCenterPosition().x;
  // An almost central hit has no clear side, and the sign of such a tiny offset would be
  // arbitrary, so the character flies back instead.
  if (std::abs(offset) <= 0.01f) {
    LevelController::instance->FlyCharacterBack(controller.transform(), true, true);
    return CollisionAnimType::Fly_Back;
  }
  LevelController::instance->FlyCharacterSide(controller.transform(), offset > 0, true, true);
  return offset > 0 ? CollisionAnimType::Side_Spin_R : CollisionAnimType::Side_Spin_L;
}

void puffAt(const Vector3& place, CollisionAnimType type) {
  const Ref<EffectPlayer> puff =
      LevelController::instance->PlayEffect(ResLoad::EffectTemplates::Effect_Character_Collide_Puff, place);
  // Without an effect object there is nothing to adjust.
  if (!puff) return;
  const auto settings = brainTuning().GetCollisionEffectSettings(type);
  // Both offsets are added to the pose the effect already has, so the settings are relative and
  // not absolute values.
  puff->transform().setPosition(puff->transform().position() + settings.positionOffset);
  puff->transform().setEulerAngles(puff->transform().eulerAngles() + settings.rotationOffset);
}

}  // namespace

void MainCharacterController::onCreate() {
  CharacterController::onCreate();
  cameraImpulseSource = getComponent<engine::ImpulseSource>();
  nameTag = getComponentInChildren<NameTag>(true);
  // The runner has to be disabled at this point, because `ChangeActiveController` calls `Init`
  // only on a controller that is not enabled yet.
  DisableAllControllers();
  ActiveController = BasicRunner;
}

void MainCharacterController::onStart() {
  SetState(CharacterState::Alive);
  SetItemHighJumpEnabled(false);
  SetScale(brainTuning().CharacterScale);
}

void MainCharacterController::onFrame() {
  // A hit at 10 s counts as recent up to and including 12 s. The sum is formed in double, like the
  // stored times.
  const auto isRecent = [](double time) { return engine::Time::time() <= time + double{HitDuration}; };
  // This can only clear the flag, never set it. The start value 0 of `FullHitTime` is therefore
  // not mistaken for a hit in the first two seconds.
  FullHitOn = FullHitOn && isRecent(FullHitTime);
  PartialHitOn = PartialHitOn && isRecent(PartialHitTime);
  // The hit flags above expire even without a level; everything below needs one.
  if (!LevelController::instance) return;
  // A copy of the shared count, refreshed each frame. To change the speed step, go through
  // `IncreaseSpeed`, since a value written here lasts until the next frame.
  Step = RuntimeStatistics::Get(RUNTIMESTAT::SpeedIncreaseCount);
  if (takesPlayersInput()) CheckKeyboardInput();
}

void MainCharacterController::onDestroy() {
  engine::destroy(Shadow);
  CharacterAppearanceAboutToChange();
  CancelContinueTimer();
}

// For a bot this stores the state and nothing else. For the player each call also sets Power to
// `MaxPower`, whatever the new state is, so repeating a call with the same state still has an
// effect.
void MainCharacterController::SetState(CharacterState state) {
  MyState = state;
  if (!isPlayer() || !LevelController::instance) return;
  EnergyController& energies = *LevelController::instance->energyController;
  energies.paused = state != CharacterState::Alive;
  energies.SetEnergyValue(EnergyType::Power, brainTuning().MaxPower);
}

// --- enabling and disabling

void MainCharacterController::EnableCharacter() {
  setEnabled(true);
  // Set before `CheckGameMode`, which then finds `BasicRunner` already selected and has no other
  // controller to disable.
  ActiveController = BasicRunner;
  PreviousController = nullptr;
  // Values from an earlier run would otherwise carry over. A leftover `IsHolding`, for example,
  // would make `HandleHold` refuse the next hold.
  FullHitOn = PartialHitOn = isInvulnerable = IsHolding = false;
  // `onStart` runs only once for the hero, but the energies are paused at the start of every level.
  SetState(CharacterState::Alive);
  if (gadgetSystem) gadgetSystem->setEnabled(true);
  CheckGameMode(0);
}

void MainCharacterController::DisableCharacter() {
  DisableAllControllers();
  setEnabled(false);
  if (gadgetSystem) gadgetSystem->setEnabled(false);
  if (Visuals) Visuals->setLocalRotation({});
}

// `ActiveController` keeps its value, so a disabled runner can still be selected.
void MainCharacterController::DisableAllControllers() {
  if (BasicRunner) BasicRunner->setEnabled(false);
}

void MainCharacterController::CheckGameMode(float changeDistance) {
  // Cleared before the mode is checked, so a mode other than the default one also begins with
  // holds switched off.
  InputActions::instance->ProcessHolds = InputActions::instance->ProcessHoldAfterSwipe = false;
  if (LevelController::instance->CurrentGameMode != GameMode{}) return;
  ChangeActiveController(BasicRunner, changeDistance, true);
  if (isPlayer() && Shadow) Shadow->setActive(true);
  BasicRunner->CheckEnableProcessHolds();
}

void MainCharacterController::ChangeActiveController(
    Ref<MovementController> nextActiveController, float changeDistance, bool changeCurveSettings) {
  // Passing the controller that is already active must not disable it, or it would be initialised
  // again below.
  if (ActiveController && ActiveController != nextActiveController) ActiveController->DisableController();
  PreviousController = std::exchange(ActiveController, nextActiveController);
  // The new controller takes over the lane before `Init` runs, so the change of controller does
  // not change the lane.
  if (PreviousController) ActiveController->CurrentLane = PreviousController->CurrentLane;
  // A controller that is already running keeps its progress: no second `Init`, and the curve
  // settings stay as they are.
  if (ActiveController->enabled()) return;
  ActiveController->setEnabled(true);
  ActiveController->Init(changeDistance);
  if (changeCurveSettings && CurveController::Instance)
    CurveController::Instance->ChangeCurveSettings(&ActiveController->GetCurveSettings());
}

// The scale and the runner's settings were handed over earlier, so new values have to be passed on
// again. Code that calls `brainTuning` at the time of use needs no such step.
void MainCharacterController::GeneralConfigsReload() {
  SetScale(brainTuning().CharacterScale);
  BasicRunner->InitSettings(brainTuning().BasicRunnerSettings);
}

void MainCharacterController::StartAutopilot() {
  SceneObjectExtensions::GetOrAddComponent<AutopilotController>(object())->StartAutoplay();
}

void MainCharacterController::StopAutopilot() { engine::destroy(Ref<Component>(getComponent<AutopilotController>())); }

// Only the controller that is active now is told. One that becomes active later does not get the
// state from here.
void MainCharacterController::SetItemHighJumpEnabled(bool enabled) {
  CharacterController::SetItemHighJumpEnabled(enabled);
  if (ActiveController) ActiveController->SetHighJumpStatus(enabled);
}

void MainCharacterController::DestroyVehicle() {
  CharacterController::DestroyVehicle();
  ActiveController->SetForwardRotation();
}

// --- stats and gadget

void MainCharacterController::SetStat() {
  // The component is added by the first call; later calls initialise the same one again. The `::`
  // is needed because the member has the name of its class.
  if (!StatSystem) StatSystem = object().addComponent<::StatSystem>();
  const Ref<PlayerProgressModule> progress = PlayerProgressModule::instance();
  if (BasicRunner->IsPlayerController) {
    const auto& saved = progress->stats->value;
    return StatSystem->InitStat(saved.run, saved.climb, saved.wallRun);
  }
  const auto& row = ResLoad::instance->difficultyConfig->GetClamped(progress->GetRaceIndexInVictoryRoad(false));
  // One random total is split evenly over the three stats. A draw of 100 gives 33 for each, as the
  // integer division drops the remainder.
  const std::int32_t stat = engine::Random::range(row.minPower, row.maxPower + 1) / 3;
  StatSystem->InitStat(stat, stat, stat);
}

void MainCharacterController::SetGadget(
    const GadgetItem* item, const GadgetProgress& gadgetProgress, const GadgetConfigValue& configValue) {
  // The old gadget is removed at once, so that two gadget systems are never on the object
  // together.
  engine::destroyNow(Ref<Component>(gadgetSystem));
  gadgetSystem = object().addComponent<GadgetSystem>();
  gadgetSystem->InitGadget(BasicRunner, item, gadgetProgress, configValue);
  // The item can only be merged into a body that already has a renderer.
  if (characterRenderer) TryCombineCharacterMesh({}, {}, false, false, -1, -1, item);
}

void MainCharacterController::RechargeGadget(float reduceDuration) {
  if (gadgetSystem) gadgetSystem->ReduceDuration(reduceDuration);
}

// --- swipes and keys

void MainCharacterController::HandleTapEnd() {
  // `Release` also follows a key or tap for which no hold began, so a movement controller must
  // cope with a `Release` without a `Hold`.
  IsHolding = false;
  ActiveController->Release();
}

bool MainCharacterController::HandleHold() {
  if (IsHolding) return false;
  // The controller may refuse. `IsHolding` then stays false, and a later call can try again.
  IsHolding = ActiveController->Hold();
  return IsHolding;
}

// The longer component decides, and a tie goes sideways: (30, -30) moves right by 30, (20, -50)
// slides with 50. Callers have to filter out tiny swipes, because even (0, 0) ends in the left
// branch.
SWIPETYPE MainCharacterController::HandleSwipeInput(float distanceX, float distanceY) {
  if (!isPlayer()) return SWIPETYPE::None;
  const float acrossDistance = std::abs(distanceX);
  const float upDistance = std::abs(distanceY);
  if (acrossDistance >= upDistance && distanceX > 0) {
    ActiveController->MoveRight(acrossDistance);
    lastSwipeType = SWIPETYPE::Right;
  } else if (acrossDistance >= upDistance) {
    ActiveController->MoveLeft(acrossDistance);
    lastSwipeType = SWIPETYPE::Left;
  } else if (distanceY > 0) {
    ActiveController->Jump(upDistance);
    lastSwipeType = SWIPETYPE::Up;
  } else {
    ActiveController->Slide(upDistance);
    // Sliding ends a running hold, whereas the other three directions leave it on.
    if (IsHolding) HandleTapEnd();
    lastSwipeType = SWIPETYPE::Down;
  }
  return lastSwipeType;
}

void MainCharacterController::CheckKeyboardInput() {
  // A key press has no length, so it is passed on as a long swipe.
  constexpr float farSwipe = 1000;
  if (!isPlayer()) return;
  // The four tests are independent. Keys that go down in the same frame are all handled, in the
  // order right, left, up, down.
  if (engine::keyWentDown(engine::Key::Right)) HandleSwipeInput(farSwipe, 0);
  if (engine::keyWentDown(engine::Key::Left)) HandleSwipeInput(-farSwipe, 0);
  if (engine::keyWentDown(engine::Key::Up)) HandleSwipeInput(0, farSwipe);
  if (engine::keyWentDown(engine::Key::Down)) HandleSwipeInput(0, -farSwipe);
  // As with a finger, a hold only has an effect where holds are enabled. For the boost, `PlayerSkills` reads the space
  // bar itself.
  if (engine::keyWentDown(engine::Key::Space) && InputActions::instance->ProcessHolds) HandleHold();
  // `ProcessHolds` is not tested here, so a hold still ends if holds were switched off while the
  // key was down.
  if (engine::keyWentUp(engine::Key::Space)) HandleTapEnd();
}

// --- speeds

float MainCharacterController::GetMovementSpeed() const { return ActiveController->CurrentMovementSpeed(); }

float MainCharacterController::GetDefaultModeMovementSpeed() const { return BasicRunner->CurrentMovementSpeed(); }

float MainCharacterController::GetBaseMovementSpeed() const { return unhinderedSpeed(*ActiveController); }

float MainCharacterController::GetDefaultModeBaseMovementSpeed() const { return unhinderedSpeed(*BasicRunner); }

void MainCharacterController::IncreaseSpeed(bool /*checkMinSpeed*/) {
  // The count starts the last step at `SpeedIncreaseSteps` - 1. With 5 steps it rises from 0 to 4
  // and then stays there.
  if (RuntimeStatistics::Get(RUNTIMESTAT::SpeedIncreaseCount) < brainTuning().SpeedIncreaseSteps - 1)
    RuntimeStatistics::Add(RUNTIMESTAT::SpeedIncreaseCount, 1);
}

// --- hits

void MainCharacterController::HeadOnCollision(Ref<LaneObject> obstacle) {
  MovementController& controller = *ActiveController;
  // Running up a ramp is no hit. The return comes before any flag is set, so the contact leaves no
  // trace.
  if (obstacle->RampCollider && isHeadingOnto(obstacle->RampCollider, controller)) return;
  CollisionAnimType fall = obstacle->GetRandomCollisionAnim();
  // `Side_Spin_Moving` stands for a throw whose direction depends on the point of impact. This
  // happens before the player check because bots are thrown, too.
  if (fall == CollisionAnimType::Side_Spin_Moving) fall = throwAside(controller, *obstacle);
  FullHitTime = engine::Time::time();
  FullHitOn = true;
  // Bots keep the flag and the throw, but cause no shake, sound or effect.
  if (!isPlayer()) return;

  LevelController& level = *LevelController::instance;
  // Multiplayer and levels with more than three lanes share one kind of shake and the puff at the
  // point of contact.
  const bool isWide = level.playMode() == PLAYMODE::multiplayer || level.CurrentLaneCount > 3;
  CameraController::instance->ShakeCamera(
      isWide ? CameraShakeType::Collision_Shake : CameraShakeType::Full_Collision_Shake, 1, 1, isWide);
  // The punch is tried at every hit of the player that gets this far. If it succeeds, its sound
  // replaces both effects below.
  if (controller.PerformPunch(obstacle))
    level.PlayCharacterSound(AudioEffectClips::Character_Hit, true);
  else if (isWide)
    puffAt(obstacle->MyCollider->closestPoint(controller.GetCenterInWorld()), fall);
  else
    level.PlayEffect(ResLoad::EffectTemplates::Character_Hit, transform().position(), transform());
}

void MainCharacterController::SideCollision() {
  // Another hit within `HitDuration` restarts the period.
  PartialHitTime = engine::Time::time();
  PartialHitOn = true;
  if (!isPlayer()) return;
  LevelController::instance->PlayEffect(ResLoad::EffectTemplates::Character_Hit, transform().position(), transform());
  LevelController::instance->PlayCollisionSound(true);
  CameraController::instance->ShakeCamera(CameraShakeType::Side_Collision_Shake);
}

void MainCharacterController::SetInvulnerable(bool on, float duration) {
  // The old timer has to go first, or it would end the new state early. After 5 s requested at
  // time 0 and 10 s at time 3, it would clear the flag at 5 instead of 13.
  InvulnerabilityHandle.kill();
  isInvulnerable = on;
  if (on && duration > 0) InvulnerabilityHandle = engine::Scheduler::shared().start(stayInvulnerable(duration));
}

engine::Routine MainCharacterController::stayInvulnerable(float duration) {
  // Ends at the first frame where the sum reaches `duration`: 0.05 s at 0.02 s per frame takes
  // three frames. `ContinueTimer` counts unscaled time instead.
  for (float elapsed = 0; elapsed < duration; elapsed += MainBase::deltaTime) co_await engine::nextFrame;
  isInvulnerable = false;
}
