#pragma once

#include "game/ui/screens/GUIPanelBase.hpp"

namespace engine {
class InputField;
}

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
  // Languages count from 1.
  void ChangeLanguage(std::int32_t langID);
  void TosClicked();
  // Asks for consent again.
  void UserDataClicked();

  FIELDS(MusicChecked, EffectsChecked, NotificationsChecked, PerzonalizedAdsRect, displayNameInputField)

private:
  // Shown while the setting is on.
  engine::Ref<engine::SceneObject> MusicChecked;
  engine::Ref<engine::SceneObject> EffectsChecked;
  engine::Ref<engine::SceneObject> NotificationsChecked;
  engine::Ref<engine::SceneObject> PerzonalizedAdsRect;  // children are not asked
  engine::Ref<engine::InputField> displayNameInputField;

  bool notificationSettingsChanged = false;
  bool notificationSettingsState = false;  // when the screen was shown
};
