#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/meta/tables/TriggerAction.hpp"

#include <memory>
#include <string>
#include <string_view>

class BasicRunnerController;
struct GadgetConfigValue;
struct GadgetItem;
struct GadgetProgress;
namespace engine {
class ParticleSystem;
}

// The equipped gadget in a race. It switches itself on during its movement, makes that faster for a while, and
// recharges.
class GadgetSystem : public engine::Behaviour {
public:
  using TriggerAction = ::TriggerAction;

  float cooldownDuration = 0;    // seconds, as the next two
  float activationDuration = 0;  // 0: endless
  float chargeTime = 0;          // of `chargeAction`, for a gadget that charges instead of cooling down
  TriggerAction triggerAction{};
  TriggerAction chargeAction{};
  float boostingValue = 0;  // the share of speed that it adds at its level
  float currentFillDebugValue = 0;

  // Returns whether `text` is a value that `GadgetConfigValue::modifier` may have; an empty text is one.
  static bool isModifier(std::string_view text);
  // The item may be none: then nothing of it is seen or heard.
  void InitGadget(engine::Ref<BasicRunnerController> runnerController,
      const ::GadgetItem* item,
      const GadgetProgress& gadgetProgress,
      const GadgetConfigValue& configValue);
  // It is ready so many seconds sooner.
  void ReduceDuration(float duration) { cooldownEndTime -= static_cast<double>(duration); }
  // Ends an activation whose time is over, and begins one when it is ready.
  void ActivationLoop();
  // Only during its movement.
  void ActivateGadget();
  void DeactivateGadget();
  float GetBoostingValue() const;
  void ActivateVFX();
  void DeactivateVFX();

  bool IsInitialized() const { return isInitialized; }
  bool IsGadgetActivated() const { return isGadgetActivated; }
  bool IsInfinite() const { return cooldownDuration <= 0 && chargeTime <= 0; }
  const ::GadgetItem* GadgetItem() const { return gadgetItem.get(); }

  void onFrame() override;
  void onDisable() override { rest(); }
  void onDestroy() override;

private:
  bool isDoing(TriggerAction action) const;
  bool charges() const;
  void UpdateGadgetEffect();
  void RunBoost() { boostDuring(TriggerAction::RUN); }
  void ClimbBoost() { boostDuring(TriggerAction::CLIMB); }
  void WallRunBoost() { boostDuring(TriggerAction::WALLRUN); }
  void WallRunAndClimbBoost() { boostDuring(TriggerAction::CLIMB_WALLRUN); }
  void boostDuring(TriggerAction action);
  void ActivateUIUpdate();
  void RechargeUIUpdate();
  void showPose(bool shown) const;
  void showFill(float fill);
  void createEffects();
  void rest();

  double activationEndTime = 0, cooldownEndTime = 0;  // game time
  bool isGadgetActivated = false, isInitialized = false;
  engine::Ref<BasicRunnerController> basicRunner;
  engine::Ref<engine::ParticleSystem> vfx, speedLineVfx;
  std::shared_ptr<const ::GadgetItem> gadgetItem;  // a copy: the server may replace the tuning meanwhile
  std::string modifier;
  bool isSfxActivate = false;
  bool isAltType = false;  // its time runs only while it is of use
};
