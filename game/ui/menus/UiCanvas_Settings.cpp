/*
 * Brings the settings screen in line with the stored settings and applies each change. While the
 * screen opens, `show` calls the same toggle functions as a tap does, so a check mark and the
 * audio system get their state in one place. The notification setting is remembered at that moment
 * and compared again in `closing`.
 */
#include "game/ui/menus/UiCanvas_Settings.hpp"

#include "engine/base/Registration.hpp"
#include "engine/time/Routine.hpp"
#include "engine/ui/Controls.hpp"
#include "game/framework/config/Settings.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/meta/screens/hero/DisplayNameField.hpp"
#include "game/persistence/save/DataHandler.hpp"
#include "game/presentation/audio/AudioSystem.hpp"
#include "game/services/analytics/Analytics.hpp"
#include "game/services/consent/AgeGate.hpp"
#include "game/ui/screens/GUIPanels.hpp"
#include "game/ui/text/Loc.hpp"
#include "game/ui/text/TextIds.hpp"

COMPONENT(UiCanvas_Settings, GUIPanel);
OPERATION(UiCanvas_Settings, MusicToggled);
OPERATION(UiCanvas_Settings, EffectsToggled);
OPERATION(UiCanvas_Settings, NotificationToggled);
OPERATION(UiCanvas_Settings, LanguageButtonClicked);
OPERATION(UiCanvas_Settings, ChangeLanguage);
OPERATION(UiCanvas_Settings, TosClicked);
OPERATION(UiCanvas_Settings, UserDataClicked);

void UiCanvas_Settings::init(const PanelArgs&, const LinkedLoads&) {
  constexpr std::int32_t oldestChild = 15;
  // The limit is inclusive: at 15 the row is hidden, at 16 it stays.
  if (DataHandler::instance->userData->getInt(IntValues::UserAge) <= oldestChild) PerzonalizedAdsRect->setActive(false);
  rateButton->setActive(!Settings::instance->generalAssetsSettings->androidStoreUrl.empty());
  editDisplayNameIn(*displayNameInputField);
}

void UiCanvas_Settings::show() {
  const DataHandler& data = *DataHandler::instance;
  MusicToggled(data.isMusicEnabled());
  EffectsToggled(data.isEffectSoundsEnabled());
  // `closing` compares against this value, so it must be read before the player can change the
  // setting.
  notificationSettingsState = data.IsNotificationsEnabled();
  NotificationToggled(notificationSettingsState);
}

void UiCanvas_Settings::closing() {
  // Only the net result counts: a player who switches notifications off and on again ends at the
  // remembered state, and nothing is reported.
  if (notificationSettingsChanged && DataHandler::instance->IsNotificationsEnabled() != notificationSettingsState)
    Analytics::Instance->SetNotificationsEnabledProperty();
  // The consent screen that `UserDataClicked` opens may still be waiting when the settings close,
  // so it is closed along with them.
  if (Main::instance->waitingAgeGate) Main::instance->CloseConsentScreen();
}

void UiCanvas_Settings::MusicToggled(bool enabled) {
  MusicChecked->setActive(enabled);
  AudioSystem::instance->enableMusic(enabled);
}

void UiCanvas_Settings::EffectsToggled(bool enabled) {
  EffectsChecked->setActive(enabled);
  AudioSystem::instance->enabledSounds(enabled);
}

void UiCanvas_Settings::NotificationToggled(bool enabled) {
  NotificationsChecked->setActive(enabled);
  notificationSettingsChanged = true;
}

void UiCanvas_Settings::LanguageButtonClicked() {
  GUIPanels::instance->ShowGUIPopupAsync(PopupType::LanguageSelect, Loc::getString(Loc::ID::txt_language), {}, {});
}

void UiCanvas_Settings::ChangeLanguage(std::int32_t langID) {
  // Picking the language that is already loaded changes nothing, so the change is not started.
  if (langID != Loc::instance->loadedLang()) Settings::instance->langIndexChanged(langID);
}

void UiCanvas_Settings::TosClicked() { Main::OpenURL(Settings::instance->generalAssetsSettings->ToSLink, true); }

void UiCanvas_Settings::UserDataClicked() {
  // The routine is started on Main, so it belongs to Main and not to this panel.
  Main::instance->startRoutine(Main::instance->InitLoad_ConsentScreen(engine::toInt(AgeGate::ViewType::UserData)));
}
