/*
 * Replays a recorded run on a character. `Init` must come first, because it sets the reader, the
 * settings and the state machine that the other methods use. `UpdateManual` then cuts each frame
 * into short steps: `CheckCurrentIndex` executes the events that are due, which set `position` and
 * `movementStateFlags`, and `SimulatePlayback` moves the runner on between them according to these
 * flags. When the playback has ended, `UpdateDead` lets the runner coast to a stop or fall. If the
 * ghost drives a main character, jumps, slides and lane changes are passed to its `BasicRunner`,
 * and `UpdateManual` does nothing.
 */
#include "game/opponents/ghosts/GhostPlaybackController.hpp"

#include "engine/animation/Animator.hpp"
#include "engine/base/Registration.hpp"
#include "engine/graphics/Renderer.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/LevelController.hpp"
#include "game/level/objects/CollisionAnimType.hpp"
#include "game/opponents/JumpLength.hpp"
#include "game/opponents/bots/AutopilotController.hpp"
#include "game/opponents/ghosts/GhostDataReader.hpp"
#include "game/opponents/ghosts/Multiplayer.hpp"
#include "game/opponents/race/RaceRankingHandling.hpp"
#include "game/presentation/audio/AudioSystem.hpp"
#include "game/presentation/characters/CharacterRenderer.hpp"
#include "game/presentation/world/Background.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "game/runner/states/BasicRunnerState.hpp"
#include "game/runner/states/BasicRunnerStateMachine.hpp"
#include "game/util/gameplay/Gval.hpp"
#include "game/util/maths/VectorExtensions.hpp"

#include <algorithm>

using engine::Vector3;
using Quennet::GhostData::EventType;

COMPONENT(GhostPlaybackController, MabbetRozadev::CharacterController);

static constexpr float largestPlainJump = 1.001f;  // modifier up to which a jump is a normal one
// The move events contain no swipe length, so the main character is given a full swipe.
static constexpr float wholeSwipe = AutopilotController::swipeDistance;

// Returns false for NaN and very large values. A run may come from any source and contain any number.
static bool isPlayable(float value) { return std::abs(value) < 1e6f; }
static bool isPlayable(const Vector3& place) {
  return isPlayable(place.x) && isPlayable(place.y) && isPlayable(place.z);
}

GhostPlaybackController::GhostPlaybackController() = default;
GhostPlaybackController::~GhostPlaybackController() = default;

// Each call also counts a spawn, so it should be made once for each runner. Columns are 3 metres
// apart with column 5 in the middle: index 0 gives column 3 and x -6 in the front row, and index 7
// gives column 5 and x 0 in the row at z 3.
Vector3 GhostPlaybackController::GetStartPos(std::int32_t /*cycle*/, std::int32_t index, std::int32_t round) {
  ++LevelController::currentSpawnCount;
  const auto place = [](std::int32_t column, float z) { return Vector3((column - 5) * 3.0f, 0, z); };
  if (index < 4 || round == 2) return place(index % Multiplayer::MULTIPLAYER_LANE_COUNT + 3, 0);
  return index <= 10 ? place(index - 2, 3) : place(index - 10, 6);
}

// --- the start

void GhostPlaybackController::Init(std::shared_ptr<GhostDataReader> reader,
    Character character,
    AccessoryType accessory,
    bool isMainChar,
    std::int32_t cycle_,
    std::int64_t runId_) {
  MyDataReader = std::move(reader);
  Settings = &ResLoad::instance->GeneralConfigs->BasicRunnerSettings;
  // The character can be a number outside the enum, so anything unusable is replaced before a body
  // is built from it.
  if (character == Character::None || character >= Character::COUNT) character = Character::Mabbet;
  if (isMainChar) {
    currentCharacter = character;
    currentAccessoryType = accessory;
    mainCharacter = getComponent<MainCharacterController>();
    mainCharacter->characterType = CharacterType::Ghost;
    Visuals = mainCharacter->Visuals;
    MyAnimator = mainCharacter->MyAnimator;
  } else {
    buildBody(character, accessory);
    // The start place is taken from the transform, which must therefore be set before `Init`.
    position = transform().position();
    currentLane = LevelController::GetClosestLane(position.x);
  }

  // Clears what an earlier run may have left behind. Without this, an old `deathAnimsStarted`
  // would keep `UpdateManual` from moving the transform.
  movementStateFlags = None;
  currentMovementSpeed = Multiplayer::MULTIPLAYER_BASE_MOVEMENT_SPEED;
  deathAnimsStarted = knockedDown = finished = false;
  pace.reset();
  nextPlaceIndex = 0;
  cycle = cycle_;
  runId = runId_;
  timestampOffsetMicros = Multiplayer::cycleMicros(cycle);
  // The run clock also counts the lobby and the countdown. The playback starts at the first `RunningStateEvent`, when
  // the recorded runner started to run.
  const auto& events = MyDataReader->events;
  const auto go = std::ranges::find(events, EventType::RunningStateEvent, &GhostDataReader::PackedEvent::eventType);
  currentTimestampMicros = go != events.end() ? go->timestampMicros : 0;
  StartPlayback();

  SetItemHighJumpEnabled(false);
  movementSM = std::make_unique<BasicRunnerStateMachine>();
  movementSM->InitializeGhost(MOVEMENTSTATE::Running, *this);
}

