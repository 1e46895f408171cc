#pragma once

#include "engine/animation/SignalReceiver.hpp"
#include "engine/scene/Behaviour.hpp"
#include "game/presentation/audio/AudioClips.hpp"
#include "game/ui/events/InputId.hpp"

#include <vector>

// Starts authored events when the player comes near. Inactive once the run has ended.
class ObjectTrigger : public engine::Behaviour {
public:
  ENUM_IN_CLASS(EventCondition,
      std::int32_t,
      None,
      PlayerDistanceSmallerThan,
      PlayerDistanceZSmallerThan,
      PlayerDistanceZXSmallerThan)

  struct EventInfo {
    EventCondition condition{};
    float eventParams = 0;                      // the distance in metres
    std::vector<engine::SignalCall> onTrigger;  // called twice: before the events and after them
    std::vector<Quennet::Input::ID> onTriggerEvents;
    float delay = 0;
    // If true, fires once until the object is enabled again; otherwise fires in every frame.
    bool removeEventOnTrigger = false;
    std::vector<AudioEffectClips> sfxClips;  // one of these is played
    FIELDS(condition, eventParams, onTrigger, onTriggerEvents, delay, removeEventOnTrigger, sfxClips)
  };
  std::vector<EventInfo> events;

  // Sends the event immediately, with the name of this object.
  void InvokeEvent(Quennet::Input::ID id);

  void onEnable() override;
  void onFrame() override;

  FIELDS(events)

private:
  engine::Routine fire(EventInfo event);

  std::vector<EventInfo> disabledEvents;
};
