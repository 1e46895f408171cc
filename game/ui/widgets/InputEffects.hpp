#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"

#include <vector>

// Marks on the ground what a skill is aimed at, and keeps a list of those whom it would hit.
class InputEffects : public engine::Behaviour {
public:
  ENUM_IN_CLASS(INPUTEFFECTICONTYPE, std::int32_t, NONE)

  struct InputEffectIcon {
    engine::Ref<engine::Transform> target;
    engine::Ref<engine::Transform> instance_inputeffectIcon;

    void setPosition(const engine::Vector3& position) const;
  };

  std::vector<InputEffectIcon> instakillsList;

  void updateRadiousEffect(const engine::Vector3& position, float radius);
  // Hides the mark.
  void resetValues();
  // Lists a target once, without an icon.
  void showInputEffectIcon(engine::Ref<engine::Transform> target, INPUTEFFECTICONTYPE type);
  // Empties the list; the icons go.
  void destroyInstakillsInfo();

  void onFrame() override;

  FIELDS(InputEffectAreaRadiusComp)

private:
  engine::Ref<engine::Transform> InputEffectAreaRadiusComp;  // its first child, and that one's, are particle systems
  float skillTargetingEffectAreaRadius = 0;
  engine::Vector3 targetPosition;
};
