#pragma once

#include "engine/content/Template.hpp"
#include "game/services/analytics/module/AScriptableTracker.hpp"

#include <string>

namespace YModules::UserConsent {

// `Populate` reads the values again for every event, so the record stores nothing.
struct UserConsentUserData : Analytics::AUserData {
  FIELDS_AFTER(AUserData)

  void Populate(EventData& userData) const override;
};

class UserConsentTracker : public Analytics::TrackerWithUserData<UserConsentUserData> {
public:
  void OnAdsPersonalizationPopupShown();
  void OnAdsPersonalizationButtonPressed(const std::string& button);

  std::string_view playerPrefsKey() const override { return "UserConsent_Analytics_UserData"; }
};

class UserConsentSettings : public engine::ConfigAsset {
public:
  static engine::Asset<UserConsentSettings> load();

  engine::Asset<engine::Template> m_canvas;
  engine::Asset<engine::Template> m_legalTermsPopup, m_personalizedAdsPopup;  // must have an AUserConsentPopup
  // The explanation that iOS shows when it asks for permission to track.
  std::string m_nsUserTrackingUsageDescription =
      "This allows the developer and its partners to provide you with a more personalized ad and user experience";
  engine::Asset<UserConsentTracker> m_tracker;
  bool forceLegalTermsPopup = false;
  // clang-format off
  FIELDS(m_canvas, m_legalTermsPopup, m_personalizedAdsPopup, m_nsUserTrackingUsageDescription, m_tracker,
      forceLegalTermsPopup)
  // clang-format on

  // Creates a tracker if the settings have none.
  const engine::Asset<UserConsentTracker>& tracker();
};

}  // namespace YModules::UserConsent
