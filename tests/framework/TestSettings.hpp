/*
 * Provides Settings that need no asset files, count the checks of user data and let a test decide
 * when the advertising id arrives, by calling the stored receiver.
 */
#pragma once

#include "game/framework/config/Settings.hpp"
#include "game/persistence/save/SaveValues.hpp"

#include <functional>

// Makes its own assets, with the values of the constructors.
class TestSettings : public Settings {
public:
  int checks = 0;
  bool advertisingIds = false;  // the system has such a service
  std::function<void(std::string)> answer;

  void onCreate() override {
    featuresAssetBase = engine::createAsset<FeatureOnOff>();
    generalAssetsSettings = engine::createAsset<GeneralAssetsSettings>();
    saveValueLimitsAsset = engine::createAsset<SaveValueLimitsAsset>();
    // One entry for each value below MAX, so the enum values can serve as indexes.
    saveValueLimitsAsset->intLimits.resize(static_cast<std::size_t>(IntValues::MAX));
    saveValueLimitsAsset->longLimits.resize(static_cast<std::size_t>(LongValues::MAX));
    // Runs last, so that the base finds the assets in place.
    Settings::onCreate();
  }

protected:
  void saveDataLoaded_checkUserData(bool, bool) override { ++checks; }
  bool requestAdvertisingId(std::function<void(std::string)> receiver) override {
    answer = std::move(receiver);
    return advertisingIds;
  }
};
