/*
 * Wraps one connection to an SQLite database. A statement is prepared, gets the values of a Row
 * bound and is stepped; a select copies each result row into a Row. Failures are logged and come
 * back as false. `myLock` is held while statements run, and the `_noLock` forms expect the caller
 * to hold it. `connectionMutex` guards just the connection pointer, so that `interrupt` can reach
 * a statement that is still running. The static functions at the end forward to the library, for
 * code that steps through its own statements.
 */
#include "game/persistence/database/SQLite.hpp"

#include "game/framework/core/Log.hpp"

#include <sqlite3.h>

#include <thread>
#include <utility>

namespace {

// Finalizes the statement at the end of its scope.
struct Statement {
  sqlite3_stmt* handle = nullptr;
  ~Statement() { ::sqlite3_finalize(handle); }
};

void report(std::string_view what, std::string_view statement, sqlite3* connection, int code) {
  std::string message("error in statement ");
  // The library's message describes its latest call on this connection, so report a failure before
  // using the connection again.
  message.append(what).append(" ").append(statement).append(": ").append(::sqlite3_errmsg(connection));
  Log::WriteError(message + " code " + std::to_string(code));
}

bool prepare(sqlite3* connection, std::string_view text, Statement& statement) {
  const int code = SQLite::sqlite3_prepare_v2(connection, text, statement.handle);
  if (code != SQLITE_OK) report("prepare", text, connection, code);
  return code == SQLITE_OK;
}

int bindValue(sqlite3_stmt* statement, int index, const SQLite::Value& value) {
  struct Binder {
    sqlite3_stmt* statement;
    int index;
    // An empty value is stored as empty text, not as NULL. A null Bytes below takes the same path,
    // so it too becomes text and not a blob.
    int operator()(std::monostate) const { return SQLite::sqlite3_bind_text(statement, index, {}); }
    int operator()(std::int32_t number) const { return ::sqlite3_bind_int(statement, index, number); }
    int operator()(std::int64_t number) const { return ::sqlite3_bind_int64(statement, index, number); }
    int operator()(float number) const { return ::sqlite3_bind_double(statement, index, number); }
    int operator()(double number) const { return ::sqlite3_bind_double(statement, index, number); }
    int operator()(const std::string& text) const { return SQLite::sqlite3_bind_text(statement, index, text); }
    int operator()(const Bytes& bytes) const {
      return bytes ? SQLite::sqlite3_bind_blob(statement, index, *bytes) : (*this)(std::monostate());
    }
  };
  return std::visit(Binder{statement, index}, value);
}

SQLite::Value readColumn(sqlite3_stmt* statement, int column) {
  // Get the pointer before the length: reading the pointer may convert the value and so change its length.
  switch (const int type = ::sqlite3_column_type(statement, column)) {
    // Integers come back as 64 bits, even if they were bound as std::int32_t, and floating-point
    // numbers as double. Code that reads the variant must ask for these types.
    case SQLITE_INTEGER: return static_cast<std::int64_t>(::sqlite3_column_int64(statement, column));
    case SQLITE_FLOAT: return ::sqlite3_column_double(statement, column);
    case SQLITE_TEXT: {
      const auto* const text = reinterpret_cast<const char*>(::sqlite3_column_text(statement, column));
      return std::string(text, ::sqlite3_column_bytes(statement, column));
    }
    case SQLITE_BLOB: {
      const auto* const bytes = static_cast<const std::uint8_t*>(::sqlite3_column_blob(statement, column));
      return copyBytes({bytes, static_cast<std::size_t>(::sqlite3_column_bytes(statement, column))});
    }
    case SQLITE_NULL: return {};
    default: Log::WriteError("unexpected sqlite type " + std::to_string(type)); return {};
  }
}

}  // namespace

SQLite::~SQLite() {
  if (!isOpen()) return;
  Log::WriteError("Database not closed properly. Attempting to close");
  close();
}

bool SQLite::open(const std::string& filename) {
  const std::scoped_lock lock(myLock);
  if (isOpen()) return true;
  sqlite3* opened = nullptr;
  const int code = sqlite3_open(filename, opened);
  if (code != SQLITE_OK) {
    Log::WriteError("error opening " + filename + " code " + std::to_string(code));
    sqlite3_close(opened);  // a failed call also returns a connection
    return false;
  }
  // The library keeps `this` for the handler, so the object must stay at its address while the
  // connection is open.
  const auto onBusy = [](void* self, int tries) -> int { return static_cast<SQLite*>(self)->waitWhileBusy(tries); };
  ::sqlite3_busy_handler(opened, onBusy, this);
  const std::scoped_lock connectionLock(connectionMutex);
  // Set last, when the busy handler is in place. The extra lock is for `interrupt`, which reads
  // the pointer without `myLock`.
  _conn = opened;
  return true;
}

