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

// The operating system's interface to the advertising id. This base class is for a system without one. Replies may come
// on any thread.
class AdvertisingPlatform {
public:
  struct Reply {
    std::string identifier;
    bool trackingEnabled = false;
    std::string error;
  };

  // The instance in use; assign another one to replace it.
  static std::shared_ptr<AdvertisingPlatform>& instance();
  virtual ~AdvertisingPlatform() = default;

  // Android only. Returns false if the system refuses the request.
  virtual bool requestAdvertisingIdentifier(std::function<void(Reply)> /*reply*/) { return false; }

  // iOS only.
  virtual std::string systemVersion() const { return "0.0"; }
  virtual bool advertisingTrackingEnabled() const { return false; }
  virtual std::string advertisingIdentifier() const { return {}; }
  virtual TrackingAuthorizationStatus trackingAuthorizationStatus() const { return {}; }
  virtual void requestTrackingAuthorization(std::function<void()> replied) { replied(); }
};

// The id by which advertisers recognise the device. This base class is for platforms without one.
class AAdvertisingIdentifier {
public:
  static constexpr const char* INVALID = "00000000-0000-0000-0000-000000000000";
  static constexpr std::string_view PLAYER_PREFS_KEY = "CACHED ADVERTISING IDENTIFIER";

  static bool IsValid(std::string_view identifier);
  virtual ~AAdvertisingIdentifier() = default;

  // Sets `result` to the id, or to `INVALID` if there is none. Once the platform has returned an id, it is stored and
  // the platform is not asked again. `result` must outlive the routine.
  engine::Routine GetAsync(std::string& result);
  virtual bool isTrackingAllowed() const { return false; }
  // Asks the player for permission if the system requires that, and ends when he has answered.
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
