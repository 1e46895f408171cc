#pragma once

#include "game/framework/config/SettingsBase.hpp"
#include "game/persistence/save/DataHandler.hpp"
#include "game/persistence/tables/SaveData.hpp"
#include "tests/support/TestDatabase.hpp"
#include "tests/support/TestMain.hpp"

class TestSettings : public SettingsBase {
protected:
  void saveDataLoaded_checkUserData(bool, bool) override {}
};

// A game as far as its save data needs one. Its clock stands on the last evening of 2025 and goes on with `pass` only;
// local time is two hours ahead.
class TestGame : public TestDatabase {
public:
  static constexpr std::int64_t evening = 639028080000000000;  // 2025-12-31 20:00

  TestGame() : TestDatabase({.utcClock = [] { return utc; }, .localOffsetTicks = 2 * 3600 * DateTime::ticksPerSecond}) {
    utc = evening;
    TestMain::create()->makeErrorDialog();
    const auto object = engine::SceneObject::create("Settings");
    object->setActive(false);
    settings = object->addComponent<TestSettings>();
    settings->featuresAssetBase = engine::createAsset<FeatureOnOffAssetBase>();
    settings->saveValueLimitsAsset = engine::createAsset<SaveValueLimitsAsset>();
    settings->saveValueLimitsAsset->intLimits.resize(engine::toInt(IntValues::MAX));
    settings->saveValueLimitsAsset->longLimits.resize(engine::toInt(LongValues::MAX));
    object->setActive(true);
  }
  ~TestGame() { stop(); }

  // The start-up up to the first session. False when the database fails to start.
  bool start() override {
    MainBase::quitting = false;
    data = engine::SceneObject::create("Data")->addComponent<DataHandler>();
    if (!TestDatabase::start()) return false;
    read = run(Quennet::Database::makeJob<Quennet::Database::ReadSaveData>(MainBase::account->accountId));
    data->CheckPluginUserIdInitialized();
    settings->saveDataLoaded(true, false);
    world.frames();
    return true;
  }
  // Without a last save.
  void stop() override {
    if (data) engine::destroyNow(engine::Ref(&data->object()));
    TestDatabase::stop();
  }
  bool restart() {
    data->onQuit();
    return TestDatabase::restart();
  }

  UserData& store() { return *data->userData; }
  // Writes at once; true when that was reported as written.
  bool save(std::int32_t likes) {
    store().setInt(IntValues::Likes, likes);
    data->savePlayerData({.sendToServer = true});
    return database->savedGenerations[MainBase::account->accountId] == store().generationCount;
  }
  void pass(std::int64_t seconds) {
    utc += seconds * DateTime::ticksPerSecond;
    world.application.setFixedFrameTime(static_cast<float>(seconds));
    world.frames();
    world.application.setFixedFrameTime(TestWorld::frameTime);
  }

  engine::Ref<SettingsBase> settings;
  engine::Ref<DataHandler> data;
  std::shared_ptr<Quennet::Database::ReadSaveData> read;  // of the last launch

private:
  static inline std::int64_t utc = evening;
};