bool SQLite::openCopy(std::vector<std::uint8_t>& file) {
  if (!open(":memory:")) return false;
  const auto size = static_cast<std::int64_t>(file.size());
  // The library works directly on the memory of `file` and does not free it, so the vector must
  // stay alive and unchanged until the connection is closed. The size is given twice: for the
  // database and for the buffer that holds it.
  const int code = ::sqlite3_deserialize(_conn, "main", file.data(), size, size, SQLITE_DESERIALIZE_READONLY);
  if (code != SQLITE_OK) {
    report("deserialize", "", _conn, code);
    close();
  }
  return code == SQLITE_OK;
}

// Called by the library while another process has locked the file. After waiting in vain for 3 s, lets all statements
// fail at once for 10 s, because a start runs dozens of them.
bool SQLite::waitWhileBusy(int tries) {
  using namespace std::chrono_literals;
  constexpr auto pause = 10ms;
  const auto now = std::chrono::steady_clock::now();
  // `tries` starts at 0 for each lock that is met, so the limit is reached at 300 * 10 ms = 3 s.
  // The new deadline makes this same call return false, as well as those of the next 10 s, and the
  // library then gives up with a busy error.
  if (tries * pause >= 3s) impatientUntil = now + 10s;
  if (now < impatientUntil) return false;
  std::this_thread::sleep_for(pause);
  return true;
}

void SQLite::close() {
  // `myLock` waits for a running statement to end, and `connectionMutex` keeps `interrupt` away
  // from the pointer. The exchange makes a second close do nothing.
  const std::scoped_lock lock(myLock, connectionMutex);
  if (sqlite3* const connection = std::exchange(_conn, nullptr)) sqlite3_close(connection);
}

void SQLite::interrupt() {
  // Does not take `myLock`: the running statement's thread holds it, so this call would wait for
  // the very statement that it should stop.
  const std::scoped_lock lock(connectionMutex);
  if (_conn) ::sqlite3_interrupt(_conn);
}

bool SQLite::executeNonSelect(std::string_view statement, const Row* binds) {
  const std::scoped_lock lock(myLock);
  return executeNonSelect_noLock(statement, binds);
}

bool SQLite::executeSelect(std::string_view statement, const Row* binds, std::vector<Row>& results) {
  const std::scoped_lock lock(myLock);
  return executeSelect_noLock(statement, binds, results);
}

bool SQLite::executeNonSelect_noLock(std::string_view text, const Row* binds) {
  if (!isOpen()) return false;
  Statement statement;
  if (!prepare(_conn, text, statement) || !bindValues(statement.handle, binds)) return false;
  const int code = ::sqlite3_step(statement.handle);
  // A statement that returns a row also counts as failed here, because its first step gives
  // SQLITE_ROW.
  if (code != SQLITE_DONE) report("step", text, _conn, code);
  return code == SQLITE_DONE;
}

// Appends to `results`. If a step fails, the whole vector is emptied, including rows from before
// the call; a failure to prepare or bind leaves it as it was.
bool SQLite::executeSelect_noLock(std::string_view text, const Row* binds, std::vector<Row>& results) {
  constexpr int maxRows = 1000000;
  if (!isOpen()) return false;
  Statement statement;
  if (!prepare(_conn, text, statement) || !bindValues(statement.handle, binds)) return false;
  int code = ::sqlite3_step(statement.handle);
  for (int rows = 0; code == SQLITE_ROW; code = ::sqlite3_step(statement.handle)) {
    results.push_back(readRow(statement.handle));
    // Row 1000001 is still stored; then the loop ends and what has been read counts as a success.
    if (++rows > maxRows) {
      Log::WriteError("sqlite broke out of endless loop");
      return true;
    }
  }
  if (code == SQLITE_DONE || code == SQLITE_OK) return true;
  report("step", text, _conn, code);
  results.clear();
  return false;
}

bool SQLite::bindValues(sqlite3_stmt* stmtHandle, const Row* binds) {
  if (!binds) return true;
  for (std::size_t i = 0; i < binds->size(); ++i) {
    // Parameters count from 1, so the value at index 0 goes to parameter 1. A surplus value fails
    // with a range error; with too few values, the remaining parameters stay NULL.
    const int code = bindValue(stmtHandle, static_cast<int>(i) + 1, (*binds)[i]);
    if (code == SQLITE_OK) continue;
    report("bind values", ::sqlite3_sql(stmtHandle), ::sqlite3_db_handle(stmtHandle), code);
    return false;
  }
  return true;
}

SQLite::Row SQLite::readRow(sqlite3_stmt* stmtHandle) {
  // The values have to be copied out of the statement, because the library's text and blob
  // pointers become invalid with the next step.
  Row row(::sqlite3_column_count(stmtHandle));
  for (std::size_t column = 0; column < row.size(); ++column)
    row[column] = readColumn(stmtHandle, static_cast<int>(column));
  return row;
}

