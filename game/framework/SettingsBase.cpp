/*
 * Applies the log switches of the feature asset at creation, and reads and writes device settings
 * through the database. The switches are copied into static fields of Log, so a later change of
 * the asset does not reach them by itself.
 */
#include "game/framework/SettingsBase.hpp"

#include "engine/base/Registration.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/Log.hpp"
#include "game/persistence/Database.hpp"

using Quennet::Database::KeyValueDevice;

COMPONENT(SettingsBase, engine::Behaviour);

void SettingsBase::onCreate() {
  _instance = this;
  const FeatureOnOffAssetBase& features = *featuresAssetBase;
  Log::ShowTimestamp = features.debugMessageTimestamp;
  Log::ShowFrameNumber = features.debugMessageFrameNumber;
  Log::detailedDebugLevels = features.detailedDebugLevels;
  Log::SendToCloudDiagnostics = features.sendCustomErrorsToCloudDiagnostics;
  Log::SendEngineErrorsToCloudDiagnostics = features.sendBuiltInErrorsToCloudDiagnostics;
  engine::Time::setTargetFrameRate(60);
}

std::string SettingsBase::GetSettingDevice(KeyValueDevice key) const {
  // A key without a value gives an empty text, so callers cannot tell it from a stored empty one.
  return Database::instance->settingsDevice->get(key).value_or("");
}

void SettingsBase::SetSettingDevice(KeyValueDevice key, const std::string& value, bool saveAsync) {
  Quennet::Database::SettingSave& settings = *Database::instance->settingsDevice;
  settings.set(key, value);
  // Without saveAsync the change waits in settingsDevice for a later save.
  if (saveAsync && settings.numChanged() > 0) Database::instance->executeAsync(settings.saveChanged());
}
