/*
 * Loads the settings of the consent popups and reports the question about adverts to analytics.
 * `PersonalizedAds::ShowPopupAsync` gets the tracker from the settings and calls it before and
 * after the popup.
 */
#include "game/services/consent/module/UserConsentSettings.hpp"

#include "engine/base/Registration.hpp"
#include "engine/content/Archive.hpp"
#include "game/services/consent/module/AUserConsentPopup.hpp"
#include "game/services/consent/module/AdvertisingIdentifier.hpp"
#include "game/services/consent/module/UserConsentModule.hpp"

namespace YModules::UserConsent {

COMPONENT(AUserConsentPopup, engine::Behaviour);
ASSET(UserConsentTracker, AScriptableTracker);
ASSET(UserConsentSettings, engine::ConfigAsset);

engine::Asset<UserConsentSettings> UserConsentSettings::load() {
  return engine::Builtin::load<UserConsentSettings>("User Consent/Settings");
}

const engine::Asset<UserConsentTracker>& UserConsentSettings::tracker() {
  // Keeps the new tracker in the settings object, so later calls on that object return the same
  // one.
  if (!m_tracker) m_tracker = engine::createAsset<UserConsentTracker>();
  return m_tracker;
}

void UserConsentUserData::Populate(EventData& userData) const {
  // Needs both the flag in the save and the consent in the preferences, so it can differ from the
  // button just pressed.
  userData.set("ads_personalized", UserConsentModule::playerConsents());
  userData.set("isLAT", UserConsentModule::advertisingIdentifier().isTrackingAllowed());
}

void UserConsentTracker::OnAdsPersonalizationPopupShown() {
  TrackEvent("POPUP_SCREEN_SHOWN", {{"name", "personalized_ads"}, {"screen_stage", 0}});
}

// `button` is the lower-case name of an `EConsent` value, such as "deny".
void UserConsentTracker::OnAdsPersonalizationButtonPressed(const std::string& button) {
  TrackEvent("POPUP_SCREEN_CLICKED", {{"name", "personalized_ads"}, {"screen_stage", 0}, {"button", button}});
}

}  // namespace YModules::UserConsent
