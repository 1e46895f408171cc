/*
 * Turns event data into text and tells how many data bytes each event type has. The reader of
 * recorded runs relies on these lengths to step from one event to the next.
 */
#include "game/opponents/ghosts/EventType.hpp"

#include <sstream>

namespace Quennet::GhostData {

static std::string joinedValues(std::initializer_list<float> values) {
  std::ostringstream text;
  const char* separator = "";
  for (const float value : values) {
    text << separator << value;
    separator = ", ";
  }
  return text.str();
}

std::string KnockoutData::ToString() const {
  return joinedValues({pos.x, pos.y, pos.z, float(animationId), velocity.x, velocity.y, velocity.z});
}
// The angle is stored in radians but printed in degrees.
std::string RampData::ToString() const { return joinedValues({pos.x, pos.y, pos.z, angle * engine::radiansToDegrees}); }
std::string ModifiedJump::ToString() const { return joinedValues({pos.x, pos.y, pos.z, modifier}); }
std::string ClimbData::ToString() const { return joinedValues({float(internalEvent), posZ}); }
std::string JumpStateEventData::ToString() const { return joinedValues({float(internalEvent), pos.x, pos.y, pos.z}); }
std::string JumpStateModifierData::ToString() const {
  return joinedValues({float(internalEvent), pos.x, pos.y, pos.z, modifier});
}

// A length must equal the bytes that the event's format function reads, such as 12 + 1 + 12 = 25
// for a knock-out. If it differs, the reader takes data bytes for the next event's code. Types
// that are not listed count as having no data, so a new type with data needs a case here.
std::int32_t eventDataLengths(EventType type) {
  using enum EventType;
  switch (type) {
    case RunningStateEvent:
    case ClimbStateEvent: return 1;
    case MoveLeft_PosX:
    case MoveRight_PosX:
    case Jump_PosY:
    case Slide_PosY:
    case SpeedUp_PosZ:
    case SpeedDown_PosZ:
    case Land_PosY:
    case Drop_PosY:
    case Roll_PosY:
    case PermanentSpeedIncrease_PosZ: return 4;
    case SyncPosition_Pos3: return 12;
    case Knockout_Pos3_AnimId_Vel3: return KnockoutData::Size;
    case BeginRamp_RampData: return RampData::Size;
    case Jump_ModifiedJump: return ModifiedJump::Size;
    case ClimbStateEvent_PosZ: return ClimbData::Size;
    case JumpStateEvent_Pos: return JumpStateEventData::Size;
    case JumpStateModifierEvent: return JumpStateModifierData::Size;
    default: return 0;
  }
}

}  // namespace Quennet::GhostData
