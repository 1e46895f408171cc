/*
 * Keeps the server's configurations in a list in memory and mirrors them in the ClientConfig
 * table. Loading replaces the whole list, creating adds to it at once and queues the insert, and
 * updating only queues a write of the shared row. Rows are looked up and updated by name, not by
 * rowid.
 */
#include "game/persistence/tables/ClientConfig.hpp"

#include "game/persistence/database/DatabaseBase.hpp"

#include <algorithm>

namespace Quennet::Database {

std::string ReadClientConfig::getStatement() { return "SELECT rowid, version, id, name, data FROM ClientConfig;"; }

// The reads take the columns one after another, so their order must match the SELECT.
void ReadClientConfig::_readValues() {
  auto row = std::make_shared<ClientConfig>();
  row->rowid = readInt64();
  row->version = readInt16();
  row->id = readInt16();
  row->name = readString();
  row->data = readString();
  listData.push_back(std::move(row));
}

CreateClientConfig::CreateClientConfig(ClientConfigPtr row, ID id) : Job(id, WRITE_ONLY), d(std::move(row)) {
  returnRowid = -1;
}

std::string CreateClientConfig::getStatement() {
  return "INSERT INTO ClientConfig (version, id, name, data) VALUES(?, ?, ?, ?);";
}

void CreateClientConfig::_writeValues() {
  writeInt16(d->version);
  writeInt16(d->id);
  writeString(d->name.get());
  writeString(d->data.get());
}

UpdateClientConfig::UpdateClientConfig(ClientConfigPtr row, ID id) : Job(id, WRITE_ONLY), d(std::move(row)) {}

std::string UpdateClientConfig::getStatement() {
  // Matching by name also works for a row whose rowid is still 0. The name is the last placeholder
  // here but the third in the insert, so the two _writeValues differ in order.
  return "UPDATE ClientConfig SET version = ?, id = ?, data = ? WHERE name = ?;";
}

void UpdateClientConfig::_writeValues() {
  writeInt16(d->version);
  writeInt16(d->id);
  writeString(d->data.get());
  writeString(d->name.get());
}

// Compares the whole name, case included, and returns null if no row has it.
ClientConfigPtr DatabaseBase::findClientConfig(std::string_view name) const {
  const auto row = std::find_if(listClientconfig.begin(), listClientconfig.end(), [name](const ClientConfigPtr& row) {
    return row->name.get() == name;
  });
  return row != listClientconfig.end() ? *row : nullptr;
}

JobPtr DatabaseBase::loadClientConfigs(bool execute) {
  const auto job = makeJob<ReadClientConfig>();
  job->onDone = [this](Job& job) { JobDone_ReadClientConfig(job); };
  return queueWhen(execute, job);
}

void DatabaseBase::JobDone_ReadClientConfig(Job& job) {
  // Rows that callers got from findClientConfig before this are no longer the ones in the list.
  listClientconfig = static_cast<ReadClientConfig&>(job).listData;
}

JobPtr DatabaseBase::createClientconfig(ClientConfigPtr row, bool execute) {
  // The row can be found before its insert has run. Nothing here looks for an existing row of that
  // name; that is up to the caller.
  listClientconfig.push_back(row);
  const auto job = makeJob<CreateClientConfig>(std::move(row));
  job->onDone = takeRowid<CreateClientConfig>;
  return queueWhen(execute, job);
}

JobPtr DatabaseBase::updateClientconfig(ClientConfigPtr row, bool execute) {
  return queueWhen(execute, makeJob<UpdateClientConfig>(std::move(row)));
}

}  // namespace Quennet::Database