void GhostPlaybackController::buildBody(Character character, AccessoryType accessory) {
  characterType = CharacterType::Ghost;
  // A local playback test keeps a body that is already there and builds one only if the object has
  // no children.
  if (!isLocalPlaybackTest || transform().childCount() == 0) InitCharacterController(character);
  if (!isLocalPlaybackTest) {
    Choices slots, colors;
    characterRenderer = Visuals->getComponentInChildren<CharacterRenderer>(true);
    if (characterRenderer) characterRenderer->CheckRendererAssetLoaded(character);
    // Without a loaded renderer asset, the choices keep their defaults and the body is still
    // built.
    if (characterRenderer && characterRenderer->rendererAsset) {
      const Quennet::GhostData::MetaData& header = MyDataReader->metaData;
      characterRenderer->rendererAsset->CustomizationBytesToChoicesArrays(header.customizationSlotChoices.data(),
          header.customizationSlotColors.data(),
          header.CustomizationSlotCount,
          slots,
          colors);
    }
    InitCharacterVisuals(accessory, false, true, slots, colors);
  }
  // Looked up after the visuals have been set up, so that the animator of the finished body is
  // found. Its transform then replaces `Visuals`.
  MyAnimator = getComponentInChildren<engine::Animator>();
  MyAnimator->resetTriggers();
  MyAnimator->setTrigger(PrepareID);
  Visuals = MyAnimator->transform();
}

void GhostPlaybackController::StartPlayback() {
  // A run without remaining events does not start. `CheckCurrentIndex` relies on this, because it
  // reads the current event without checking the index.
  isPlaying = MyDataReader->CurrentIndex < std::ssize(MyDataReader->events);
}

void GhostPlaybackController::ReadFinalPosZ() {
  const auto last = static_cast<std::int32_t>(MyDataReader->events.size()) - 1;
  // For an empty run `last` is -1, so nothing is read and the result is 0. The same holds for a
  // run whose last event is not an accepted end.
  const bool hasEnd = last >= 0 && GhostDataReader::IsLastEventTypeOk(MyDataReader->events[last].eventType);
  const float z = hasEnd ? MyDataReader->ReadKnockoutData(last).pos.z : 0;
  finalPosZ_ = isPlayable(z) ? z : 0;
}

// --- frame update

void GhostPlaybackController::UpdateManual(float seconds, float cameraZ) {
  // Seconds; a long frame is split so that it gives the same result as short ones.
  constexpr float longestStep = 1 / 60.0f;
  // Enough for a frame of about 166 seconds. The limit keeps a huge frame time from blocking the
  // game.
  constexpr int mostSteps = 10'000;
  // A main character is not moved from here, so its transform is left alone.
  if (!isPlaying || mainCharacter) return;
  position = transform().position();
  for (int steps = 0; seconds > 0 && isPlaying; ++steps) {
    if (steps == mostSteps) {
      Log::WriteError("GhostPlaybackController endless loop");
      break;
    }
    const float step = std::min(seconds, longestStep);
    // A frame of 0.04 seconds becomes steps of about 16,667, 16,667 and 6,667 microseconds, so an
    // event is executed at most one step late.
    currentTimestampMicros += engine::toInt32(engine::roundHalfToEven(step * 1e6));
    // Events come before the movement, so that the step starts from the recorded position and with
    // the new flags.
    CheckCurrentIndex();
    SimulatePlayback(step);
    seconds -= step;
    if (isPlaying && position.z >= RaceRankingHandling::instance->finishLineZ) {  // the recorded track was longer
      finish();
      StopPlayback();
    }
  }
  // Once the death animation has started, the transform belongs to `FlyCharacter`, and writing
  // `position` would pull the body back.
  if (MyDataReader->IsValid() && !deathAnimsStarted) transform().setPosition(position);
  UpdateCharacterRenderer(cameraZ);
}

