/*
 * Jobs that keep data for the server in one table: one inserts a row, one reads a single row of a
 * given data type, and one deletes a row. The rowid stored by the read job is what the delete job
 * needs.
 */
#include "game/persistence/tables/UploadToServer.hpp"

namespace Quennet::Database {

std::string ReadUploadToServer::getStatement() {
  return "SELECT rowid, rawData, extraText FROM UploadToServer WHERE dataType = ? LIMIT 1;";
}

void ReadUploadToServer::_readValues() {
  rowid = readInt64();
  rawData = readByteArray();
  extraText = readString();
}

CreateUploadToServer::CreateUploadToServer(Bytes rawData, std::string extraText, std::int32_t dataType)
    : Job(ID::CreateUploadToServer, WRITE_ONLY),
      rawData(std::move(rawData)),
      extraText(std::move(extraText)),
      dataType(dataType) {
  returnRowid = -1;
}

std::string CreateUploadToServer::getStatement() {
  return "INSERT INTO UploadToServer (rawData, extraText, dataType) VALUES (?, ?, ?);";
}

// The order must match the columns named in the INSERT.
void CreateUploadToServer::_writeValues() {
  writeByteArray(rawData);
  writeString(extraText);
  writeInt32(dataType);
}

DeleteUploadToServer::DeleteUploadToServer(std::int64_t rowid)
    : Job(ID::DeleteUploadToServer, WRITE_ONLY),
      rowid(rowid) {
  returnRowid = -1;
}

std::string DeleteUploadToServer::getStatement() { return "DELETE FROM UploadToServer WHERE rowid = ?;"; }

}  // namespace Quennet::Database
