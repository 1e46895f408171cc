#pragma once

#include "engine/base/Enum.hpp"
#include "engine/scene/Ref.hpp"

namespace engine {
class Routine;
class SceneObject;
class TimelinePlayer;
}  // namespace engine

namespace Enums {
ENUM(TimelineType, std::uint8_t, None, Mission_1_Saving_Zurorav, COUNT)
}
using Enums::TimelineType;

// Plays cutscenes on the track.
namespace TimelineController {

// Plays a copy of the template in the middle lane, beside the player. The cutscene of a mission moves the hero's model
// into its marked rig.
engine::Ref<engine::TimelinePlayer> PlayTimeline(TimelineType timelineType, engine::Ref<engine::SceneObject> cutscene);
// Runs the events that happen `delayModifier` seconds before the end of the cutscene.
engine::Routine TimelineEndEvents(
    TimelineType timelineType, engine::Ref<engine::TimelinePlayer> director, float delayModifier);

}  // namespace TimelineController
