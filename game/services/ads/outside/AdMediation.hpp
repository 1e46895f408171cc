#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct AdError {
  std::int32_t code = 0;
  std::string description;

  std::string text() const { return std::to_string(code) + " : " + description; }
};

// The placement and the reward of a video, as the ad service reports them.
struct MediationPlacement {
  std::string name, rewardName;
  std::int32_t rewardAmount = 0;
};

// The revenue of one advert.
struct ImpressionData {
  std::string adUnit, adNetwork, placement, precision;
  std::optional<double> revenue, lifetimeRevenue;
};

// The interface to the outside ad service. Called on the main thread. An empty placement means the service's default.
class AdMediation {
public:
  static constexpr std::string_view interstitialUnit = "interstitial";
  static constexpr std::string_view rewardedVideoUnit = "rewarded_video";

  // The service may call the listeners on any thread.
  class RewardedVideoListener {
  public:
    virtual ~RewardedVideoListener() = default;
    virtual void availabilityChanged(bool available) = 0;
    virtual void closed() = 0;
    virtual void showFailed(const AdError& error) = 0;
    // May come before or after `closed`.
    virtual void rewarded(const MediationPlacement& placement) = 0;
    virtual void clicked(const MediationPlacement& placement) = 0;
  };
  class InterstitialListener {
  public:
    virtual ~InterstitialListener() = default;
    virtual void ready() = 0;
    virtual void loadFailed(const AdError& error) = 0;
    virtual void closed() = 0;
    virtual void showFailed(const AdError& error) = 0;
    virtual void clicked() = 0;
  };
  class ImpressionListener {
  public:
    virtual ~ImpressionListener() = default;
    virtual void impressionDataReady(const std::optional<ImpressionData>& impression) = 0;
  };
  struct Listeners {
    std::shared_ptr<InterstitialListener> interstitial;
    std::shared_ptr<RewardedVideoListener> rewardedVideo;
    std::shared_ptr<ImpressionListener> impressions;
  };
  struct Options {
    bool trackNetworkState = false, clientSideCallbacks = false, debugAdapters = false;
  };

  // Used instead of LocalAdMediation if it is set before the ads module starts.
  static inline AdMediation* substitute = nullptr;

  // `setConsent` and `setMetadata` may be called before `init`.
  virtual void init(
      std::string_view appKey, const std::vector<std::string_view>& units, Options options, Listeners listeners) = 0;
  virtual void setConsent(bool given) = 0;
  virtual void setMetadata(std::string_view key, std::string_view value) = 0;

  virtual bool isRewardedVideoAvailable() const = 0;
  virtual bool isRewardedVideoCapped(std::string_view placement) const = 0;
  virtual void showRewardedVideo(std::string_view placement) = 0;

  virtual void loadInterstitial() = 0;
  virtual bool isInterstitialReady() const = 0;
  virtual bool isInterstitialCapped(std::string_view placement) const = 0;
  virtual void showInterstitial(std::string_view placement) = 0;

  // A service need not implement these.
  virtual void setApplicationPaused(bool /*paused*/) {}
  virtual std::string advertiserId() const { return {}; }
  virtual void validateIntegration() {}
  virtual void launchTestSuite() {}

protected:
  ~AdMediation() = default;
};