void GhostPlaybackController::UpdateDead() {
  if (finished) return runOut();
  // `FreeFalling` is set by `knockOut` for a runner who dropped off the track. Other knock-outs
  // are not moved here.
  if (hidden || !CheckMovementStateFlag(FreeFalling)) return;
  const Vector3 place = transform().position();
  const float seconds = MainBase::unscaledDeltaTime;
  // Falls at slightly more than 6 metres per second: a frame of 0.02 seconds gives 6.08 * 0.02,
  // about 0.12 metres. The movement ends about 4 metres below the ground.
  if (place.y > LevelController::GetGroundYPos() - 4)
    transform().setPosition(place - Vector3::up * ((seconds * 4 + 6) * seconds));
}

void GhostPlaybackController::runOut() {
  // Once the runner stands still, the method does nothing more, so the idle animation is triggered
  // a single time.
  if (currentMovementSpeed <= 0) return;
  // The deceleration depends on the spot, so that the runners stop at different places.
  const float braking = 22 + 4 * static_cast<float>(std::abs(MyDataReader->metaData.spot) % 6);
  // Spot 8 gives 8 % 6 = 2 and a braking of 30. From 15 metres per second, such a runner stops
  // after half a second and about 3.75 metres.
  currentMovementSpeed -= braking * MainBase::deltaTime;
  // The speed can drop below 0 in the last frame; the limit keeps the runner from sliding
  // backwards.
  position.z += std::max(currentMovementSpeed, 0.0f) * MainBase::deltaTime;
  // The runner may cross the line during a jump, so it is also brought down to the track while it
  // brakes.
  position.y = engine::moveTowards(position.y, 0, std::abs(Settings->DropSpeed) * MainBase::deltaTime);
  if (currentMovementSpeed <= 0) {
    position.y = 0;
    MyAnimator->setTrigger(IdleId);
  }
  transform().setPosition(position);
}

// --- events

void GhostPlaybackController::CheckCurrentIndex() {
  // Applies to one step. It ends the playback if very many events are due at the same time.
  constexpr int mostEvents = 1000;
  GhostDataReader& run = *MyDataReader;
  for (int count = 0;
       isPlaying && currentTimestampMicros >= run.events[run.CurrentIndex].timestampMicros + timestampOffsetMicros;
       ++count) {
    if (count == mostEvents) {
      Log::WriteError("GhostPlaybackController endless loop");
      return StopPlayback();
    }
    ExecuteEventIndex(run.CurrentIndex);
    // The index moves on only if the data is still valid. Reaching the end stops the playback
    // before the loop condition can read past the last event.
    if (!run.IsValid() || ++run.CurrentIndex == std::ssize(run.events)) return StopPlayback();
    // The time of the executed event is used instead of the clock, which may already be a little
    // later, because `position` may have just been set to the place recorded for that time.
    takePace(run.events[run.CurrentIndex - 1].timestampMicros);
  }
}

// Returns nothing for events without a z coordinate, so that `takePace` can look further ahead.
static std::optional<float> recordedZ(GhostDataReader& run, std::int32_t index) {
  using enum EventType;
  switch (run.events[index].eventType) {
    case SpeedUp_PosZ:
    case SpeedDown_PosZ:
    case PermanentSpeedIncrease_PosZ: return run.ReadFloat(index);
    case SyncPosition_Pos3:
    case Knockout_Pos3_AnimId_Vel3:
    case BeginRamp_RampData:
    // These four are read with the same `ReadVector3`, so their data must begin with the position.
    // Jump state events have the phase first and need their own reader.
    case Jump_ModifiedJump: return run.ReadVector3(index).z;
    case ClimbStateEvent_PosZ: return run.ReadClimbData(index).posZ;
    case JumpStateEvent_Pos:
    case JumpStateModifierEvent: return run.ReadJumpData(index).pos.z;
    default: return std::nullopt;
  }
}

// Calculates the speed from the next recorded position. Boosts, stats and gadgets are not recorded as events, so at its
// normal speed the ghost would jump to every recorded position.
void GhostPlaybackController::takePace(std::int64_t fromMicros) {
  // Limits the speed if two recorded positions are far apart but close in time.
  constexpr float fastest = 3 * Multiplayer::MULTIPLAYER_BASE_MOVEMENT_SPEED;
  GhostDataReader& run = *MyDataReader;
  // Stops at a fall, because the duration of the fall says nothing about the speed before it.
  const auto isAim = [&](std::int32_t index) {
    return run.events[index].eventType == EventType::FreeFall || recordedZ(run, index);
  };
  // The index only moves forward, so an aim that is still ahead is kept and events are not
  // searched again for each call.
  nextPlaceIndex = std::max(nextPlaceIndex, run.CurrentIndex);
  while (nextPlaceIndex + 1 < std::ssize(run.events) && !isAim(nextPlaceIndex)) ++nextPlaceIndex;

  const std::optional<float> z = recordedZ(run, nextPlaceIndex);
  const float seconds = static_cast<float>(run.events[nextPlaceIndex].timestampMicros - fromMicros) / 1e6f;
  // Without a usable aim, the ghost falls back to its own speed. If the aim has the same time as
  // the event, the old pace is kept, which avoids a division by 0. From z 100 to a recorded z of
  // 112 in 0.8 seconds, the pace is 15; an aim behind the runner gives 0.
  if (!z || !isPlayable(*z))
    pace.reset();
  else if (seconds > 0)
    pace = engine::clamp((*z - position.z) / seconds, 0, fastest);
}

