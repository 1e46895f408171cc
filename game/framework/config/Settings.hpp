#pragma once

#include "game/framework/config/FeatureOnOff.hpp"
#include "game/framework/config/SettingsBase.hpp"

#include <functional>

// The settings component of the game.
class Settings : public SettingsBase {
public:
  static inline engine::Ref<Settings> instance;

  // Null if the scene has feature switches of another class.
  const engine::Asset<FeatureOnOff>& features() const { return featuresAsset; }

  // The id from the operating system; empty if there is none.
  std::string advertisingId;
  bool attributionInitialized = false;
  bool pluginsInitialized = false;

  void saveDataLoaded(bool justLaunched, bool saveChanged) override;
  engine::Routine InitErrorTrackingPlugins(
      std::string pluginUserId, bool justLaunched, std::shared_ptr<JobQueueJobs::IntReference> canContinue) override;
  engine::Routine InitPlugins(std::string pluginUserId, bool justLaunched) override;
  void ConsentStatusChanged() override;
  // True if the origin of the installation may be tracked: until it is known, and afterwards only with consent.
  static bool CheckAttributionTrackingOptions();

  void onCreate() override;

protected:
  void saveDataLoaded_checkUserData(bool justLaunched, bool saveChanged) override;

  // Asks the operating system for the advertising id, and calls `answer` later, with an empty text if there is none.
  // Returns false if there is no such service, as in this default.
  virtual bool requestAdvertisingId(std::function<void(std::string)> /*answer*/) { return false; }

private:
  engine::Routine waitForAdvertisingId();
  engine::Routine InitAttribution();

  engine::Asset<FeatureOnOff> featuresAsset;
  bool waitingAdvertisingId = false;
};
