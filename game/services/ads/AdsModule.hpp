#pragma once

#include <string_view>

namespace YModules::Ads {

// The adverts of the publisher. No service brings any yet.
class AdsModule {
public:
  // False when there is no video to show; nothing is reported about it later.
  static bool ShowRewardedVideo(std::string_view /*placement*/) { return false; }
};

}  // namespace YModules::Ads

using YModules::Ads::AdsModule;