void GhostPlaybackController::ExecuteEventIndex(std::int32_t index) {
  GhostDataReader& run = *MyDataReader;
  const EventType type = run.events[index].eventType;
  // The three helpers replace one axis and keep the others. An unusable value stops the playback
  // and returns false.
  const auto takeX = [&] { return moveTo({run.ReadFloat(index), position.y, position.z}); };
  const auto takeY = [&] { return moveTo({position.x, run.ReadFloat(index), position.z}); };
  const auto takeZ = [&] { return moveTo({position.x, position.y, run.ReadFloat(index)}); };

  switch (type) {
    case EventType::MoveLeft: return changeLane(-1);
    case EventType::MoveRight: return changeLane(1);
    case EventType::MoveLeft_PosX:
    case EventType::MoveRight_PosX:
      // The position comes first, because the target lane is calculated from it.
      if (takeX()) changeLaneFromHere(type == EventType::MoveLeft_PosX ? -1 : 1);
      return;
    case EventType::SyncPosition_Pos3:
      // Keeps the runner's height above the start of the jump. With a start of 2 and the runner at
      // 5, a sync to 4.5 moves the start to 1.5, so the arc goes on from 4.5.
      jumpStartHeight -= position.y;
      moveTo(run.ReadVector3(index));
      jumpStartHeight += position.y;  // the jump continues from the new height
      currentGroundY = std::min(currentGroundY, position.y);
      currentLane = LevelController::GetClosestLane(position.x);
      // The recorded x is final for this moment, so a lane change still in progress must not pull
      // the runner away from it.
      return ClearMovementStateFlag(LaneChange);

    case EventType::Jump: return jump(1);
    case EventType::Jump_PosY:
      enterState(MOVEMENTSTATE::Jumping);
      takeY();
      return jump(1);
    case EventType::Jump_ModifiedJump: {
      const auto data = run.ReadModifiedJump(index);
      moveTo(data.pos);
      return jump(data.modifier);
    }
    case EventType::JumpStateEvent_Pos:
    case EventType::JumpStateModifierEvent: {
      const auto data = run.ReadJumpData(index);
      enterState(MOVEMENTSTATE::Jumping, data.internalEvent);
      moveTo(data.pos);
      // The plain jump state event has no modifier in its data, so it is read only for the other
      // type.
      return jump(type == EventType::JumpStateEvent_Pos ? 1 : run.ReadModifiedJumpData(index).modifier);
    }

    case EventType::Slide_PosY: takeY(); [[fallthrough]];
    case EventType::Slide: return slide();
    case EventType::Land_PosY: takeY(); return land();
    case EventType::Drop_PosY: takeY(); return drop(0);
    // The ground is set far below the track, so that the runner keeps sinking through the gap.
    case EventType::FreeFall: return drop(-20);
    case EventType::Quickland:
      currentGroundY = 0;
      MyAnimator->setTrigger(LandQuicklyId);
      MyAnimator->setBool(OnGroundId, false);
      // Without this, `stepJump` would keep the runner on its arc and `stepGround` could not apply
      // the fast fall.
      ClearMovementStateFlag(Jump);
      return EnableMovementStateFlag(Quickland);
    case EventType::Roll_PosY:
      takeY();
      // The roll is a landing too: the recorded height becomes the ground, and the arc must end,
      // or the runner would rise again.
      currentGroundY = position.y;
      MyAnimator->setTrigger(RollId);
      MyAnimator->setBool(OnGroundId, true);
      return ClearMovementStateFlag(Jump | Quickland);
    case EventType::BeginRamp_RampData: {
      const auto data = run.ReadRampData(index);
      moveTo(data.pos);
      return takeRamp(data.angle);
    }

    case EventType::SpeedUp_PosZ:
    case EventType::SpeedDown_PosZ:
      takeZ();
      // Other ghosts need no trigger, because their speed follows from the recorded positions.
      if (mainCharacter)
        mainCharacter->BasicRunner->OnSpeedTrigger(
            type == EventType::SpeedUp_PosZ ? GLOBALTYPE::SpeedUpTrigger : GLOBALTYPE::SlowDownTrigger);
      return;
    case EventType::PermanentSpeedIncrease_PosZ:
      takeZ();
      // The speed is set, not multiplied, so repeating the event changes nothing. It is used on
      // ramps and when there is no pace.
      currentMovementSpeed =
          (1 + Multiplayer::MULTIPLAYER_LAP_SPEED_INCREASE_MULTIPLIER) * Multiplayer::MULTIPLAYER_BASE_MOVEMENT_SPEED;
      return;
    case EventType::RunningStateEvent:
      endPoses();
      ClearMovementStateFlag(Jump | Quickland);  // some jumps end on a ramp, or before the runner has begun to rise
      return enterState(MOVEMENTSTATE::Running, run.ReadInt8(index));

    case EventType::WallRun_Pos3: return;  // has no data, although its name says so
    case EventType::WallRun_TransitionOnWallLeft: return runOnWall(-1);
    case EventType::WallRun_TransitionOnWallRight: return runOnWall(1);
    case EventType::WallRun_Jump:
      MyAnimator->setBool(wallRunJumpID, true);
      // The lane number has not changed, so this steers the runner from the wall back to the
      // middle of its current lane.
      beginLaneChange();
      // `jump` is not used here, because its `endPoses` would switch off the wall jump pose set
      // above.
      return leaveGround(1);
    case EventType::ClimbStateEvent: return enterState(MOVEMENTSTATE::WallClimb, run.ReadInt8(index));
    case EventType::ClimbStateEvent_PosZ: {
      const auto data = run.ReadClimbData(index);
      enterState(MOVEMENTSTATE::WallClimb, data.internalEvent);
      moveTo({position.x, position.y, data.posZ});
      return;
    }

    case EventType::Revive_LiftUp:
      MyAnimator->setBool(liftingUpID, true);
      ClearMovementStateFlag(Jump | Quickland);
      return EnableMovementStateFlag(ReviveLift);
    case EventType::Revive_Lift_Fall: return MyAnimator->setBool(liftFallingID, true);
    case EventType::Revive_Lift_Land: return MyAnimator->setBool(liftBounceID, true);
    case EventType::Knockout_Pos3_AnimId_Vel3: {
      const auto data = run.ReadKnockoutData(index);
      // The position must be taken first, because `knockOut` compares it with the finish line.
      if (moveTo(data.pos)) knockOut(data.animationId);
      return;
    }
    // An unknown event is logged and skipped; the playback goes on.
    default:
      Log::WriteError(
          "Unhandled GhostData.EventType: " + std::to_string(engine::toInt(type)) + " " + engine::nameOf(type));
  }
}

