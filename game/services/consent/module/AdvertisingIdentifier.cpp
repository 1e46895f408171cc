/*
 * Fetches the device's advertising id and tells whether tracking is allowed. `GetAsync` looks in
 * the preferences first and otherwise runs the `GetInternal` of the platform's class, which can
 * ask the replaceable `AdvertisingPlatform`. Routines that wait for the system share a
 * `Completion` with the callback and look at it once a frame, since the reply may come on another
 * thread.
 */
#include "game/services/consent/module/AdvertisingIdentifier.hpp"

#include "engine/content/Preferences.hpp"
#include "game/services/Completion.hpp"
#include "game/services/ModuleLog.hpp"
#include "game/services/Platform.hpp"
#include "game/util/Tools.hpp"

namespace YModules::UserConsent {

namespace {

AdvertisingPlatform& device() { return *AdvertisingPlatform::instance(); }

struct SystemVersion {
  int major, minor;
};
constexpr SystemVersion m_thresholdMajor{14, 0};  // from this version on, the system has an authorization for tracking
constexpr SystemVersion m_thresholdVersion{14, 5};  // from this version on, the player must be asked for it

// Any result other than `True` counts as an older system.
bool systemIsAtLeast(SystemVersion version) {
  return Tools::VersionGreaterOrEqual(device().systemVersion(), version.major, version.minor, 0, 0, false) ==
         Tools::CompareResult::True;
}

}  // namespace

std::shared_ptr<AdvertisingPlatform>& AdvertisingPlatform::instance() {
  static auto platform = std::make_shared<AdvertisingPlatform>();
  return platform;
}

bool AAdvertisingIdentifier::IsValid(std::string_view identifier) {
  return !isBlank(identifier) && identifier != INVALID;
}

engine::Routine AAdvertisingIdentifier::GetAsync(std::string& result) {
  result = engine::Preferences::getText(PLAYER_PREFS_KEY);
  if (IsValid(result)) co_return;
  co_await GetInternal(result);
  if (!IsValid(result)) result = INVALID;
  // `INVALID` is stored too, but `IsValid` rejects it at the next call, so the platform is asked
  // again.
  engine::Preferences::setText(PLAYER_PREFS_KEY, result);
}

engine::Routine AAdvertisingIdentifier::GetInternal(std::string& result) {
  result = INVALID;
  co_return;
}

engine::Routine GAID::GetInternal(std::string& result) {
  // Shared with the callback, so that a reply still has a place to go if this routine has been
  // destroyed meanwhile.
  const auto answer = std::make_shared<Completion<AdvertisingPlatform::Reply>>();
  // A refused request is completed with an empty reply; without it, the loop below would not end.
  if (!device().requestAdvertisingIdentifier([answer](auto reply) { answer->complete(std::move(reply)); }))
    answer->complete({});
  while (!answer->isCompleted()) co_await engine::nextFrame;

  const AdvertisingPlatform::Reply& reply = answer->result();
  if (!reply.error.empty()) UserConsentDebug.LogError("Error while getting Advertising Identifier:\n" + reply.error);
  // An id that comes with tracking switched off is dropped.
  result = reply.error.empty() && reply.trackingEnabled ? reply.identifier : INVALID;
}

bool IDFA::isTrackingAllowed() const {
  // For example, 13.7 reads the older switch, while 14.0 needs the status `AUTHORIZED`.
  return systemIsAtLeast(m_thresholdMajor)
             ? device().trackingAuthorizationStatus() == TrackingAuthorizationStatus::AUTHORIZED
             : device().advertisingTrackingEnabled();
}

engine::Routine IDFA::RequestTrackingAuthorizationAsync() {
  // 14.4 returns here without a question. 14.5 asks only while the status is `NOT_DETERMINED`, so
  // a player who has answered is not asked again.
  if (IsValid(device().advertisingIdentifier()) || !systemIsAtLeast(m_thresholdVersion) ||
      device().trackingAuthorizationStatus() != TrackingAuthorizationStatus::NOT_DETERMINED)
    co_return;
  const auto answer = std::make_shared<Completion<bool>>();
  device().requestTrackingAuthorization([answer] { answer->complete(true); });
  while (!answer->isCompleted()) co_await engine::nextFrame;
}

engine::Routine IDFA::GetInternal(std::string& result) {
  // May be empty, which `GetAsync` turns into `INVALID`.
  result = device().advertisingIdentifier();
  co_return;
}

}  // namespace YModules::UserConsent
