#pragma once

#include "game/persistence/database/Job.hpp"

// What waits to be sent to the server.
namespace Quennet::Database {

// The first of its type.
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

// Stores no type, so that ReadUploadToServer doesn't find it.
class CreateUploadToServer : public Job {
public:
  CreateUploadToServer(Bytes rawData, std::string extraText);
  const Bytes rawData;
  const std::string extraText;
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
