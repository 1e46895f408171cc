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

// A copy of the template, in the middle lane beside the player; a mission's cutscene takes the hero's model into its
// marked rig.
engine::Ref<engine::TimelinePlayer> PlayTimeline(TimelineType timelineType, engine::Ref<engine::SceneObject> cutscene);
// What happens `delayModifier` seconds before its end.
engine::Routine TimelineEndEvents(
    TimelineType timelineType, engine::Ref<engine::TimelinePlayer> director, float delayModifier);

}  // namespace TimelineController
