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

// Holds the configuration that the framework uses everywhere, and runs the steps after save data was loaded.
class SettingsBase : public engine::Behaviour {
public:
  // The instance exists from the boot scene on.
  static inline engine::Ref<SettingsBase> _instance;

  engine::Asset<FeatureOnOffAssetBase> featuresAssetBase;
  engine::Asset<GeneralAssetsSettings> generalAssetsSettings;
  engine::Asset<SaveValueLimitsAsset> saveValueLimitsAsset;

  // Settings of this device, stored in the database. Returns an empty text if the key is not set.
  std::string GetSettingDevice(Quennet::Database::KeyValueDevice key) const;
  void SetSettingDevice(Quennet::Database::KeyValueDevice key, const std::string& value, bool saveAsync);
  // Shows all texts in the language with the id `index`, and stores it for the next start.
  void langIndexChanged(std::int32_t index);

  // Add the hours of the switch `CurrentTimeAddHours`, to test what happens later.
  void OffsetSecondsSinceEpoch(std::int32_t& seconds) const;
  void OffsetDateTime(DateTime& dateTime) const;

  // Called at the launch, and whenever save data from the server was applied. The first call opens the play session.
  virtual void saveDataLoaded(bool justLaunched, bool saveChanged);
  // Starts analytics. Start-up waits until `canContinue` is not 0.
  virtual engine::Routine InitErrorTrackingPlugins(
      std::string pluginUserId, bool justLaunched, std::shared_ptr<JobQueueJobs::IntReference> canContinue);
  virtual engine::Routine InitPlugins(std::string pluginUserId, bool justLaunched);
  // Converts the save data to the current version. Returns true if this has changed its version number.
  virtual bool CheckUserDataUpgrade();
  // Both parameters are bits of InternetAccessFlags: the new connections, and all that are available.
  virtual void GotInternetAccess(std::uint8_t /*flagsAdded*/, std::uint8_t /*flagsTotal*/) {}
  virtual void ConsentStatusChanged() {}

  void onCreate() override;

  FIELDS(featuresAssetBase, generalAssetsSettings, saveValueLimitsAsset)

protected:
  virtual void saveDataLoaded_checkUserData(bool justLaunched, bool saveChanged) = 0;
};
