#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"

#include <vector>

// Marks the target area of a skill on the ground, and keeps a list of the targets that it would hit.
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
  // Hides the marked area.
  void resetValues();
  // Adds the target to the list, unless it is there already. Creates no icon.
  void showInputEffectIcon(engine::Ref<engine::Transform> target, INPUTEFFECTICONTYPE type);
  // Clears the list, and destroys the icons.
  void destroyInstakillsInfo();

  void onFrame() override;

  FIELDS(InputEffectAreaRadiusComp)

private:
  engine::Ref<engine::Transform> InputEffectAreaRadiusComp;  // the first child and its first child are particle systems
  float skillTargetingEffectAreaRadius = 0;
  engine::Vector3 targetPosition;
};
