#include "game/services/analytics/module/AnalyticsModuleSettings.hpp"

#include "engine/base/Registration.hpp"

namespace YModules::Analytics {

ASSET(AnalyticsModuleSettings, engine::ConfigAsset);

bool AnalyticsModuleSettings::IsValid(std::vector<std::string>& errors) const {
  errors.clear();
  if (isEventAnalyticsEnabled() && isBlank(eventAnalyticsApiKey)) errors.push_back("Event analytics: no API key");
  if (isSocialEnabled() && isBlank(socialAppId)) errors.push_back("Social platform: no app id");
  if (isSocialEnabled() && isBlank(socialClientToken)) errors.push_back("Social platform: no client token");
  if (isAttributionEnabled() && isBlank(attributionAppToken())) errors.push_back("Attribution: no app token");
  return errors.empty();
}

}  // namespace YModules::Analytics