// The leading :: matters in these functions: without it, the name would refer to the member
// itself.
int SQLite::sqlite3_open(const std::string& filename, sqlite3*& db) { return ::sqlite3_open(filename.c_str(), &db); }
int SQLite::sqlite3_close(sqlite3* db) { return ::sqlite3_close(db); }
int SQLite::sqlite3_prepare_v2(sqlite3* db, std::string_view sql, sqlite3_stmt*& stmtHandle) {
  // The size is passed because a string_view need not end in a zero. As no pointer is given for
  // the rest of the text, just its first statement is compiled.
  return ::sqlite3_prepare_v2(db, sql.data(), static_cast<int>(sql.size()), &stmtHandle, nullptr);
}
int SQLite::sqlite3_step(sqlite3_stmt* stmtHandle) { return ::sqlite3_step(stmtHandle); }
int SQLite::sqlite3_finalize(sqlite3_stmt* stmtHandle) { return ::sqlite3_finalize(stmtHandle); }
std::string SQLite::sqlite3_errmsg(sqlite3* db) { return ::sqlite3_errmsg(db); }
int SQLite::sqlite3_column_count(sqlite3_stmt* stmtHandle) { return ::sqlite3_column_count(stmtHandle); }
std::string SQLite::sqlite3_column_name(sqlite3_stmt* stmtHandle, int column) {
  const char* const name = ::sqlite3_column_name(stmtHandle, column);
  return name ? name : "";
}
int SQLite::sqlite3_column_type(sqlite3_stmt* stmtHandle, int column) {
  return ::sqlite3_column_type(stmtHandle, column);
}
std::int32_t SQLite::sqlite3_column_int32(sqlite3_stmt* stmtHandle, int column) {
  // A larger number loses its upper bits: 4294967297 gives 1.
  return ::sqlite3_column_int(stmtHandle, column);
}
std::int64_t SQLite::sqlite3_column_int64(sqlite3_stmt* stmtHandle, int column) {
  return ::sqlite3_column_int64(stmtHandle, column);
}
double SQLite::sqlite3_column_double(sqlite3_stmt* stmtHandle, int column) {
  return ::sqlite3_column_double(stmtHandle, column);
}
const unsigned char* SQLite::sqlite3_column_text(sqlite3_stmt* stmtHandle, int column) {
  return ::sqlite3_column_text(stmtHandle, column);
}
const void* SQLite::sqlite3_column_blob(sqlite3_stmt* stmtHandle, int column) {
  return ::sqlite3_column_blob(stmtHandle, column);
}
int SQLite::sqlite3_column_bytes(sqlite3_stmt* stmtHandle, int column) {
  return ::sqlite3_column_bytes(stmtHandle, column);
}
int SQLite::sqlite3_bind_int(sqlite3_stmt* stmtHandle, int index, std::int32_t value) {
  return ::sqlite3_bind_int(stmtHandle, index, value);
}
int SQLite::sqlite3_bind_int64(sqlite3_stmt* stmtHandle, int index, std::int64_t value) {
  return ::sqlite3_bind_int64(stmtHandle, index, value);
}
int SQLite::sqlite3_bind_double(sqlite3_stmt* stmtHandle, int index, double value) {
  return ::sqlite3_bind_double(stmtHandle, index, value);
}
// A null pointer would bind NULL, so an empty value needs a valid pointer.
int SQLite::sqlite3_bind_text(sqlite3_stmt* stmtHandle, int index, std::string_view value) {
  const char* const text = value.empty() ? "" : value.data();
  // SQLITE_TRANSIENT makes the library copy the text before it returns, so the caller may pass a
  // temporary.
  return ::sqlite3_bind_text(stmtHandle, index, text, static_cast<int>(value.size()), SQLITE_TRANSIENT);
}
int SQLite::sqlite3_bind_blob(sqlite3_stmt* stmtHandle, int index, const std::vector<std::uint8_t>& value) {
  const void* const bytes = value.empty() ? static_cast<const void*>("") : value.data();
  return ::sqlite3_bind_blob(stmtHandle, index, bytes, static_cast<int>(value.size()), SQLITE_TRANSIENT);
}
int SQLite::sqlite3_bind_parameter_count(sqlite3_stmt* stmtHandle) {
  // This is the highest index, not the number of places: a statement that uses ?1 twice gives 1.
  return ::sqlite3_bind_parameter_count(stmtHandle);
}
int SQLite::sqlite3_clear_bindings(sqlite3_stmt* stmtHandle) { return ::sqlite3_clear_bindings(stmtHandle); }
std::int64_t SQLite::sqlite3_last_insert_rowid(sqlite3* db) { return ::sqlite3_last_insert_rowid(db); }
// True outside a transaction. Some errors make the library roll back by itself, and then this
// turns true before any commit.
bool SQLite::sqlite3_get_autocommit(sqlite3* db) { return ::sqlite3_get_autocommit(db) != 0; }
