/*
 * Keeps tab highlights, alert dots and the visibility of the bar in line with static settings and
 * saved progress. `Change` and `SetVisible` first record the new value and then apply it to the
 * current bar, if there is one. A bar created later picks up the recorded values in `onCreate`.
 * Each tab remembers its own highlight in the same way and applies it again when it is enabled.
 */
#include "game/meta/screens/home/NavigationBar.hpp"

#include "engine/animation/Animator.hpp"
#include "engine/base/Registration.hpp"
#include "game/framework/core/Log.hpp"
#include "game/meta/progress/GadgetProgressModule.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/meta/tables/SkinsAsset.hpp"
#include "game/meta/tables/VictoryRoadAsset.hpp"
#include "game/ui/widgets/FadingGroup.hpp"

COMPONENT(NavigationBarButton, engine::Behaviour);
COMPONENT(ToGadgetButton, NavigationBarButton);
COMPONENT(ToSkinButton, NavigationBarButton);
COMPONENT(ToHomeButton, NavigationBarButton);
COMPONENT(NavigationBar, engine::Behaviour);

// --- the tabs

void NavigationBarButton::SetHighlight(bool on) {
  IsHighlightWhenEnabled = on;
  // An inactive tab just keeps the value; `onEnable` passes it to the animator later.
  if (activeAndEnabled()) animator->setBool("IsHighlight", on);
}

void NavigationBarButton::onEnable() { SetHighlight(IsHighlightWhenEnabled); }

void ToGadgetButton::onEnable() {
  NavigationBarButton::onEnable();
  // Must be set before `Refresh`, which is static and reaches the dot through `instance`.
  instance = this;
  Refresh();
}

void ToGadgetButton::Refresh() {
  if (instance)
    instance->alert->setActive(GadgetProgressModule::instance()->gadgetProgressions->value.IsAnyNewAlerts());
}

void ToSkinButton::onEnable() {
  NavigationBarButton::onEnable();
  instance = this;
  Refresh();
}

void ToSkinButton::onStart() { object().setActive(PlayerProgressModule::instance()->skinsAsset->isEnabled); }

void ToSkinButton::Refresh() {
  if (instance) instance->alert->setActive(PlayerProgressModule::instance()->skinsProgress->value.IsAnyNewAlerts());
}

void ToHomeButton::onStart() {
  const PlayerProgressModule& progress = *PlayerProgressModule::instance();
  object().setActive(progress.skinsAsset->isEnabled || progress.VictoryRoadAsset()->isEnabled);
}

// --- the bar

static void SetHighlight_(engine::Ref<NavigationBarButton> button, bool on) {
  if (button)
    button->SetHighlight(on);
  else
    Log::WriteWarning("NavigationBarButton is null");
}

void NavigationBar::onCreate() {
  instance = this;
  Change(type);
  object().setActive(isVisible);
}

void NavigationBar::Change(NavigationBarButtonType tab) {
  type = tab;
  if (!instance) return;
  // The list below must keep the order of NavigationBarButtonType, as places are compared with its
  // numbers. For Skin, which is 1, the second button lights up and the other four go dark.
  std::int32_t place = 0;
  for (const auto button : {instance->home, instance->skin, instance->gadget, instance->events, instance->shop})
    SetHighlight_(button, place++ == engine::toInt(tab));
}

void NavigationBar::SetVisible(bool visible) {
  // A request made while locked is dropped, not postponed: `isVisible` keeps its old value, and
  // unlocking does not repeat the call.
  if (isLocked) return;
  isVisible = visible;
  if (instance) instance->getComponent<FadingGroup>()->SetVisible(visible);
}
