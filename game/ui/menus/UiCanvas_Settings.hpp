#pragma once

#include "game/ui/screens/GUIPanelBase.hpp"

// The settings. The switchboard stores what is switched and then tells the screen.
class UiCanvas_Settings : public GUIPanel {
public:
  void init(const PanelArgs& args, const LinkedLoads& linkedLoads) override;
  void show() override;
  void closing() override;

  void MusicToggled(bool enabled);
  void EffectsToggled(bool enabled);
  void NotificationToggled(bool enabled);
  void LanguageButtonClicked();
  void TosClicked();
  // Asks for consent again.
  void UserDataClicked();

  FIELDS(MusicChecked, EffectsChecked, NotificationsChecked, PerzonalizedAdsRect)

private:
  // Shown while the setting is on.
  engine::Ref<engine::SceneObject> MusicChecked;
  engine::Ref<engine::SceneObject> EffectsChecked;
  engine::Ref<engine::SceneObject> NotificationsChecked;
  engine::Ref<engine::SceneObject> PerzonalizedAdsRect;  // children are not asked
};
