#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/runner/cutscenes/TimelineController.hpp"

// Marks the target object of a mission. The victory takes place in the lane of this object, with this cutscene.
class MissionEnding : public engine::Behaviour {
public:
  static inline engine::Ref<MissionEnding> instance;

  TimelineType timelineType{};  // name of a template in Templates/Cutscenes

  void onCreate() override { instance = this; }

  FIELDS(timelineType)
};
