#pragma once

#include "engine/animation/SignalReceiver.hpp"
#include "engine/scene/Behaviour.hpp"
#include "game/presentation/audio/AudioClips.hpp"
#include "game/ui/events/InputId.hpp"

#include <vector>

// Lets authored things happen when the player comes near, until the run has ended.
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
    float eventParams = 0;                      // the distance
    std::vector<engine::SignalCall> onTrigger;  // called twice: before the events, and after them
    std::vector<Quennet::Input::ID> onTriggerEvents;
    float delay = 0;
    bool removeEventOnTrigger = false;       // once, until it is enabled again; else in every frame
    std::vector<AudioEffectClips> sfxClips;  // one of them
    FIELDS(condition, eventParams, onTrigger, onTriggerEvents, delay, removeEventOnTrigger, sfxClips)
  };
  std::vector<EventInfo> events;

  // Posts it at once, with the object's name.
  void InvokeEvent(Quennet::Input::ID id);

  void onEnable() override;
  void onFrame() override;

  FIELDS(events)

private:
  engine::Routine fire(EventInfo event);

  std::vector<EventInfo> disabledEvents;
};
