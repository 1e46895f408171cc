#pragma once

#include "game/services/analytics/module/AUserData.hpp"
#include "game/services/analytics/outside/AnalyticsServices.hpp"

#include <string>
#include <vector>

namespace YModules::Analytics {

// Data about the installation that another attribution service may have stored. This game only reads it.
struct InstallConversionData {
  static constexpr std::string_view PLAYER_PREFS_KEY = "Analytics_Conversion_Data";

  std::vector<std::string> m_keys, m_values;
  bool exists = true;  // unless the stored text denies it, or there is none
  FIELDS(m_keys, m_values, exists)

  static InstallConversionData Load();
  void Populate(EventData& userData) const;
};

// The advert that brought the player to the game. Events wait until it is known or `Timeout` is called.
class InstallParameters : public AUserData {
public:
  static constexpr std::string_view PLAYER_PREFS_KEY = "Analytics_InstallParameters";

  bool haveBeenReceived() const { return m_haveBeenReceived; }
  bool canBeSent() const { return m_haveBeenReceived || timedOut; }
  void Timeout() { timedOut = true; }
  // Saves the result. The first result is kept for good, beside the latest one.
  void UpdateWithAttribution(const AttributionService::Attribution& attribution);

  void InitializeUserData() override;
  // Adds nothing before the parameters have been received.
  void Populate(EventData& userData) const override;

  FIELDS_AFTER(AUserData, m_attribInit, m_attribAct, m_conversionData, m_haveBeenReceived)

  struct FromAttribution {
    std::string adid, network, adgroup, campaign, creative, clickLabel, trackerName, trackerToken, costType;
    double costAmount = 0;
    std::string costCurrency;
    std::string m_suffix;  // the end of its keys: "init" or "act"
    bool m_haveCost = false;
    // clang-format off
    FIELDS(adid, network, adgroup, campaign, creative, clickLabel, trackerName, trackerToken, costType, costAmount,
        costCurrency, m_suffix, m_haveCost)
    // clang-format on

    void UpdateWithAttribution(const AttributionService::Attribution& from);
    void Populate(EventData& userData) const;
    void PopulateSimulatedConversionData(EventData& userData) const;
  };

private:
  FromAttribution m_attribInit, m_attribAct;
  InstallConversionData m_conversionData{.exists = false};
  bool m_haveBeenReceived = false;
  bool timedOut = false;
};

}  // namespace YModules::Analytics
