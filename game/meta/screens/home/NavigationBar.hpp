#pragma once

#include "engine/scene/Behaviour.hpp"

namespace engine {
class Animator;
}

ENUM(NavigationBarButtonType, std::int32_t, Home, Skin, Gadget, Events, Shops, Count)

// A tab. Its animator has the parameter "IsHighlight".
class NavigationBarButton : public engine::Behaviour {
public:
  // If the tab is hidden, the highlight appears when the tab is shown again.
  void SetHighlight(bool on);

  void onEnable() override;

  FIELDS(animator)

private:
  engine::Ref<engine::Animator> animator;
  bool IsHighlightWhenEnabled = false;
};

// A tab that shows a dot while a gadget is new.
class ToGadgetButton : public NavigationBarButton {
public:
  // Updates the dot. Does nothing before the tab is first shown; the tab then updates the dot itself.
  static void Refresh();

  void onEnable() override;

  FIELDS(alert)

private:
  static inline engine::Ref<ToGadgetButton> instance;
  engine::Ref<engine::SceneObject> alert;
};

// The same for skins. The tab is hidden when skins are switched off.
class ToSkinButton : public NavigationBarButton {
public:
  static void Refresh();

  void onEnable() override;
  void onStart() override;

  FIELDS(alert)

private:
  static inline engine::Ref<ToSkinButton> instance;
  engine::Ref<engine::SceneObject> alert;
};

// Hidden when skins and victory road are both switched off.
class ToHomeButton : public NavigationBarButton {
public:
  void onStart() override;
};

// The tabs at the bottom of the menu. The static settings also apply to the bar of the next menu scene.
class NavigationBar : public engine::Behaviour {
public:
  static inline engine::Ref<NavigationBar> instance;
  static inline NavigationBarButtonType type{};  // the selected tab
  static inline bool isVisible = false;
  static inline bool isLocked = false;

  static void Change(NavigationBarButtonType tab);
  // Ignored while the bar is locked.
  static void SetVisible(bool visible);
  static void SetLocked(bool locked) { isLocked = locked; }
  // For a dialog that hides the bar: the first function remembers whether it was visible, the second restores that.
  static void CacheVisible() { isVisibleCache = isVisible; }
  static void SetVisibleWithCache() { SetVisible(isVisibleCache); }

  void onCreate() override;

  FIELDS(home, skin, gadget, events, shop)

private:
  static inline bool isVisibleCache = false;
  engine::Ref<NavigationBarButton> home, skin, gadget, events, shop;
};
