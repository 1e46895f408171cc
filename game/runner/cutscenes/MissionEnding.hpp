#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/runner/cutscenes/TimelineController.hpp"

// On the object that a mission leads to: the victory takes place in its lane, with this cutscene.
class MissionEnding : public engine::Behaviour {
public:
  static inline engine::Ref<MissionEnding> instance;

  TimelineType timelineType{};  // names a template in Templates/Cutscenes

  void onCreate() override { instance = this; }

  FIELDS(timelineType)
};