// Ends the playback and returns false if `place` is not a valid position.
bool GhostPlaybackController::moveTo(const Vector3& place) {
  isPlayable(place) ? void(position = place) : StopPlayback();
  return isPlayable(place);
}

void GhostPlaybackController::enterState(MOVEMENTSTATE state) {
  // Repeated events of the same state do not clear the flags again, so a climb that is in progress
  // keeps its own.
  if (movementSM->GetCurrentState() == state) return;
  movementSM->SetCurrentState(state);
  if (state != MOVEMENTSTATE::WallClimb) return ClearMovementStateFlag(Climb);
  // Most climbs begin during a jump.
  ClearMovementStateFlag(Jump | Quickland | Ramp);
  EnableMovementStateFlag(Climb);
}

void GhostPlaybackController::enterState(MOVEMENTSTATE state, std::int8_t phase) {
  enterState(state);
  // Done even if the state has not changed, because successive climb events differ only in their
  // phase.
  movementSM->CurrentState()->EnableStatePhaseFlag(static_cast<std::uint8_t>(phase));
}

// A runner can move sideways without an event, and a lane change is also recorded when the runner only returns to the
// middle of its lane. So the target lane is calculated from the current position, unless the runner is already changing
// lane in this direction.
void GhostPlaybackController::changeLaneFromHere(std::int32_t side) {
  // `currentLane` is already the target of a running change, so a second event to the same side
  // continues from there and the runner crosses two lanes.
  const bool goesOn = CheckMovementStateFlag(LaneChange) && (laneChangeTargetPosX - laneChangeStartPosX) * side > 0 &&
                      !LevelController::IsLaneOutOfBounds(currentLane + side);
  if (!goesOn) {
    currentLane = LevelController::GetClosestLane(position.x);
    // If the middle of the closest lane lies on the side of the movement, that middle is the
    // target. With a lane middle at 0 and the runner at 0.5, a move to the left returns to 0. The
    // lane number is shifted back first because `changeLane` adds the side again.
    if ((LevelController::GetLaneXPos(currentLane, 1) - position.x) * side > 0) currentLane -= side;
  }
  changeLane(side);
}

