/*
 * Keeps each kind of consent in the preferences and runs the popup that asks for it. The
 * `ShowPopupAsync` of an area decides what happens around the question, while
 * `ShowPopupWithResult` does the shared work: it creates the popup, waits, stores the answer and
 * cleans up. `UserConsentModule` holds one object per area and combines the stored consent with
 * the flag in the player's save.
 */
#include "game/services/consent/module/UserConsentModule.hpp"

#include "engine/base/LowerCase.hpp"
#include "engine/content/Preferences.hpp"
#include "engine/scene/Transform.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/persistence/save/UserDataBase.hpp"
#include "game/services/Platform.hpp"
#include "game/services/consent/module/AUserConsentPopup.hpp"
#include "game/services/consent/module/AdvertisingIdentifier.hpp"
#include "game/services/consent/module/UserConsentSettings.hpp"

#include <type_traits>

namespace YModules::UserConsent {

// Until an answer is stored, the default of the area applies: false for the legal terms, true for
// personalized ads.
bool AConsentArea::consent() const { return engine::Preferences::getInt(playerPrefsKey, defaultConsent) == 1; }
void AConsentArea::setConsent(bool given) { engine::Preferences::setInt(playerPrefsKey, given); }

engine::Routine AConsentArea::ShowPopupWithResult(EConsent& result) {
  UserConsentDebug.Log("{0} shown", {logName});
  onOpen.send();
  const engine::Asset<UserConsentSettings> settings = UserConsentSettings::load();
  const engine::Ref<engine::SceneObject> canvas = engine::instantiate(settings->m_canvas->root());
  canvas->setName("User Consent Canvas");
  // `m_popup` is a pointer to a member of the settings, so each area picks its own template here.
  // The popup becomes a child of the canvas.
  const auto popup =
      engine::instantiate(((*settings).*m_popup)->root(), &canvas->transform())->getComponent<AUserConsentPopup>();
  // `popup` becomes null if its scene is unloaded before the player answers.
  if (popup) co_await popup->WaitUntilClosed();

  // Read before the canvas is destroyed, as the popup goes with it. A popup that has vanished
  // counts as `CANCEL`, so the stored consent stays unchanged.
  result = popup ? popup->consent() : EConsent::CANCEL;
  if (result != EConsent::CANCEL) setConsent(result == EConsent::ACCEPT);
  UserConsentDebug.Log("{0} button pressed: {1}", {logName, engine::nameOf(result)});
  engine::destroy(canvas);
  onClose.send();
}

// The number in each key is the version of the text to which the player agreed.
LegalTerms::LegalTerms()
    : AConsentArea("Legal Terms", "TOS_AND_PP_1_ACCEPTED", false, &UserConsentSettings::m_legalTermsPopup) {}

PersonalizedAds::PersonalizedAds()
    : AConsentArea("Personalized Ads", "ALLOW_PERSONALIZED_ADS_1", true, &UserConsentSettings::m_personalizedAdsPopup) {
}

engine::Routine LegalTerms::ShowPopupAsync() {
  EConsent result{};
  // With the terms already accepted, the routine ends at once and sends neither `onOpen` nor
  // `onClose`.
  if (!consent()) co_await ShowPopupWithResult(result);
}

engine::Routine PersonalizedAds::ShowPopupAsync() {
  const engine::Asset<UserConsentTracker> tracker = UserConsentSettings::load()->tracker();
  tracker->OnAdsPersonalizationPopupShown();
  EConsent result{};
  co_await ShowPopupWithResult(result);
  // Reports the answer in lower case, so `ACCEPT` becomes "accept". `CANCEL` is reported too,
  // although it is not stored.
  tracker->OnAdsPersonalizationButtonPressed(engine::lowerCase(engine::nameOf(result)));
}

LegalTerms& UserConsentModule::legalTerms() {
  static LegalTerms area;
  return area;
}

PersonalizedAds& UserConsentModule::personalizedAds() {
  static PersonalizedAds area;
  return area;
}

AAdvertisingIdentifier& UserConsentModule::advertisingIdentifier() {
  using Elsewhere = std::conditional_t<platform == Platform::Ios, IDFA, UnsupportedAdId>;
  // The type is chosen when the program is built, and the object is created at the first call.
  static std::conditional_t<platform == Platform::Android, GAID, Elsewhere> source;
  return source;
}

bool UserConsentModule::playerConsents() {
  const UserDataBase* const save = MainBase::UserDataInstance();
  // Without a save the answer is no. With the flag set and nothing stored in the preferences, the
  // default of `personalizedAds` makes it yes; a stored denial makes it no.
  return save && save->getIntFlag(IntValueFlag::ConsentGiven_PersonalizedAds) && personalizedAds().consent();
}

}  // namespace YModules::UserConsent
