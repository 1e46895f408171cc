// GhostDataRecorder::CreateRandom: creates a run that was not recorded, but that would be possible for a runner.

#include "engine/base/Random.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/opponents/ghosts/GhostDataRecorder.hpp"
#include "game/opponents/ghosts/GhostPlaybackController.hpp"
#include "game/opponents/ghosts/Multiplayer.hpp"

namespace Quennet::GhostData {
namespace {

using engine::Random;

// Holds the state of an imaginary runner and reports each step to the recorder. Both public
// actions first call `runOn`, which moves the clock and `at.z` together, and then record one
// event, stamped with the end of the step. `jumping`, `dropping` and `onRamp` carry over and
// restrict what may follow.
class SyntheticRunner {
public:
  // The lane is the remainder of the spot, so with 3 lanes spot 7 starts in lane 1. The spot in
  // `metaData` must be final by now.
  SyntheticRunner(GhostDataRecorder& recorder_, const engine::Vector3& start)
      : at(start),
        recorder(recorder_),
        lane(recorder_.metaData.spot % Multiplayer::MULTIPLAYER_LANE_COUNT) {}

  engine::Vector3 at;
  std::int32_t micros = 0;

  void doSomething() {
    // Whole frames until a ramp has lifted the runner by about `roofHeight`: at speed 30 it is
    // 4.35 / 21.2 * 60 = 12.3, so 12. Only used while `onRamp`.
    const float framesOnRamp = engine::roundHalfToEven(roofHeight / (speed * slope) * 60);
    const float seconds = runOn(jumping  ? Random::range(30, 60)
                                : onRamp ? engine::toInt32(framesOnRamp)
                                         : Random::range(1, 200));
    record(turnedAtLimits(choose()), seconds);
  }

  void fall() {
    runOn(Random::range(1, 200));
    const engine::Vector3 velocity{
        Random::range(-1.0f, 1.0f), 2 * std::abs(Random::range(-1.0f, 1.0f)), Random::range(-1.0f, 1.0f)};
    recorder.Knockout_Pos3_AnimId_Vel3(micros, {at, 0, velocity});
  }

private:
  using enum EventType;
  static constexpr float layerHeight = 2.175f, roofHeight = 4.35f;
  static constexpr float slope = 0.70710677f;  // sine of the angle of a ramp
  static constexpr float laneWidth = 3, speedStep = 2.5f;

  float runOn(int frames) {
    const float seconds = frames / 60.0f;
    micros = static_cast<std::int32_t>(micros + static_cast<std::int64_t>(engine::roundHalfToEven(seconds * 1e6)));
    at.z += speed * seconds;
    return seconds;
  }

  // Continues or closes an open jump, drop or ramp before a new action can start. Otherwise draws
  // until a type fits the current height.
  EventType choose() const {
    if (jumping) return Random::range(0, 2) == 0 ? Land_PosY : Quickland;
    if (dropping) return Land_PosY;
    if (quickLanded) return Roll_PosY;
    if (onRamp) return BeginRamp_RampData;
    const bool onRoof = at.y >= roofHeight;
    while (true) {
      const auto type = static_cast<EventType>(Random::range(1, 20));
      // A landing needs a jump or drop before it, and a knockout ends the run, so neither may be
      // drawn here.
      if (type == Knockout_Pos3_AnimId_Vel3 || type == Land_PosY || type == Roll_PosY || type == Quickland) continue;
      if ((type == Drop_PosY && at.y < 0.01f) || (type == BeginRamp_RampData && onRoof)) continue;
      // No jump starts from a roof; it becomes a drop. With ramps excluded there as well, the
      // height cannot climb without end.
      return onRoof && (type == Jump || type == Jump_PosY) ? Drop_PosY : type;
    }
  }

  // Mirrors a move that would leave the track, and a speed change beyond the limits. With steps of
  // 2.5, a speed that starts between 17.5 and 62.5 stays there, which also keeps the divisor in
  // `doSomething` above zero.
  EventType turnedAtLimits(EventType type) const {
    const bool leftmost = lane <= 0, rightmost = lane >= Multiplayer::MULTIPLAYER_LANE_COUNT - 1;
    switch (type) {
      case MoveLeft: return leftmost ? MoveRight : type;
      case MoveLeft_PosX: return leftmost ? MoveRight_PosX : type;
      case MoveRight: return rightmost ? MoveLeft : type;
      case MoveRight_PosX: return rightmost ? MoveLeft_PosX : type;
      case SpeedUp_PosZ: return speed >= 60 ? SpeedDown_PosZ : type;
      case SpeedDown_PosZ: return speed <= 20 ? SpeedUp_PosZ : type;
      default: return type;
    }
  }

  void changeLane(std::int32_t side) {
    lane += side;
    at.x += side * laneWidth;
  }