void GhostPlaybackController::changeLane(std::int32_t side) {
  if (mainCharacter)
    return side < 0 ? mainCharacter->BasicRunner->MoveLeft(wholeSwipe)
                    : mainCharacter->BasicRunner->MoveRight(wholeSwipe);
  // There is no middle to steer to outside the track, so the run cannot be continued sensibly.
  if (LevelController::IsLaneOutOfBounds(currentLane + side)) {
    std::string builder;
    Log::WriteError(std::string(side < 0 ? "Ghost MoveLeft" : "Ghost MoveRight") +
                    " target lane out of bounds. Cycle " + std::to_string(cycle) + " spot " +
                    std::to_string(MyDataReader->metaData.spot) + " currentLane " + std::to_string(currentLane) +
                    " pos " + Vector3Extensions::ToStringFull(position, builder) + " currentIndex " +
                    std::to_string(MyDataReader->CurrentIndex));
    return StopPlayback();
  }
  // Must come before `beginLaneChange`, which takes the target from the lane number.
  currentLane += side;
  MyAnimator->setTrigger(side < 0 ? ChangeLaneLeftId : ChangeLaneRightId);
  beginLaneChange();
}

void GhostPlaybackController::beginLaneChange() {
  laneChangeProgress = 0;
  // Starting from the current x, not from a lane middle, avoids a sideways jump when one change
  // follows another.
  laneChangeStartPosX = position.x;
  laneChangeTargetPosX = LevelController::GetLaneXPos(currentLane, 1);
  EnableMovementStateFlag(LaneChange);
}

void GhostPlaybackController::InterruptLaneChange() {
  movement.x = 0;
  ClearMovementStateFlag(LaneChange);
}

void GhostPlaybackController::jump(float modifier) {
  // NaN, 0 and negative modifiers would give a broken arc, and 0 could lead to a division by 0 in
  // `stepJump`.
  if (!isPlayable(modifier) || modifier <= 0) return StopPlayback();
  if (mainCharacter) {
    // Must be set before the call to `Jump` that it is meant for.
    if (modifier > largestPlainJump) mainCharacter->BasicRunner->nextJumpModifier = modifier;
    return mainCharacter->BasicRunner->Jump(wholeSwipe);
  }
  endPoses();
  MyAnimator->setTrigger(JumpId);
  leaveGround(modifier);
}

void GhostPlaybackController::leaveGround(float modifier) {
  jumpModifier = modifier;
  jumpProgress = 0;
  // The arc is measured from here, so the event's position must be set before this method is
  // called.
  jumpStartHeight = position.y;
  currentGroundY = 0;
  MyAnimator->setBool(OnGroundId, false);
  // `LaneChange` is left out on purpose of the arc: a lane change continues in the air.
  ClearMovementStateFlag(Slide | Roll | Quickland | Ramp | WallRun | ReviveLift);
  EnableMovementStateFlag(Jump);
}

void GhostPlaybackController::slide() {
  // The main character runs its own slide, so the flags and the timer below are for other ghosts.
  if (mainCharacter) return mainCharacter->BasicRunner->Slide(wholeSwipe);
  MyAnimator->setTrigger(SlideId);
  slideElapsed = 0;
  // A slide in the air ends the arc, and from then on `stepGround` lowers the runner.
  ClearMovementStateFlag(Jump | Roll | Quickland);
  EnableMovementStateFlag(Slide);
}

void GhostPlaybackController::land() {
  // Callers take the recorded height first, so this is the surface the runner has landed on.
  currentGroundY = position.y;
  endPoses();
  MyAnimator->setBool(OnGroundId, true);
  MyAnimator->setTrigger(LandId);
  ClearMovementStateFlag(Jump | Quickland | Ramp | WallRun | Climb | ReviveLift);
}

// `groundY` is the height to sink to: 0 after a drop to the track, -20 for a free fall.
void GhostPlaybackController::drop(float groundY) {
  currentGroundY = groundY;
  endPoses();
  MyAnimator->setTrigger(DropId);
  MyAnimator->setBool(OnGroundId, false);
  ClearMovementStateFlag(Jump | Roll | Quickland | Ramp | WallRun | Climb | ReviveLift);
}

// An angle of 0 or less means that the runner has left the ramp. It is then on a roof, unless an event before this one
// has made it jump or drop.
void GhostPlaybackController::takeRamp(float angle) {
  // An angle of -1 sets the ground to the current height if the runner was on a ramp, but
  // otherwise leaves the ground of the jump or drop unchanged.
  if (angle > -0.5f || CheckMovementStateFlag(Ramp)) currentGroundY = position.y;
  if (angle < 0.01f) return ClearMovementStateFlag(Ramp);
  // A direction of length 1, with the angle in radians: 0.3 gives about 0.296 upwards and 0.955
  // forwards.
  rampDirection = {0, std::sin(angle), std::cos(angle)};
  EnableMovementStateFlag(Ramp);
}

