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

// The kinds of jobs. Log lines show their numbers.
// clang-format off
ENUM(ID, std::int16_t,
     None, WriteDummy, ReadInt, ReadString, Reserved4, Reserved5, Reserved6, Reserved7, Reserved8, Reserved9, Reserved10,
     ReadAccounts, CreateAccount, UpdateAccount, ReadClientConfig, CreateClientConfig, UpdateClientConfig,
     ReadKeyValue, CreateKeyValue, UpdateKeyValue, ReadSaveData = 23, UpdateSaveData,
     ReadUploadToServer, CreateUploadToServer, DeleteUploadToServer,
     ReadGhostData, CreateGhostData, DeleteGhostData, CountGhostData, ListGhostData, DumpGhostDatas)

// How a job ended. CustomCheckFailed: the job's own check refused the data.
ENUM(JobDoneBase, std::uint8_t,
     NotDone, Done, DatabaseNotOpen, PrepareFailed, BindValuesFail, ReadValuesFail, ExecuteFail, CustomCheckFailed)
// clang-format on

// One SQL statement with its parameters and the rows that it reads. Create it with `makeJob` and queue it with
// `DatabaseBase::executeAsync`. `done` or a callback tells when it has ended.
class Job {
public:
  static constexpr bool READ = true;
  static constexpr bool WRITE_ONLY = false;

  Job(ID id, bool read) : id(id), read(read), instanceID(++_instanceID) {}
  Job(const Job&) = delete;
  virtual ~Job() = default;

  const ID id;
  const bool read;  // false: the statement returns no rows
  const std::int32_t instanceID;
  std::int32_t maxSteps = 10000;  // limits the rows: at most one more than this is read
  // Any value but 0 requests the id of the new row, which then replaces the value.
  std::int64_t returnRowid = 0;

  // Usable from any thread. Once it is set, everything that the job has read is available.
  std::atomic<JobDoneBase> done = JobDoneBase::NotDone;
  bool isDone() const { return done != JobDoneBase::NotDone; }
  // For a callback that runs before `done` is set.
  bool failed() const { return failure != JobDoneBase::NotDone; }

  using OnDoneDelegate = std::function<void(Job&)>;
  // Called on the main thread in the frame after the job has ended. With `onDoneThreaded`, called instead by the thread
  // that runs the job, while it holds the database lock; in that case not for a job that fails in an array. A job that
  // is run at once, and not queued, calls only the threaded form.
  OnDoneDelegate onDone;
  bool onDoneThreaded = false;

  virtual std::string getStatement() = 0;

protected:
  // Reads the current row column by column, with the read functions below.
  virtual void _readValues() = 0;
  // Binds every parameter in order, with the write functions below.
  virtual void _writeValues() = 0;
  // Called just before the job runs, while the database lock is held. Returns true if a newer write has made this one
  // pointless. The job then ends as Done without running.
  virtual bool isOutdated() { return false; }
  // Called after a successful write that no transaction can undo any more, while the database lock is held.
  virtual void wasWritten() {}

  void writeInt16(std::int16_t value) { writeInt32(value); }
  void writeInt32(std::int32_t value);
  void writeInt64(std::int64_t value);
  void writeFloat(float value) { writeDouble(value); }
  void writeDouble(double value);
  void writeString(std::string_view value);
  void writeByteArray(const Bytes& value);  // null counts as empty
  // Binds the id of the row to change. The job fails if `rowid` is 0, which is a row that is not stored: the statement
  // would change nothing and still end as Done.
  void writeRowid(std::int64_t rowid);

  std::int16_t readInt16();  // clamped to the type's range
  std::int32_t readInt32();
  std::int64_t readInt64();
  float readFloat() { return static_cast<float>(readDouble()); }
  double readDouble();
  std::string readString();
  Bytes readByteArray();  // never null

  // Set by a read or write function that fails. The job then ends with BindValuesFail or ReadValuesFail.
  std::uint8_t errors = 0;
  // The code with which the job will end; NotDone stands for success. `_readValues` may set CustomCheckFailed.
  JobDoneBase failure = JobDoneBase::NotDone;
  // The database that runs the job. Set before `isOutdated` is called.
  DatabaseBase* database = nullptr;

private:
  friend class DatabaseBase;
  friend class DestroyAllTables;

  // The result of running the statement once. `failure` is NotDone if it succeeded.
  struct Attempt {
    JobDoneBase failure = JobDoneBase::NotDone;
    int code = 0;  // the library's result code
    std::string message;
  };
  Attempt attempt(sqlite3* connection);
  void writeValues(sqlite3_stmt* statement);
  void readValues(sqlite3_stmt* statement);
  std::int32_t ParametersBindCount() const { return c - 1; }
  void finish() { done = failed() ? failure : JobDoneBase::Done; }

  sqlite3_stmt* ptr = nullptr;  // the statement, while its values are bound or read
  std::int32_t c = 0;           // the next parameter, from 1, or the next column, from 0
  std::int32_t rowsRead = 0;

  static inline std::atomic<std::int32_t> _instanceID = 0;
};

using JobPtr = std::shared_ptr<Job>;
// Jobs that run without any others in between. They are a transaction if `DatabaseBase::begin` and `commit` enclose
// them. Null entries are skipped.
using JobArray = std::vector<JobPtr>;

// The deleter that `makeJob` sets. If nobody has run the job, runs it now and logs an error.
void releaseJob(Job* job);

template <class T, class... Arguments> std::shared_ptr<T> makeJob(Arguments&&... arguments) {
  return std::shared_ptr<T>(new T(std::forward<Arguments>(arguments)...), releaseJob);
}

// A callback for a job that inserts the row `d`. Stores the new id in that row.
template <class T> void takeRowid(Job& job) {
  const T& created = static_cast<const T&>(job);
  if (created.done == JobDoneBase::Done) created.d->rowid = created.returnRowid;
}

// Runs a plain statement.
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

// Reads one text: the first column of the last row; nullopt if there is no row.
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

// Drops every table. With `quitAfter`, also closes the file and quits the application.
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
