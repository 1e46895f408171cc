#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/framework/config/FeatureOnOffAssetBase.hpp"
#include "game/framework/config/GeneralAssetsSettings.hpp"
#include "game/persistence/save/SaveValueLimitsAsset.hpp"

#include <memory>
#include <string>

struct DateTime;
namespace JobQueueJobs {
struct IntReference;
}
namespace Quennet::Database {
enum class KeyValueDevice : std::int32_t;
}

// Holds the configuration that the framework reads everywhere, and runs what follows when save data has been loaded.
class SettingsBase : public engine::Behaviour {
public:
  // Exists from the boot scene on.
  static inline engine::Ref<SettingsBase> _instance;

  engine::Asset<FeatureOnOffAssetBase> featuresAssetBase;
  engine::Asset<GeneralAssetsSettings> generalAssetsSettings;
  engine::Asset<SaveValueLimitsAsset> saveValueLimitsAsset;

  // Settings of this device, kept in the database; empty when there is none.
  std::string GetSettingDevice(Quennet::Database::KeyValueDevice key) const;
  void SetSettingDevice(Quennet::Database::KeyValueDevice key, const std::string& value, bool saveAsync);
  // Shows everything in another language, from now on and after the next start.
  void langIndexChanged(std::int32_t index);

  // Move a time by the hours of the switch CurrentTimeAddHours, to try out what happens later.
  void OffsetSecondsSinceEpoch(std::int32_t& seconds) const;
  void OffsetDateTime(DateTime& dateTime) const;

  // At the launch and whenever save data from the server was applied. Opens the first play session.
  virtual void saveDataLoaded(bool justLaunched, bool saveChanged);
  // Starts analytics; start-up goes on once `canContinue` is not 0.
  virtual engine::Routine InitErrorTrackingPlugins(
      std::string pluginUserId, bool justLaunched, std::shared_ptr<JobQueueJobs::IntReference> canContinue);
  virtual engine::Routine InitPlugins(std::string pluginUserId, bool justLaunched);
  // Brings the save data to the current version; true when that changed its version number.
  virtual bool CheckUserDataUpgrade();
  // Of InternetAccessFlags: what came, and all that there is.
  virtual void GotInternetAccess(std::uint8_t /*flagsAdded*/, std::uint8_t /*flagsTotal*/) {}
  virtual void ConsentStatusChanged() {}

  void onCreate() override;

  FIELDS(featuresAssetBase, generalAssetsSettings, saveValueLimitsAsset)

protected:
  virtual void saveDataLoaded_checkUserData(bool justLaunched, bool saveChanged) = 0;
};
