#pragma once

#include "game/persistence/database/Job.hpp"
#include "game/persistence/database/RowValue.hpp"

namespace Quennet::Database {

// A configuration that the server has sent. There is only one of each name.
class ClientConfig {
public:
  static constexpr std::string_view translations = "Translations";
  static constexpr std::int16_t translationsVersion = 1;
  static constexpr std::string_view dailyEvent = "DailyEvent";
  static constexpr std::int16_t dailyEventVersion = 1;
  static constexpr std::string_view specialEvent = "SpecialEvent";
  static constexpr std::int16_t specialEventVersion = 1;

  ClientConfig() = default;
  ClientConfig(std::int64_t rowid, std::int16_t version, std::int16_t id, std::string name, std::string data)
      : rowid(rowid),
        version(version),
        id(id),
        name(std::move(name)),
        data(std::move(data)) {}

  RowValue<std::int64_t> rowid = 0;
  RowValue<std::int16_t> version = 0;
  RowValue<std::int16_t> id = 0;
  RowValue<std::string> name;
  RowValue<std::string> data;
  // Whether the configuration was applied since its data last changed. The network code maintains this.
  bool applied() const { return _applied; }
  void setApplied(bool applied) { _applied = applied; }

private:
  bool _applied = false;
};
using ClientConfigPtr = std::shared_ptr<ClientConfig>;

class ReadClientConfig : public Job {
public:
  explicit ReadClientConfig(ID id = ID::ReadClientConfig) : Job(id, READ) {}
  std::vector<ClientConfigPtr> listData;
  std::string getStatement() override;

protected:
  void _readValues() override;
  void _writeValues() override {}
};

// CreateClientConfig and UpdateClientConfig write the values that the row has when the job runs.
class CreateClientConfig : public Job {
public:
  explicit CreateClientConfig(ClientConfigPtr row, ID id = ID::CreateClientConfig);
  const ClientConfigPtr d;
  std::string getStatement() override;

protected:
  void _readValues() override {}
  void _writeValues() override;
};

class UpdateClientConfig : public Job {
public:
  explicit UpdateClientConfig(ClientConfigPtr row, ID id = ID::UpdateClientConfig);
  const ClientConfigPtr d;
  std::string getStatement() override;

protected:
  void _readValues() override {}
  void _writeValues() override;
};

}  // namespace Quennet::Database

using Quennet::Database::ClientConfig;