  // Moves, jumps and speed changes are recorded before the state changes, so the event holds the
  // place where the action begins. `land` and `takeOrLeaveRamp` work the other way round and
  // record the new height.
  void record(EventType type, float seconds) {
    // clang-format off
    switch (type) {
      case MoveLeft:          recorder.MoveLeft(micros);             changeLane(-1);      break;
      case MoveLeft_PosX:     recorder.MoveLeft_PosX(micros, at.x);  changeLane(-1);      break;
      case MoveRight:         recorder.MoveRight(micros);            changeLane(1);       break;
      case MoveRight_PosX:    recorder.MoveRight_PosX(micros, at.x); changeLane(1);       break;
      case Jump:              recorder.Jump(micros);                 jumping = true;      break;
      case Jump_PosY:         recorder.Jump_PosY(micros, at.y);      jumping = true;      break;
      case Drop_PosY:         recorder.Drop_PosY(micros, at.y);      dropping = true;     break;
      case Quickland:         recorder.Quickland(micros);            quickLanded = true;  break;
      case SpeedUp_PosZ:      recorder.SpeedUp_PosZ(micros, at.z);   speed += speedStep;  break;
      case SpeedDown_PosZ:    recorder.SpeedDown_PosZ(micros, at.z); speed -= speedStep;  break;
      case Slide:             recorder.Slide(micros);                                     break;
      case Slide_PosY:        recorder.Slide_PosY(micros, at.y);                          break;
      case Roll_PosY:         recorder.Roll_PosY(micros, at.y);                           break;
      case SyncPosition_Pos3: recorder.SyncPosition_Pos3(micros, at.x, at.y, at.z);       break;
      case Jump_ModifiedJump: recorder.Jump_ModifiedJump(micros, {at, 2});                break;
      case Land_PosY:          land();                                                    break;
      case BeginRamp_RampData: takeOrLeaveRamp(seconds);                                  break;
      default:                recorder.PermanentSpeedIncrease_PosZ(micros, at.z);
    }
    // clang-format on
  }

  void land() {
    // A drop ends on the ground from any height, while a jump ends one layer higher: from 0 to
    // 2.175, and from there to 4.35, which counts as a roof.
    at.y = dropping ? 0 : at.y + layerHeight;
    recorder.Land_PosY(micros, at.y);
    jumping = dropping = quickLanded = false;
  }

  void takeOrLeaveRamp(float seconds) {
    // The first call enters the ramp at the old height; the second adds the rise of the step just
    // run. At speed 30 and 12 frames that is 30 * 0.707 * 0.2 = 4.24.
    if (onRamp) at.y += speed * slope * seconds;
    onRamp = !onRamp;
    recorder.BeginRamp_RampData(micros, {at, onRamp ? 45.0f : 0.0f});
  }

  GhostDataRecorder& recorder;
  std::int32_t lane;
  float speed = Multiplayer::MULTIPLAYER_BASE_MOVEMENT_SPEED;
  bool jumping = false, onRamp = false, dropping = false, quickLanded = false;
};

}  // namespace

// Fills `events` with the types in recorded order, so that entry i belongs to the i-th event. A
// negative `spot` picks a random one.
GhostDataRecorder GhostDataRecorder::CreateRandom(std::int32_t numEventsMin,
    std::int32_t numEventsMax,
    std::vector<EventType>& events,
    std::int32_t spot,
    std::int32_t cycle) {
  MetaData header{.multiplayerRaceId = 1,
      .locationId = 1,
      .spot = static_cast<std::int16_t>(spot < 0 ? Random::range(0, 100) : spot),
      .characterId = 2,
      .score = 6,
      .playerId = MetaData::RandomGeneratedPlayerId,
      .timestamp = MainBase::SecondsSinceEpochNow(),
      .runId = Random::range(0, 10'000'000)};
  for (auto* bytes : {&header.customizationSlotChoices, &header.customizationSlotColors})
    for (std::int8_t& byte : *bytes) byte = static_cast<std::int8_t>(Random::range(0, 10));

  GhostDataRecorder recorder(header, cycle);
  const engine::Vector3 start =
      GhostPlaybackController::GetStartPos(cycle, header.spot, RaceModule::Instance()->roundsPassed);
  SyntheticRunner runner(recorder, start);
  // At least one event, because the last one is `fall`, which gives the run its end.
  events.resize(std::max(Random::range(numEventsMin, numEventsMax), 1));
  for (EventType& event : events) {
    &event == &events.back() ? runner.fall() : runner.doSomething();
    event = recorder.lastEvent;
  }
  recorder.metaData.runDurationMillis = runner.micros / 1000;
  recorder.metaData.runLength = engine::toInt32(runner.at.z - start.z);
  return recorder;
}

}  // namespace Quennet::GhostData