// -1 is the left wall and 1 the right one. `SimulatePlayback` keeps the height constant while
// `WallRun` is set.
void GhostPlaybackController::runOnWall(float direction) {
  MyAnimator->setBool(wallRunID, true);
  MyAnimator->setFloat(wallRunDirectionID, direction);
  ClearMovementStateFlag(Climb);
  EnableMovementStateFlag(WallRun);
}

// Switches off the poses that stay active until they are reset. A run contains no events for that.
void GhostPlaybackController::endPoses() {
  // A new pose that is switched on with `setBool` and has no end event must be added to this list.
  for (const std::int32_t pose :
      {wallRunID, wallRunJumpID, liftingUpID, liftFallingID, liftBounceID, ClimbCollideId, ClimbingId, ClimbStoppedID})
    MyAnimator->setBool(pose, false);
}

void GhostPlaybackController::finish() {
  finished = true;
  // Ends a jump, a slide or a lane change, so that `runOut` alone decides the movement. The speed
  // is kept, because `runOut` brakes from it.
  movementStateFlags = None;
  MyAnimator->resetTriggers();
  endPoses();
  MyAnimator->setBool(OnGroundId, true);
  MyAnimator->setBool(FinishId, true);
  MyAnimator->setTrigger(RunId);
}

void GhostPlaybackController::knockOut(std::uint8_t animationId) {
  // Every run ends with a knock-out. If the runner is at the finish line, or just before it, the run counts as
  // finished.
  if (!mainCharacter && position.z >= RaceRankingHandling::instance->finishLineZ - 2) return finish();
  currentMovementSpeed = 0;
  pace.reset();
  if (mainCharacter) return;
  LevelController& level = *LevelController::instance;
  const auto fall = static_cast<CollisionAnimType>(animationId);
  MyAnimator->resetTriggers();
  endPoses();
  // Falling through a gap is animated as a drop and continued in `UpdateDead`; the other
  // knock-outs play a death animation chosen by the recorded number.
  if (fall == CollisionAnimType::Drop_Down_Death) {
    movementStateFlags = FreeFalling;
    DisableShadow();
    MyAnimator->setBool(OnGroundId, false);
    MyAnimator->setTrigger(DropId);
    SetCapeBool(OnGroundId, false);
    SetCapeTrigger(DropId);
  } else {
    movementStateFlags = Dead;
    MyAnimator->setInt(DeathAnimTypeId, animationId);
    MyAnimator->setTrigger(DeathId);
    // The transform is normally written at the end of the frame update, but `FlyCharacter` starts
    // from it now.
    transform().setPosition(position);
    // A runner who is knocked out at the start, at z 0 or behind it, is not thrown and stays in
    // place.
    deathAnimsStarted = position.z > 0;
    if (deathAnimsStarted) level.FlyCharacter(transform(), false, fall, false);
  }

  // The distance in front of the player. The effect and the sound are played from 20 metres behind
  // the player up to the background.
  const float lead = position.z - Gval::playerTransform->position().z;
  if (Main::instance->RuntimeStatisticsValues->multiplayerLapID != 0 && lead > -20 &&
      lead < level.levelBackground->backgroundZPos) {
    level.PlayEffect(ResourceNames::EffectTemplates::Effect_Multiplayer_Fail, position);
    AudioSystem::instance->playEffectClip(AudioEffectClips::SFX_Multiplayer_Fail, false);
  }
}

// --- movement between the events

void GhostPlaybackController::SimulatePlayback(float seconds) {
  // The steps below read and replace parts of `movement`, so the forward part must be set before
  // them.
  movement.x = 0;
  // On a ramp, the runner's own speed is used, because it is measured along the slope.
  movement.z = (pace && !CheckMovementStateFlag(Ramp) ? *pace : CurrentMovementSpeed()) * seconds;
  // The last event may just have stopped the playback, and its finish or death animation must not
  // be replaced.
  if (isPlaying) showKnockDown();
  movementSM->CurrentState()->SimulatePlayback(seconds);
  // While climbing, neither step is taken, so the runner does not sink back down the wall.
  if (CheckMovementStateFlag(Jump))
    stepJump(seconds);
  else if (!CheckMovementStateFlag(Climb))
    stepGround(seconds);
  if (CheckMovementStateFlag(LaneChange)) stepLaneChange(seconds);
  if (CheckMovementStateFlag(Slide) && (slideElapsed += seconds) >= 1) ClearMovementStateFlag(Slide);
  // Wall runs and lifts come last because they override what the steps above have calculated.
  if (CheckMovementStateFlag(WallRun)) movement.y = 0;
  if (CheckMovementStateFlag(ReviveLift)) movement.y = movement.z = 0;
  moveTo(position + movement);
}

