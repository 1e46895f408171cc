#pragma once

#include "game/framework/core/GlobalTypes.hpp"
#include "game/persistence/database/DatabaseBase.hpp"

namespace Quennet::Database {

struct ItemStats {
  GLOBALTYPE globalType = GLOBALTYPE::None;
  std::int32_t levelIndex = 0;
  std::int32_t upgradePoints = 0;
};

// The game's database with its schema. The start-up runs load1 and then load2.
class Database : public DatabaseBase {
public:
  using KeyValueDevice = Quennet::Database::KeyValueDevice;
  using KeyValueUser = Quennet::Database::KeyValueUser;

  static constexpr std::int32_t DatabaseVersion = 3;
  static inline engine::Ref<Database> instance;   // main thread only; other threads use `_instance`
  std::map<GLOBALTYPE, ItemStats> itemStatsDict;  // for a game whose items have levels; not stored

  // Brings the schema up to date and loads the configurations from the server.
  engine::Routine load1();
  // Loads the settings of the device and the accounts, and selects an account.
  engine::Routine load2();

protected:
  bool openDatabase() override;
  void quitting() override {}
  void init() override { instance = this; }

private:
  // Queues the transaction that updates the schema from `version` to the next one.
  JobArray updateFrom(std::int32_t version);
};

}  // namespace Quennet::Database

using Quennet::Database::Database;
