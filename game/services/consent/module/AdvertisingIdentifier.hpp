#pragma once

#include "engine/base/Enum.hpp"
#include "engine/time/Routine.hpp"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace YModules::UserConsent {

ENUM(TrackingAuthorizationStatus, std::int32_t, NOT_DETERMINED, RESTRICTED, DENIED, AUTHORIZED)

// What the operating system tells of the identifier for adverts. As it stands here, it has none. Replies come on any
// thread.
class AdvertisingPlatform {
public:
  struct Reply {
    std::string identifier;
    bool trackingEnabled = false;
    std::string error;
  };

  // Another may be put here.
  static std::shared_ptr<AdvertisingPlatform>& instance();
  virtual ~AdvertisingPlatform() = default;

  // Android. False when it refuses the request.
  virtual bool requestAdvertisingIdentifier(std::function<void(Reply)> /*reply*/) { return false; }

  // iOS.
  virtual std::string systemVersion() const { return "0.0"; }
  virtual bool advertisingTrackingEnabled() const { return false; }
  virtual std::string advertisingIdentifier() const { return {}; }
  virtual TrackingAuthorizationStatus trackingAuthorizationStatus() const { return {}; }
  virtual void requestTrackingAuthorization(std::function<void()> replied) { replied(); }
};

// The identifier by which advertisers know the device. This base is for platforms that have none.
class AAdvertisingIdentifier {
public:
  static constexpr const char* INVALID = "00000000-0000-0000-0000-000000000000";
  static constexpr std::string_view PLAYER_PREFS_KEY = "CACHED ADVERTISING IDENTIFIER";

  static bool IsValid(std::string_view identifier);
  virtual ~AAdvertisingIdentifier() = default;

  // INVALID when there is none; the platform is asked until it has once given one. `result` must outlive the routine.
  engine::Routine GetAsync(std::string& result);
  virtual bool isTrackingAllowed() const { return false; }
  // Ends when the player has answered, if the system has a question.
  virtual engine::Routine RequestTrackingAuthorizationAsync() { co_return; }

protected:
  virtual engine::Routine GetInternal(std::string& result);
};

using UnsupportedAdId = AAdvertisingIdentifier;

// Android.
class GAID : public AAdvertisingIdentifier {
public:
  bool isTrackingAllowed() const override { return true; }

protected:
  engine::Routine GetInternal(std::string& result) override;
};

// iOS.
class IDFA : public AAdvertisingIdentifier {
public:
  bool isTrackingAllowed() const override;
  engine::Routine RequestTrackingAuthorizationAsync() override;

protected:
  engine::Routine GetInternal(std::string& result) override;
};

}  // namespace YModules::UserConsent

using YModules::UserConsent::AAdvertisingIdentifier;
