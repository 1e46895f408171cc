#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/services/ads/outside/AdMediation.hpp"

#include <map>

// A local replacement for the ad service: every advert is a card with a countdown. A video that the player does not
// close early ends by itself and gives its reward. `consent` and `metadata` show what the service was told.
class LocalAdMediation : public engine::Behaviour, public AdMediation {
public:
  bool consent = false;
  std::map<std::string, std::string> metadata;

  void init(std::string_view appKey, const std::vector<std::string_view>& units, Options, Listeners) override;
  void setConsent(bool given) override { consent = given; }
  void setMetadata(std::string_view key, std::string_view value) override { metadata[std::string(key)] = value; }

  bool isRewardedVideoAvailable() const override { return videoLoaded; }
  bool isRewardedVideoCapped(std::string_view) const override { return false; }
  void showRewardedVideo(std::string_view placement) override;

  void loadInterstitial() override;
  bool isInterstitialReady() const override { return interstitialLoaded; }
  bool isInterstitialCapped(std::string_view) const override { return false; }
  void showInterstitial(std::string_view placement) override;

private:
  enum class Outcome { Failed, ClosedEarly, Watched };

  engine::Routine loadVideo();
  engine::Routine playVideo(std::string placement);
  engine::Routine playInterstitial(std::string placement);
  engine::Routine showCard(Outcome* outcome);

  Listeners listeners;
  bool videoLoaded = false;
  bool interstitialLoaded = false;
};
