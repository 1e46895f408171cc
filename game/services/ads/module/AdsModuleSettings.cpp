/*
 * Picks the ad service's key for the running platform and checks that the keys are filled in.
 */
#include "game/services/ads/module/AdsModuleSettings.hpp"

#include "engine/base/Registration.hpp"

namespace YModules::Ads {

ASSET(AdsModuleSettings, engine::ConfigAsset);

std::string AdsModuleSettings::GetMediationAppId() const {
  // Platforms other than iOS and Android get an empty key.
  return platform == Platform::Ios ? m_IOSAppId : platform == Platform::Android ? m_AndroidAppId : "";
}

bool AdsModuleSettings::IsValid(std::vector<std::string>& errors) const {
  // Old messages are dropped, so the result depends on this check alone. One filled key is enough:
  // iOS alone passes.
  errors.clear();
  if (isBlank(m_IOSAppId) && isBlank(m_AndroidAppId)) errors.push_back("AppId needs to be set for at least 1 platform");
  const AdNetworkBSettings& networkB = adNetworkBSettings;
  if (networkB.isAdapterPresent && isBlank(networkB.m_IOSAppId) && isBlank(networkB.m_AndroidAppId))
    errors.push_back("The AppId of network B needs to be set for at least 1 platform");
  return errors.empty();
}

}  // namespace YModules::Ads
