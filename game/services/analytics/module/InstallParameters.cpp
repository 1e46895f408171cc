#include "game/services/analytics/module/InstallParameters.hpp"

#include "game/services/Platform.hpp"

namespace YModules::Analytics {

namespace {

// Returns the name that conversion data uses for `network`.
std::string simplifiedNetworkName(const std::string& network) {
  constexpr std::string_view GOOGLE_AD_WORDS = "googleadwords_int", SOCIAL_ADS = "Social Ads";
  constexpr std::string_view SNAPCHAT = "snapchat_int", TWITTER = "Twitter";
  constexpr std::pair<std::string_view, std::string_view> m_map[] = {
      {"Google Ads ACI", GOOGLE_AD_WORDS},
      {"Google Ads ACE", GOOGLE_AD_WORDS},
      {"Google Ads Pre-registration", GOOGLE_AD_WORDS},
      {"Google Ads Shopping", GOOGLE_AD_WORDS},
      {"Google Ads Search", GOOGLE_AD_WORDS},
      {"Google Ads Display", GOOGLE_AD_WORDS},
      {"Google Ads Video", GOOGLE_AD_WORDS},
      {"Social Installs", SOCIAL_ADS},
      {"Off-Social Installs", SOCIAL_ADS},
      {"Social Photos Installs", SOCIAL_ADS},
      {"Social Messenger Installs", SOCIAL_ADS},
      {"Snapchat Audience Network", SNAPCHAT},
      {"Snapchat Installs", SNAPCHAT},
      {"Twitter Installs", TWITTER},
      {"Twitter Audience Platform", TWITTER},
  };
  for (const auto& [reported, simplified] : m_map)
    if (reported == network) return std::string(simplified);
  return network;
}

}  // namespace

InstallConversionData InstallConversionData::Load() {
  return StoredJson::read<InstallConversionData>(PLAYER_PREFS_KEY).value_or(InstallConversionData{.exists = false});
}

void InstallConversionData::Populate(EventData& userData) const {
  if (m_keys.size() == m_values.size()) userData.setAll(EventData::fromTexts(m_keys, m_values, STRING_NULL_VALUE));
}

void InstallParameters::FromAttribution::UpdateWithAttribution(const AttributionService::Attribution& from) {
  *this = {from.adid,
      from.network,
      from.adgroup,
      from.campaign,
      from.creative,
      from.clickLabel,
      from.trackerName,
      from.trackerToken,
      from.costType,
      from.costAmount.value_or(0),
      from.costCurrency,
      m_suffix,
      from.costAmount.has_value()};
}

void InstallParameters::FromAttribution::Populate(EventData& userData) const {
  EventData parameters{{"adid", adid},
      {"network", network},
      {"adgroup", adgroup},
      {"campaign", campaign},
      {"creative", creative},
      {"clickLabel", clickLabel},
      {"trackerName", trackerName},
      {"trackerToken", trackerToken}};
  if (m_haveCost)
    parameters.setAll({{"costType", costType}, {"costAmount", costAmount}, {"costCurrency", costCurrency}});
  for (const auto& [name, value] : parameters) userData.set("atrib_" + name + "_" + m_suffix, value);
}

void InstallParameters::FromAttribution::PopulateSimulatedConversionData(EventData& userData) const {
  userData.setAll({{"media_source", simplifiedNetworkName(network)},
      {"campaign", campaign},
      {"cd_siteid", adgroup},
      {"adset", adgroup},
      {"cd_ad", creative}});
}

void InstallParameters::InitializeUserData() {
  m_attribInit.m_suffix = "init";
  m_attribAct.m_suffix = "act";
  m_conversionData = InstallConversionData::Load();
}

void InstallParameters::UpdateWithAttribution(const AttributionService::Attribution& attribution) {
  if (!std::exchange(m_haveBeenReceived, true)) m_attribInit.UpdateWithAttribution(attribution);
  m_attribAct.UpdateWithAttribution(attribution);
  UserDataLoader::Save(*this);
}

void InstallParameters::Populate(EventData& userData) const {
  if (!m_haveBeenReceived) return;
  m_attribInit.Populate(userData);
  m_attribAct.Populate(userData);
  if (m_conversionData.exists)
    m_conversionData.Populate(userData);
  else
    m_attribInit.PopulateSimulatedConversionData(userData);
}

}  // namespace YModules::Analytics
