/*
 * Starts the ad service, guards each request to show an advert, and passes the service's
 * notifications on once per frame. `Initialize` creates the one instance, and the static methods
 * reach the service through `service()`, which is null until then. A show passes its checks, marks
 * its handler as showing and only then calls the service; what follows comes back through the
 * handlers' queues, which `onLateFrame` empties. The event signals are static, so listeners can
 * subscribe before the module exists.
 */
#include "game/services/ads/module/AdsModule.hpp"

#include "engine/base/Registration.hpp"
#include "engine/content/Archive.hpp"
#include "engine/scene/SceneObject.hpp"
#include "game/services/ads/module/AdHandlers.hpp"
#include "game/services/ads/module/AdsModuleSettings.hpp"
#include "game/services/ads/outside/LocalAdMediation.hpp"
#include "game/services/consent/module/UserConsentModule.hpp"

namespace YModules::Ads {

COMPONENT(AdsModule, engine::Behaviour);

namespace {

#ifdef NDEBUG
constexpr bool debugBuild = false;
#else
constexpr bool debugBuild = true;
#endif

bool warn(std::string_view why) {
  AdsDebug.LogWarning(why);
  return false;
}

bool refuseCapped(std::string_view placement) {
  AdsDebug.LogError("Can't show placement {0} because is capped", {placement});
  return false;
}

}  // namespace

bool AdsModule::Initialize() {
  if (m_instance) return warn("AdsModule is already initialized");
  auto settings = engine::Builtin::load<AdsModuleSettings>(AdsModuleSettings::SETTINGS_RESOURCE_PATH);
  if (!settings) {
    AdsDebug.LogError("Ads Module was not setup!");
    return false;
  }
  // Assigned before `start` runs, because `SetConsent` and the availability checks in there find
  // the service through `m_instance`.
  m_instance = engine::SceneObject::create("__AdsModule__")->addComponent<AdsModule>();
  m_instance->start(std::move(settings));
  return true;
}

void AdsModule::start(engine::Asset<AdsModuleSettings> settings) {
  engine::keepAcrossScenes(&object());
  m_settings = std::move(settings);
  // Must precede `SetConsent`, which does nothing while this pointer is null. A substitute, if one
  // is set, takes the place of the local component.
  mediation = AdMediation::substitute ? AdMediation::substitute : object().addComponent<LocalAdMediation>().get();
  m_interstitialHandler = std::make_shared<InterstitialHandler>();
  m_rewardedVideoHandler = std::make_shared<RewardedVideoHandler>();
  m_globalHandler = std::make_shared<GlobalHandler>();

  UserConsentModule::personalizedAds().onClose.listen(this, SetConsent);
  // Applies the current choice before `init`, so the service does not start without it; the
  // listener above covers later changes.
  SetConsent();
  if (m_settings->enableTestSuite) mediation->setMetadata("is_test_suite", "enable");
  mediation->init(m_settings->GetMediationAppId(),
      {AdMediation::interstitialUnit, AdMediation::rewardedVideoUnit},
      {.trackNetworkState = m_settings->shouldTrackNetworkState,
          .clientSideCallbacks = true,
          .debugAdapters = m_settings->debugMode && debugBuild},
      {m_interstitialHandler, m_rewardedVideoHandler, m_globalHandler});

  // Sent directly and not through the queues, so listeners hear the initial availability before
  // `Initialize` returns.
  Interstitial.OnAvailabilityChanged.send(IsInterstitialAvailable());
  RewardedVideo.OnAvailabilityChanged.send(IsRewardedVideoAvailable());
  AdsDebug.Log("Initialized");
}

void AdsModule::SetConsent() {
  if (!service()) return;
  const bool consent = UserConsentModule::playerConsents();
  service()->setConsent(consent);
  // The opposite of the consent: a player who consents gives "false" here, one who refuses gives
  // "true".
  service()->setMetadata("DO_NOT_SELL", consent ? "false" : "true");
  AdsDebug.Log("Set consent (GDPR & CCPA): " + textOf(consent));
}

// Impressions go first, so that a reward in the same frame finds the data of its impression.
void AdsModule::onLateFrame() {
  m_globalHandler->Dispatch();
  m_interstitialHandler->Dispatch();
  m_rewardedVideoHandler->Dispatch();
}

void AdsModule::onPause(bool paused) {
  if (m_settings->handleApplicationPauseAutomatically) mediation->setApplicationPaused(paused);
}

// --- adverts

bool AdsModule::IsRewardedVideoAvailable() { return service() && service()->isRewardedVideoAvailable(); }
bool AdsModule::IsInterstitialAvailable() { return service() && service()->isInterstitialReady(); }

bool AdsModule::LoadInterstitial() {
  // Without the check for a ready interstitial, a second load would be requested on top of it.
  // True means only that loading was requested; the outcome arrives as an availability event.
  if (!service() || IsInterstitialAvailable()) return false;
  AdsDebug.Log("Load Interstitial");
  service()->loadInterstitial();
  return true;
}

bool AdsModule::ShowRewardedVideo(std::string_view placement) {
  if (!IsRewardedVideoAvailable()) return warn("Rewarded video not available");
  RewardedVideoHandler& handler = *m_instance->m_rewardedVideoHandler;
  // The handler holds the state of a single show, so a second one would wipe the flags of the
  // first.
  if (handler.IsShowingVideo()) return warn("Cannot start new rewarded video before finishing the previous video.");
  AdsDebug.Log("Show Rewarded Video: placement = {0}", {placement});
  // Must come before `OnWillShowVideo`, whose start event makes the tracker read the placement.
  m_instance->m_settings->adsModuleTracker->SetPlacement(placement);
  // The limit is checked only for a named placement; a blank one, such as a string of spaces, is
  // passed on as an empty string.
  if (!isBlank(placement) && service()->isRewardedVideoCapped(placement)) return refuseCapped(placement);
  // Comes before the service call, because it resets the show's state. In the other order, a
  // notification sent from within that call would be erased, and the start could be raised after
  // it.
  handler.OnWillShowVideo();
  service()->showRewardedVideo(isBlank(placement) ? "" : placement);
  return true;
}

bool AdsModule::ShowInterstitial(std::string_view placement) {
  if (!IsInterstitialAvailable()) return warn("No interstitial available");
  InterstitialHandler& handler = *m_instance->m_interstitialHandler;
  if (handler.IsShowingVideo()) return warn("Cannot start new interstitial before finishing the previous video.");
  m_instance->m_settings->adsModuleTracker->SetPlacement(placement);
  AdsDebug.Log("Show Interstitial: placement = {0}", {placement});
  if (!isBlank(placement) && service()->isInterstitialCapped(placement)) return refuseCapped(placement);
  // Same order as for rewarded videos: the showing flag must be set before the service can report
  // the close that clears it.
  handler.OnWillShowVideo();
  service()->showInterstitial(isBlank(placement) ? "" : placement);
  return true;
}

// --- for developers

std::string AdsModule::GetAdvertiserId() { return service() ? service()->advertiserId() : ""; }

void AdsModule::PrintIntegrationValidation() {
  AdsDebug.Log(
      "Printing Integration validation. This will only be visible on the native side. Please use XCode or Android "
      "Studio.");
  if (service()) service()->validateIntegration();
}

void AdsModule::LaunchTestSuite() {
  // The test suite needs the setting at start too, since `start` passes it to the service as
  // metadata before `init`.
  if (!service() || !m_instance->m_settings->enableTestSuite)
    return AdsDebug.LogError("Please Enable Test Suite from Ads Settings!");
  AdsDebug.Log("Launching the test suite");
  service()->launchTestSuite();
}

}  // namespace YModules::Ads
