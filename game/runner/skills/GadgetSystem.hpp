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

// The equipped gadget in a race. It is activated automatically during its movement, makes that movement faster for a
// while, and then recharges.
class GadgetSystem : public engine::Behaviour {
public:
  using TriggerAction = ::TriggerAction;

  float cooldownDuration = 0;    // seconds, like the next two members
  float activationDuration = 0;  // 0: no limit
  // Duration of `chargeAction` needed to recharge, for gadgets that charge instead of cooling down.
  float chargeTime = 0;
  TriggerAction triggerAction{};
  TriggerAction chargeAction{};
  float boostingValue = 0;  // part of the normal speed that it adds at its level, for example 0.1
  float currentFillDebugValue = 0;

  // Returns whether `text` is a value that `GadgetConfigValue::modifier` may have; an empty text is one.
  static bool isModifier(std::string_view text);
  // `item` may be null; the gadget then has no visible or audible effects.
  void InitGadget(engine::Ref<BasicRunnerController> runnerController,
      const ::GadgetItem* item,
      const GadgetProgress& gadgetProgress,
      const GadgetConfigValue& configValue);
  // Shortens the cooldown by `duration` seconds.
  void ReduceDuration(float duration) { cooldownEndTime -= static_cast<double>(duration); }
  // Ends an activation whose time is over, and starts one when the gadget is ready.
  void ActivationLoop();
  // Does nothing unless the runner is doing the movement of the gadget.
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

  double activationEndTime = 0, cooldownEndTime = 0;  // in game time
  bool isGadgetActivated = false, isInitialized = false;
  engine::Ref<BasicRunnerController> basicRunner;
  engine::Ref<engine::ParticleSystem> vfx, speedLineVfx;
  // A copy, because a message from the server may replace the tuning asset.
  std::shared_ptr<const ::GadgetItem> gadgetItem;
  std::string modifier;
  bool isSfxActivate = false;
  bool isAltType = false;  // the activation time only advances during the gadget's movement
};
