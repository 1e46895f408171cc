/*
 * Applies the configuration when the component is created, and leads the game through the steps
 * that follow loaded save data. onCreate merges the settings file into the assets before other
 * code reads them. saveDataLoaded then upgrades the data, opens the session once, checks and saves
 * if something changed, and finally starts InitPlugins, which derived classes override. The
 * remaining methods handle device settings, the language and a shifted clock.
 */
#include "game/framework/config/SettingsBase.hpp"

#include "engine/base/Registration.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/config/SettingsFile.hpp"
#include "game/framework/core/JobQueue.hpp"
#include "game/framework/core/Log.hpp"
#include "game/net/session/NetworkPacketHandler.hpp"
#include "game/persistence/database/Database.hpp"
#include "game/persistence/save/DataHandlerBase.hpp"
#include "game/ui/text/Loc.hpp"
#include "game/ui/text/LocalizationUIElement.hpp"
#include "game/util/time/DateTime.hpp"
#include "game/util/time/Stamps.hpp"

using Quennet::Database::KeyValueDevice;

COMPONENT(SettingsBase, engine::Behaviour);

void SettingsBase::onCreate() {
  _instance = this;
  // Must come before the lines below, since Log gets copies of the switches and would miss values
  // from the settings file.
  SettingsFile::applyTo(*featuresAssetBase);
  if (generalAssetsSettings) SettingsFile::applyTo(*generalAssetsSettings);
  const FeatureOnOffAssetBase& features = *featuresAssetBase;
  Log::ShowTimestamp = features.debugMessageTimestamp;
  Log::ShowFrameNumber = features.debugMessageFrameNumber;
  Log::detailedDebugLevels = features.detailedDebugLevels;
  Log::SendToCloudDiagnostics = features.sendCustomErrorsToCloudDiagnostics;
  Log::SendEngineErrorsToCloudDiagnostics = features.sendBuiltInErrorsToCloudDiagnostics;
  engine::Time::setTargetFrameRate(60);
}

std::string SettingsBase::GetSettingDevice(KeyValueDevice key) const {
  // An unset key and a stored empty text look the same to the caller.
  return Database::instance->settingsDevice->get(key).value_or("");
}

void SettingsBase::SetSettingDevice(KeyValueDevice key, const std::string& value, bool saveAsync) {
  Quennet::Database::SettingSave& settings = *Database::instance->settingsDevice;
  settings.set(key, value);
  // Without saveAsync the new value stays in memory as a pending change, until a later call with
  // saveAsync writes it.
  if (saveAsync && settings.numChanged() > 0) Database::instance->executeAsync(settings.saveChanged());
}

void SettingsBase::langIndexChanged(std::int32_t index) {
  Loc& texts = *Loc::instance;
  texts.loadLang(index);
  texts.loadLangOverrides();
  // Stores the name of the language that was really loaded, not the requested index.
  SetSettingDevice(KeyValueDevice::Lang, texts.getLangName(texts.loadedLang()), true);
  LocalizationUIElement::refreshAll();
}

void SettingsBase::OffsetSecondsSinceEpoch(std::int32_t& seconds) const {
  seconds = Stamps::hoursAfter(seconds, featuresAssetBase->CurrentTimeAddHours);
}

void SettingsBase::OffsetDateTime(DateTime& dateTime) const {
  // For 2 hours this adds 7200 times ticksPerSecond. A negative number of hours moves the time
  // back.
  dateTime.ticks += 3600 * DateTime::ticksPerSecond * featuresAssetBase->CurrentTimeAddHours;
}

// --- after save data was loaded

void SettingsBase::saveDataLoaded(bool justLaunched, bool saveChanged) {
  DataHandlerBase& data = *DataHandlerBase::_instance;
  // The upgrade is tried only for data that is new to this run, as it would find nothing to
  // convert otherwise.
  const bool upgraded = (justLaunched || saveChanged) && CheckUserDataUpgrade();

  const bool firstSession = !data._sessionOpenOnce;
  if (firstSession) {
    // Set before the attempt, so a failing OpenSession is logged once and not repeated at the next
    // call.
    data._sessionOpenOnce = true;
    try {
      data.OpenSession();
    } catch (const std::exception& exception) {
      Log::WriteException(exception);
    }
    data._sessionOpen = true;
  }
  if (firstSession || saveChanged || upgraded) {
    // Passes true even if only the session or the version is new, so the check treats the data as
    // changed. It runs before the save, which then contains its corrections.
    saveDataLoaded_checkUserData(justLaunched, true);
    data.savePlayerData({.asyncSave = true, .sendToServer = true});
  }

  // The client configurations are applied before InitPlugins is started.
  if (featuresAssetBase->networking && justLaunched) NetworkPacketHandler::instance->ApplyAllClientConfigsNow();
  startRoutine(InitPlugins(data.userDataBase->guidString, justLaunched));
}

bool SettingsBase::CheckUserDataUpgrade() {
  DataHandlerBase& data = *DataHandlerBase::_instance;
  const std::int32_t version = data.userDataBase->getInt(IntValues::Version);
  // If the data has version 7 and initUserData returns 9, this is true. The old number is read
  // first, because the call may replace it.
  return data.initUserData(version) != version;
}

engine::Routine SettingsBase::InitErrorTrackingPlugins(
    std::string, bool, std::shared_ptr<JobQueueJobs::IntReference> canContinue) {
  canContinue->Value = 1;
  co_await engine::nextFrame;
}

engine::Routine SettingsBase::InitPlugins(std::string, bool) { co_await engine::nextFrame; }
