/*
 * Connects the game's plugins to the launch and to each later arrival of save data. The base
 * class's saveDataLoaded checks and saves the data, then starts InitPlugins as a routine, which
 * spreads its work over several frames and sets pluginsInitialized at its end.
 * InitErrorTrackingPlugins is a second routine: at launch it waits for the advertising id, starts
 * analytics, and only then releases the start-up through canContinue. Both routines take the flag
 * justLaunched to tell the launch from later calls, and share the user data flags.
 */
#include "game/framework/config/Settings.hpp"

#include "engine/base/Registration.hpp"
#include "game/framework/core/JobQueue.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/framework/resources/ResLoadBase.hpp"
#include "game/net/session/CountryCodes.hpp"
#include "game/net/session/PacketHandler.hpp"
#include "game/persistence/save/DataHandler.hpp"
#include "game/services/ads/AdEventListenerBase.hpp"
#include "game/services/analytics/Analytics.hpp"

#include <utility>

using engine::nextFrame;

COMPONENT(Settings, SettingsBase);

namespace {

UserDataBase& userData() { return *MainBase::UserDataInstance(); }

// Returns the milliseconds from the first attempt to connect until the server's save data arrived. If that is
// impossible, logs an error and returns a negative number.
std::int32_t connectTime(const PacketHandler& session) {
  constexpr std::int64_t ticksPerMillisecond = 10'000;
  constexpr std::int64_t longest = 60'000;
  // Whole milliseconds: 25,000,000 ticks give 2500. A span above one minute is replaced by -2
  // below, so 61,000 is logged as an error instead of being reported as a slow connection.
  const std::int64_t passed = (session.ticksSaveDataReceived - session.ticksStartedConnecting) / ticksPerMillisecond;
  const std::int64_t reported = passed <= longest ? passed : -2;
  if (reported < 0)
    Log::WriteError("could not calculate connect time " + std::to_string(reported) + " ticksSaveDataReceived " +
                    std::to_string(session.ticksSaveDataReceived) + " ticksStartedConnecting " +
                    std::to_string(session.ticksStartedConnecting));
  return static_cast<std::int32_t>(reported);
}

void reportConnection(const PacketHandler& session) {
  // The account ids are reduced to yes or no, so analytics does not get the ids themselves here.
  Analytics::Instance->ConnectedToServer(connectTime(session),
      session.registeredNow,
      session.configLoadedNow,
      session.facebookId > 0,
      session.googleId > 0);
}

}  // namespace

void Settings::onCreate() {
  SettingsBase::onCreate();
  if (instance) Log::WriteError("multiple instances!");
  // The routines below read featuresAssetBase, not this cast, so they also work with switches of
  // another class.
  featuresAsset = engine::assetCast<FeatureOnOff>(featuresAssetBase);
  instance = this;
}

void Settings::saveDataLoaded(bool justLaunched, bool saveChanged) {
  // The base comes first because it may upgrade the user data that is read below.
  SettingsBase::saveDataLoaded(justLaunched, saveChanged);
  if (!featuresAssetBase->networking) return;
  // The server's copy may contain another answer about consent.
  if (saveChanged && !justLaunched) ConsentStatusChanged();
  const auto country = static_cast<std::int16_t>(userData().getInt(IntValues::FirstSeenCountryCode));
  PacketHandler::instance->firstSeenIsoCountryCode = Network::UnpackIntCountryCode(country);
}

// The base class calls this right before it saves, so whatever the check corrects is part of that
// save.
void Settings::saveDataLoaded_checkUserData(bool, bool) { DataHandler::instance->checkUserData(); }

void Settings::ConsentStatusChanged() {
  SettingsBase::ConsentStatusChanged();
  Analytics::Instance->ConsentChanged();
  // Analytics hears of each change, but the ads are skipped until their listener is initialized.
  if (!MainBase::instance->AdEventListener()->isInitialized) return;
  MainBase::instance->Ads_CheckAgeAndPerzonalizedAds(
      userData().getInt(IntValues::UserAge), userData().getIntFlag(IntValueFlag::ConsentGiven_PersonalizedAds));
}

