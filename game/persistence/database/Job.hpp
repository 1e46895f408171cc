#pragma once

#include "engine/base/Enum.hpp"
#include "game/util/bytes/ByteArray.hpp"

#include <atomic>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

namespace Quennet::Database {

class DatabaseBase;

// The kinds of jobs, as log lines number them.
// clang-format off
ENUM(ID, std::int16_t,
     None, WriteDummy, ReadInt, ReadString, Reserved4, Reserved5, Reserved6, Reserved7, Reserved8, Reserved9, Reserved10,
     ReadAccounts, CreateAccount, UpdateAccount, ReadClientConfig, CreateClientConfig, UpdateClientConfig,
     ReadKeyValue, CreateKeyValue, UpdateKeyValue, ReadSaveData = 23, UpdateSaveData,
     ReadUploadToServer, CreateUploadToServer, DeleteUploadToServer,
     ReadGhostData, CreateGhostData, DeleteGhostData, CountGhostData, ListGhostData, DumpGhostDatas)

// How a job ended. CustomCheckFailed: what it has read did not pass its own check.
ENUM(JobDoneBase, std::uint8_t,
     NotDone, Done, DatabaseNotOpen, PrepareFailed, BindValuesFail, ReadValuesFail, ExecuteFail, CustomCheckFailed)
// clang-format on

// One statement with its parameters and the rows that it reads. To be made with makeJob, queued with
// DatabaseBase::executeAsync, and asked for its end by `done` or by a callback.
class Job {
public:
  static constexpr bool READ = true;
  static constexpr bool WRITE_ONLY = false;

  Job(ID id, bool read) : id(id), read(read), instanceID(++_instanceID) {}
  Job(const Job&) = delete;
  virtual ~Job() = default;

  const ID id;
  const bool read;  // else a statement that yields no rows
  const std::int32_t instanceID;
  std::int32_t maxSteps = 10000;  // one more row than this is read at most
  // Not 0 asks for the id of the new row, which then stands here.
  std::int64_t returnRowid = 0;

  // Any thread. Once it is set, everything that the job has read is there.
  std::atomic<JobDoneBase> done = JobDoneBase::NotDone;
  bool isDone() const { return done != JobDoneBase::NotDone; }
  // For a callback that comes before `done` is set.
  bool failed() const { return failure != JobDoneBase::NotDone; }

  using OnDoneDelegate = std::function<void(Job&)>;
  // Called on the main thread in the frame after the job has ended; or, with onDoneThreaded, by the thread that runs
  // it, with the database lock still held: then not for a job that fails in an array. A job that is run at once only
  // calls the latter.
  OnDoneDelegate onDone;
  bool onDoneThreaded = false;

  virtual std::string getStatement() = 0;

protected:
  // Reads the current row with the readers below, column by column.
  virtual void _readValues() = 0;
  // Writes every parameter with the writers below, in their order.
  virtual void _writeValues() = 0;
  // Asked just before the job runs, with the database lock held: a newer write has made this one pointless. It then
  // ends as done.
  virtual bool isOutdated() { return false; }
  // A write has succeeded, and no transaction can undo it any more; the database lock is still held.
  virtual void wasWritten() {}

  void writeInt16(std::int16_t value) { writeInt32(value); }
  void writeInt32(std::int32_t value);
  void writeInt64(std::int64_t value);
  void writeFloat(float value) { writeDouble(value); }
  void writeDouble(double value);
  void writeString(std::string_view value);
  void writeByteArray(const Bytes& value);  // none counts as empty
  // Of the row to change. One that is not stored fails: the statement would change nothing and end as done.
  void writeRowid(std::int64_t rowid);

  std::int16_t readInt16();  // the nearest that fits
  std::int32_t readInt32();
  std::int64_t readInt64();
  float readFloat() { return static_cast<float>(readDouble()); }
  double readDouble();
  std::string readString();
  Bytes readByteArray();  // never none

  // Set by a writer or reader that fails: the job then ends with BindValuesFail or ReadValuesFail.
  std::uint8_t errors = 0;
  // The code with which the job will end unless that is a success; _readValues may set CustomCheckFailed.
  JobDoneBase failure = JobDoneBase::NotDone;
  // That runs the job, from isOutdated on.
  DatabaseBase* database = nullptr;

private:
  friend class DatabaseBase;
  friend class DestroyAllTables;

  // What running the statement once came to: NotDone when it went well.
  struct Attempt {
    JobDoneBase failure = JobDoneBase::NotDone;
    int code = 0;  // the library's
    std::string message;
  };
  Attempt attempt(sqlite3* connection);
  void writeValues(sqlite3_stmt* statement);
  void readValues(sqlite3_stmt* statement);
  std::int32_t ParametersBindCount() const { return c - 1; }
  void finish() { done = failed() ? failure : JobDoneBase::Done; }

  sqlite3_stmt* ptr = nullptr;  // while it binds or reads
  std::int32_t c = 0;           // parameter, from 1, or column, from 0
  std::int32_t rowsRead = 0;

  static inline std::atomic<std::int32_t> _instanceID = 0;
};

using JobPtr = std::shared_ptr<Job>;
// Run in one go; a transaction when DatabaseBase::begin and commit enclose it. Empty entries are skipped.
using JobArray = std::vector<JobPtr>;

// A job that was forgotten runs when its last holder lets go of it.
void releaseJob(Job* job);

template <class T, class... Arguments> std::shared_ptr<T> makeJob(Arguments&&... arguments) {
  return std::shared_ptr<T>(new T(std::forward<Arguments>(arguments)...), releaseJob);
}

// The callback of a job that inserts the row `d`: the row takes its new id.
template <class T> void takeRowid(Job& job) {
  const T& created = static_cast<const T&>(job);
  if (created.done == JobDoneBase::Done) created.d->rowid = created.returnRowid;
}

// A plain statement.
class JobWriteDummy : public Job {
public:
  explicit JobWriteDummy(std::string statement) : Job(ID::WriteDummy, WRITE_ONLY), statement(std::move(statement)) {}
  const std::string statement;
  std::string getStatement() override { return statement; }

protected:
  void _readValues() override {}
  void _writeValues() override {}
};

// Reads one number: the first column of the last row.
class JobReadInt : public Job {
public:
  explicit JobReadInt(std::string statement) : Job(ID::ReadInt, READ), statement(std::move(statement)) {}
  const std::string statement;
  std::int32_t value = 0;
  std::string getStatement() override { return statement; }

protected:
  void _readValues() override { value = readInt32(); }
  void _writeValues() override {}
};

// Reads one text: the first column of the last row; none without a row.
class JobReadString : public Job {
public:
  explicit JobReadString(std::string statement) : Job(ID::ReadString, READ), statement(std::move(statement)) {}
  const std::string statement;
  std::optional<std::string> value;
  std::string getStatement() override { return statement; }

protected:
  void _readValues() override { value = readString(); }
  void _writeValues() override {}
};

// Drops every table and, when asked to, closes the file and quits the application.
class DestroyAllTables : public Job {
public:
  explicit DestroyAllTables(bool quitAfter);
  static constexpr std::string_view statement = "SELECT name FROM sqlite_master WHERE type = 'table';";
  const bool quitAfter;
  std::vector<std::string> listData;
  std::string getStatement() override { return std::string(statement); }

protected:
  void _readValues() override;
  void _writeValues() override {}

private:
  void dropTables();
};

}  // namespace Quennet::Database
