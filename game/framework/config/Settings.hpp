#pragma once

#include "game/framework/config/FeatureOnOff.hpp"
#include "game/framework/config/SettingsBase.hpp"

#include <functional>

// The game's settings behaviour.
class Settings : public SettingsBase {
public:
  static inline engine::Ref<Settings> instance;

  // None when the scene gives switches of another kind.
  const engine::Asset<FeatureOnOff>& features() const { return featuresAsset; }

  // As the system gave it; empty when it gave none.
  std::string advertisingId;
  bool attributionInitialized = false;
  bool pluginsInitialized = false;

  void saveDataLoaded(bool justLaunched, bool saveChanged) override;
  engine::Routine InitErrorTrackingPlugins(
      std::string pluginUserId, bool justLaunched, std::shared_ptr<JobQueueJobs::IntReference> canContinue) override;
  engine::Routine InitPlugins(std::string pluginUserId, bool justLaunched) override;
  void ConsentStatusChanged() override;
  // Whether the install may be tracked: until its origin is known, and from then on with consent.
  static bool CheckAttributionTrackingOptions();

  void onCreate() override;

protected:
  void saveDataLoaded_checkUserData(bool justLaunched, bool saveChanged) override;

  // Asks the system and calls back later, with an empty text when there is none. False when there is no such service,
  // as here.
  virtual bool requestAdvertisingId(std::function<void(std::string)> /*answer*/) { return false; }

private:
  engine::Routine waitForAdvertisingId();
  engine::Routine InitAttribution();

  engine::Asset<FeatureOnOff> featuresAsset;
  bool waitingAdvertisingId = false;
};