engine::Routine Settings::InitErrorTrackingPlugins(
    std::string pluginUserId, bool justLaunched, std::shared_ptr<JobQueueJobs::IntReference> canContinue) {
  // Only the launch sets up analytics. Later calls must still set canContinue, or whoever waits
  // for it would be stuck.
  if (!justLaunched) {
    canContinue->Value = 1;
    co_await nextFrame;
    co_return;
  }
  co_await waitForAdvertisingId();

  Analytics& analytics = *Analytics::Instance;
  analytics.Init(userData().getLong(LongValues::PluginUserId1), pluginUserId);
  // The flag is kept in the user data, so FirstInit is skipped at later launches with the same
  // data.
  if (!userData().getIntFlag(IntValueFlag::AnalyticsInit)) {
    userData().setIntFlag(IntValueFlag::AnalyticsInit, true);
    analytics.FirstInit();
  }
  // Released before attribution and the cached events, so that start-up does not wait for these.
  canContinue->Value = 1;
  co_await nextFrame;

  co_await InitAttribution();

  constexpr int mostEvents = 1000;
  // Sends one event per frame until none is left. The 1000th successful call logs the error and
  // ends the loop, which is after about 17 seconds at 60 frames per second.
  for (int sent = 1; Analytics::Instance->FlushCachedEvent(); ++sent) {
    co_await nextFrame;
    if (sent < mostEvents) continue;
    Log::WriteError("Endless loop FlushCachedEvent");
    break;
  }
}

engine::Routine Settings::InitAttribution() {
  attributionInitialized = true;
  co_await nextFrame;
}

bool Settings::CheckAttributionTrackingOptions() {
  return !userData().getIntFlag(IntValueFlag::Attribution_ConversionDataReceived) ||
         userData().getIntFlag(IntValueFlag::ConsentGiven_PersonalizedAds);
}

engine::Routine Settings::waitForAdvertisingId() {
  constexpr float longestWait = 5;
  // Set before the request, because the answer might come during the call. Setting it afterwards
  // would undo the answer's reset and wait the full time.
  waitingAdvertisingId = true;
  // The answer may come much later, so the callback holds a Ref and does nothing if that is empty
  // by then.
  const engine::Ref<Settings> self = this;
  const bool asked = requestAdvertisingId([self](std::string id) {
    if (!self) return;
    self->advertisingId = std::move(id);
    self->waitingAdvertisingId = false;
  });
  // Without such a service the loop ends at once, and no error is logged below.
  if (!asked) waitingAdvertisingId = false;

  for (float waited = 0; waitingAdvertisingId && waited < longestWait; waited += MainBase::unscaledDeltaTime)
    co_await nextFrame;
  // Still true only if the time ran out. An answer after that is still stored in advertisingId.
  if (std::exchange(waitingAdvertisingId, false)) Log::WriteError("Could not get advertisingId");
}

engine::Routine Settings::InitPlugins(std::string pluginUserId, bool justLaunched) {
  const bool networking = featuresAssetBase->networking;
  // Online, the game waits for the server's configuration before it applies A/B tests.
  if (justLaunched && !networking) ResLoadBase::_instance->ApplyAbTests();
  co_await nextFrame;

  if (justLaunched && userData().getIntFlag(IntValueFlag::CrossPromoInstall)) {
    co_await nextFrame;  // analytics start in the frame after the A/B-test group, at the latest
    Analytics::Instance->InitCrossPromo(userData().getLong(LongValues::PluginUserId1), pluginUserId);
    co_await nextFrame;
  }
  co_await nextFrame;

  // A launch always ends with a save. Later calls save only if the player was registered in this
  // session, which is known only while packets can be sent.
  bool mustSave = justLaunched;
  if (!justLaunched && networking && PacketHandler::instance->canSendPackets()) {
    reportConnection(*PacketHandler::instance);
    mustSave = PacketHandler::instance->registeredNow;
  }
  co_await nextFrame;

  if (mustSave) DataHandlerBase::_instance->savePlayerData({.asyncSave = true, .sendToServer = true});
  pluginsInitialized = true;
}
