#pragma once

#include "engine/scene/Behaviour.hpp"

namespace engine {
class Animator;
}

ENUM(NavigationBarButtonType, std::int32_t, Home, Skin, Gadget, Events, Shops, Count)

// A tab. Its animator has the parameter "IsHighlight".
class NavigationBarButton : public engine::Behaviour {
public:
  // On a hidden tab it shows once that is seen.
  void SetHighlight(bool on);

  void onEnable() override;

  FIELDS(animator)

private:
  engine::Ref<engine::Animator> animator;
  bool IsHighlightWhenEnabled = false;
};

// Shows a dot while a gadget is new.
class ToGadgetButton : public NavigationBarButton {
public:
  // Nothing while it is hidden: it looks for itself when it is seen again.
  static void Refresh();

  void onEnable() override;

  FIELDS(alert)

private:
  static inline engine::Ref<ToGadgetButton> instance;
  engine::Ref<engine::SceneObject> alert;
};

// The same for skins; it is left out when they are switched off.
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

// Left out when skins and victory road are both switched off.
class ToHomeButton : public NavigationBarButton {
public:
  void onStart() override;
};

// The tabs at the bottom of the menu. What is set here also holds for the bar of the next menu scene.
class NavigationBar : public engine::Behaviour {
public:
  static inline engine::Ref<NavigationBar> instance;
  static inline NavigationBarButtonType type{};  // the selected tab
  static inline bool isVisible = false;
  static inline bool isLocked = false;

  static void Change(NavigationBarButtonType tab);
  // Ignored while it is locked.
  static void SetVisible(bool visible);
  static void SetLocked(bool locked) { isLocked = locked; }
  // For a dialog that hides it, and leaves it as it found it.
  static void CacheVisible() { isVisibleCache = isVisible; }
  static void SetVisibleWithCache() { SetVisible(isVisibleCache); }

  void onCreate() override;

  FIELDS(home, skin, gadget, events, shop)

private:
  static inline bool isVisibleCache = false;
  engine::Ref<NavigationBarButton> home, skin, gadget, events, shop;
};
