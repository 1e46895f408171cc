#pragma once

#include "game/persistence/database/Job.hpp"

// Data that waits to be sent to the server.
namespace Quennet::Database {

// Reads the first row of this `dataType`. `rowid` stays 0 if there is none.
class ReadUploadToServer : public Job {
public:
  explicit ReadUploadToServer(std::int32_t dataType) : Job(ID::ReadUploadToServer, READ), dataType(dataType) {}
  const std::int32_t dataType;
  std::int64_t rowid = 0;
  Bytes rawData;
  std::string extraText;
  std::string getStatement() override;

protected:
  void _readValues() override;
  void _writeValues() override { writeInt32(dataType); }
};

class CreateUploadToServer : public Job {
public:
  CreateUploadToServer(Bytes rawData, std::string extraText, std::int32_t dataType = 0);
  const Bytes rawData;
  const std::string extraText;
  const std::int32_t dataType;  // ReadUploadToServer finds the row by this
  std::string getStatement() override;

protected:
  void _readValues() override {}
  void _writeValues() override;
};

class DeleteUploadToServer : public Job {
public:
  explicit DeleteUploadToServer(std::int64_t rowid);
  const std::int64_t rowid;
  std::string getStatement() override;

protected:
  void _readValues() override {}
  void _writeValues() override { writeInt64(rowid); }
};

}  // namespace Quennet::Database
