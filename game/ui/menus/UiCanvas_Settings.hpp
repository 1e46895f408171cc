#pragma once

#include "game/ui/screens/GUIPanelBase.hpp"

namespace engine {
class InputField;
}

// The settings. `EventTable.cpp` stores a changed setting, then calls the function for it here.
class UiCanvas_Settings : public GUIPanel {
public:
  void init(const PanelArgs& args, const LinkedLoads& linkedLoads) override;
  void show() override;
  void closing() override;

  void MusicToggled(bool enabled);
  void EffectsToggled(bool enabled);
  void NotificationToggled(bool enabled);
  void LanguageButtonClicked();
  // `langID` counts from 1.
  void ChangeLanguage(std::int32_t langID);
  void TosClicked();
  // Opens the consent screen again.
  void UserDataClicked();

  FIELDS(MusicChecked, EffectsChecked, NotificationsChecked, rateButton, PerzonalizedAdsRect, displayNameInputField)

private:
  // Each is visible while its setting is on.
  engine::Ref<engine::SceneObject> MusicChecked;
  engine::Ref<engine::SceneObject> EffectsChecked;
  engine::Ref<engine::SceneObject> NotificationsChecked;
  engine::Ref<engine::SceneObject> rateButton;           // hidden if no store is known
  engine::Ref<engine::SceneObject> PerzonalizedAdsRect;  // hidden for children
  engine::Ref<engine::InputField> displayNameInputField;

  bool notificationSettingsChanged = false;
  bool notificationSettingsState = false;  // the setting when the screen was shown
};
