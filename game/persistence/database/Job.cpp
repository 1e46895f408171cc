/*
 * Runs the SQL statement of a job and moves values between the job and the library. `attempt`
 * prepares the statement, has the subclass bind its parameters, then steps through the rows and
 * has the subclass read them; it returns the outcome and leaves `done` alone. The write and read
 * helpers share `ptr` and `c`, so they work just inside `_writeValues` and `_readValues`, in
 * parameter or column order. The rest deals with jobs released before they ran and with dropping
 * tables.
 */
#include "game/persistence/database/Job.hpp"

#include "game/framework/core/Log.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/persistence/database/DatabaseBase.hpp"

#include <algorithm>
#include <limits>

namespace Quennet::Database {

Job::Attempt Job::attempt(sqlite3* connection) {
  const std::string text = getStatement();
  if (text.empty()) return {JobDoneBase::PrepareFailed, 0, "no statement " + std::to_string(engine::toInt(id))};

  struct Statement {
    sqlite3_stmt* handle = nullptr;
    ~Statement() { SQLite::sqlite3_finalize(handle); }
  } statement;
  const auto failed = [&](JobDoneBase failure, std::string_view what, int code) {
    std::string message("error ");
    message.append(what).append(" ").append(text).append(": ").append(SQLite::sqlite3_errmsg(connection));
    if (code != 0) message.append(" code ").append(std::to_string(code));
    return Attempt{failure, code, std::move(message)};
  };

  int code = SQLite::sqlite3_prepare_v2(connection, text, statement.handle);
  if (code != SQLite::SQLITE_OK) return failed(JobDoneBase::PrepareFailed, "in statement prepare", code);
  writeValues(statement.handle);
  if (errors != 0) return failed(JobDoneBase::BindValuesFail, "in statement bind values", 0);
  const std::int32_t parameters = SQLite::sqlite3_bind_parameter_count(statement.handle);
  // `c` starts at 1 and each write advances it, so three writes leave 4 and count as 3. The check
  // comes before the first step because the library treats an unbound parameter as NULL without an
  // error.
  if (parameters != ParametersBindCount()) {
    errors = 1;
    return {JobDoneBase::BindValuesFail,
        0,
        "statement bind parameter count mismatch " + std::to_string(parameters) + " got " +
            std::to_string(ParametersBindCount()) + " statement " + text};
  }

  code = SQLite::sqlite3_step(statement.handle);
  if (!read) {
    // One step completes a write. A statement that returns a row here ends as ExecuteFail.
    if (code == SQLite::SQLITE_DONE) return {};
    return failed(JobDoneBase::ExecuteFail, "in statement step", code);
  }
  for (std::int32_t row = 0; code == SQLite::SQLITE_ROW; code = SQLite::sqlite3_step(statement.handle)) {
    // If an earlier attempt read 3 rows, rows 0 to 2 are skipped and reading resumes with the
    // fourth, so `_readValues` does not see a row twice. This relies on the rows coming in the
    // same order again.
    if (row++ < rowsRead) continue;  // an earlier attempt has read this row
    ++rowsRead;
    readValues(statement.handle);
    if (errors != 0) return failed(JobDoneBase::ReadValuesFail, "reading values", 0);
    if (row > maxSteps) {
      Log::WriteError("sqlite broke out of endless loop " + text);
      return {};
    }
  }
  if (code == SQLite::SQLITE_DONE || code == SQLite::SQLITE_OK) return {};
  return failed(JobDoneBase::ExecuteFail, "in statement step", code);
}

void Job::writeValues(sqlite3_stmt* statement) {
  // Covers the binding but not the step, so a slow write does not block changes to the rows.
  // Reading a RowValue locks the mutex again, which is why it is recursive.
  const std::scoped_lock lock(rowMutex);
  ptr = statement;
  c = 1;
  _writeValues();
  ptr = nullptr;
}

void Job::readValues(sqlite3_stmt* statement) {
  ptr = statement;
  c = 0;
  _readValues();
  ptr = nullptr;
}

void Job::writeInt32(std::int32_t value) {
  if (SQLite::sqlite3_bind_int(ptr, c++, value) != 0) errors = 1;
}
void Job::writeInt64(std::int64_t value) {
  if (SQLite::sqlite3_bind_int64(ptr, c++, value) != 0) errors = 1;
}
void Job::writeDouble(double value) {
  if (SQLite::sqlite3_bind_double(ptr, c++, value) != 0) errors = 1;
}
void Job::writeString(std::string_view value) {
  if (SQLite::sqlite3_bind_text(ptr, c++, value) != 0) errors = 1;
}
void Job::writeByteArray(const Bytes& value) {
  const std::vector<std::uint8_t> none;
  if (SQLite::sqlite3_bind_blob(ptr, c++, value ? *value : none) != 0) errors = 1;
}
void Job::writeRowid(std::int64_t rowid) {
  writeInt64(rowid);
  if (rowid == 0) errors = 1;
}

std::int16_t Job::readInt16() {
  using Limits = std::numeric_limits<std::int16_t>;
  // 40000 becomes 32767, where a bare cast would give -25536.
  return static_cast<std::int16_t>(std::clamp<std::int32_t>(readInt32(), Limits::min(), Limits::max()));
}
std::int32_t Job::readInt32() { return SQLite::sqlite3_column_int32(ptr, c++); }
std::int64_t Job::readInt64() { return SQLite::sqlite3_column_int64(ptr, c++); }
double Job::readDouble() { return SQLite::sqlite3_column_double(ptr, c++); }

std::string Job::readString() {
  const auto* const text = reinterpret_cast<const char*>(SQLite::sqlite3_column_text(ptr, c));
  // `c` advances here and not above, because both calls need the same column. The explicit length
  // keeps zero bytes inside the text.
  const int length = SQLite::sqlite3_column_bytes(ptr, c++);
  return text ? std::string(text, length) : std::string();
}

Bytes Job::readByteArray() {
  const auto* const bytes = static_cast<const std::uint8_t*>(SQLite::sqlite3_column_blob(ptr, c));
  const int length = SQLite::sqlite3_column_bytes(ptr, c++);
  // The library returns a null pointer for NULL and also for a blob of length 0.
  return bytes ? copyBytes({bytes, static_cast<std::size_t>(length)}) : makeBytes();
}

// As a deleter this runs while the job is still a complete object, so the subclass's statement and
// bind functions can be called; in the destructor of Job they could not. `owner` deletes the job
// on every path. Exceptions are caught because a shared_ptr's deleter must not throw.
void releaseJob(Job* job) {
  const std::unique_ptr<Job> owner(job);
  if (job->isDone()) return;
  try {
    if (DatabaseBase* const database = DatabaseBase::_instance)
      job->read ? database->executeSelect(*job) : database->executeNonSelect(*job);
    else
      Log::WriteError("db instance is null");
    Log::WriteError(
        "someone forgot to execute job! " + std::to_string(engine::toInt(job->id)) + " " + job->getStatement());
  } catch (const std::exception& exception) {
    Log::WriteException(exception);
  }
}

DestroyAllTables::DestroyAllTables(bool quitAfter) : Job(ID::None, READ), quitAfter(quitAfter) {
  onDoneThreaded = true;
  // The tables are dropped after the SELECT has ended, since the library refuses to drop a table
  // while a statement is still reading.
  onDone = [this](Job&) { dropTables(); };
}

void DestroyAllTables::_readValues() {
  std::string name = readString();
  if (!name.empty()) listData.push_back(std::move(name));
}

void DestroyAllTables::dropTables() {
  if (failure != JobDoneBase::NotDone || errors != 0) {
    Log::WriteError("DestroyAllTables execute failed " + std::to_string(engine::toInt(failure)) + " errors " +
                    std::to_string(errors));
    return;
  }
  for (const std::string& name : listData) {
    JobWriteDummy drop("DROP TABLE " + name + ";");
    database->executeNonSelect_noLock(drop);
    if (database->transactionLost) return;  // the next drop would be outside the transaction, and final
  }
  if (!quitAfter) return;
  database->db.close();
  // Swaps the threaded callback for an ordinary one, so that the quit happens on the main thread,
  // after the job has ended.
  onDoneThreaded = false;
  onDone = [](Job&) { MainBase::quit(); };
}

}  // namespace Quennet::Database