// Shows a knock-down when the recorded runner comes to a stop on the ground. A run has no event for it, and nothing
// else stops a runner there.
void GhostPlaybackController::showKnockDown() {
  constexpr float crawl = 3;  // metres per second
  const bool isOnFoot = (movementStateFlags & (Jump | WallRun | Climb | ReviveLift)) == 0 &&
                        MyAnimator->getBool(OnGroundId) && position.y <= currentGroundY + 0.1f;
  // Two limits prevent flickering: the runner goes down below 3, stays down at 5 and gets up at 6.
  const bool isDown = isOnFoot && pace && *pace < (knockedDown ? 2 * crawl : crawl);
  // If the runner has left the ground, the state is reset without a trigger, so that the animation
  // of the jump or climb is kept.
  if (std::exchange(knockedDown, isDown) != isDown && isOnFoot)
    MyAnimator->setTrigger(isDown ? BoostCollisionId : RunId);
}

void GhostPlaybackController::stepJump(float seconds) {
  const engine::Curve& arc = jumpModifier > largestPlainJump ? Settings->PogostickJumpCurve : Settings->JumpCurve;
  // The curve gives an absolute height, so the current height is subtracted; `position + movement`
  // then lies on the arc.
  movement.y = jumpStartHeight + jumpModifier * Settings->JumpHeight * arc.evaluate(jumpProgress) - position.y;
  // With a speed of 10 and a length of 8 metres, a step of 0.016 seconds adds 0.02 to the
  // progress. The pace does not influence how long a jump lasts.
  jumpProgress += seconds * Settings->MovementSpeed / jumpLengthAtThisSpeedStep(jumpModifier * Settings->JumpDistance);
  if (jumpProgress >= 1) ClearMovementStateFlag(Jump);
}

void GhostPlaybackController::stepGround(float seconds) {
  if (CheckMovementStateFlag(Ramp)) {
    // `movement.z` is the distance along the slope here. For 0.25 metres at an angle of 0.3, the
    // runner rises by about 0.074 and advances by about 0.239.
    movement = rampDirection * movement.z;
    return;
  }
  const float fallSpeed = CheckMovementStateFlag(Quickland) ? Settings->QuickLandingSpeed : Settings->DropSpeed;
  // The fall ends exactly on the ground: at height 5 over a ground of 4.9, a step of 0.3 is cut to
  // 0.1. A runner below the ground is lifted to it at once, because the difference is negative.
  movement.y = -std::min(position.y - currentGroundY, std::abs(fallSpeed * seconds));
}

void GhostPlaybackController::stepLaneChange(float seconds) {
  laneChangeProgress += seconds / Settings->LaneChangeDuration;
  if (laneChangeProgress < 1) {
    // The curve gives an absolute x, so the current x is subtracted.
    movement.x =
        engine::lerp(
            laneChangeStartPosX, laneChangeTargetPosX, Settings->LaneChangeMovementCurve.evaluate(laneChangeProgress)) -
        position.x;
    return;
  }
  // Sets the exact middle of the lane. `InterruptLaneChange` then clears `movement.x`, so that
  // nothing is added to it in this step.
  position.x = LevelController::GetLaneXPos(currentLane, 1);
  InterruptLaneChange();
}

// --- visibility

void GhostPlaybackController::SetHidden(bool hide, bool playerPassed) {
  constexpr std::int64_t calmMicros = 1'000'000;
  constexpr std::int32_t never = std::numeric_limits<std::int32_t>::max();
  // The player has passed a ghost whose run is over, so its visuals are switched off as a whole.
  // Clearing `characterRenderer` also ends the detail updates.
  if (playerPassed && !isPlaying) {
    Visuals->object().setActive(false);
    characterRenderer = nullptr;
    hidden = true;
    hiddenCooldown = never;
  } else if (hide != hidden) {
    hidden = hide;
    // The state is kept for one second of run time to avoid flickering. The sum is made in 64 bits
    // and limited, because 32 bits hold only about 35 minutes in microseconds.
    hiddenCooldown = static_cast<std::int32_t>(
        std::min<std::int64_t>(LevelController::instance->runDurationMicros + calmMicros, never));
    EnableVisuals(!hide);
  }
}

void GhostPlaybackController::EnableVisuals(bool enable) {
  // The list is collected once, so renderers that are added to the body later are not switched.
  if (myRenderers.empty()) myRenderers = object().getComponentsInChildren<engine::Renderer>();
  for (const auto& renderer : myRenderers)
    if (renderer) renderer->setEnabled(enable);
}

void GhostPlaybackController::UpdateCharacterRenderer(float cameraZ) {
  if (characterRenderer) characterRenderer->UpdateLod(transform().position().z - cameraZ);
}
