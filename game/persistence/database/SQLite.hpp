#pragma once

#include "game/util/bytes/ByteArray.hpp"

#include <chrono>
#include <cstdint>
#include <mutex>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

// One connection to a database file, and the lock that guards it. Only SQLite.cpp includes the library's header. All
// other code calls the library through the static functions here, which have the library's names.
class SQLite {
public:
  using Value = std::variant<std::monostate, std::int32_t, std::int64_t, float, double, std::string, Bytes>;
  using Row = std::vector<Value>;

  // clang-format off
  // The names and numbers are those of the library. Its header defines macros of the same names, so include it after
  // this one.
  enum : int {
    SQLITE_OK, SQLITE_ERROR, SQLITE_INTERNAL, SQLITE_PERM, SQLITE_ABORT, SQLITE_BUSY, SQLITE_LOCKED, SQLITE_NOMEM,
    SQLITE_READONLY, SQLITE_INTERRUPT, SQLITE_IOERR, SQLITE_CORRUPT, SQLITE_NOTFOUND, SQLITE_FULL, SQLITE_CANTOPEN,
    SQLITE_PROTOCOL, SQLITE_EMPTY, SQLITE_SCHEMA, SQLITE_TOOBIG, SQLITE_CONSTRAINT, SQLITE_MISMATCH, SQLITE_MISUSE,
    SQLITE_NOLFS, SQLITE_AUTH, SQLITE_FORMAT, SQLITE_RANGE, SQLITE_NOTADB, SQLITE_NOTICE, SQLITE_WARNING,
    SQLITE_ROW = 100, SQLITE_DONE
  };
  enum : int { SQLITE_INTEGER = 1, SQLITE_FLOAT, SQLITE_TEXT, SQLITE_BLOB, SQLITE_NULL };
  // clang-format on

  SQLite() = default;
  SQLite(const SQLite&) = delete;
  ~SQLite();

  sqlite3* _conn = nullptr;  // null while closed
  // Hold this lock whenever you use the connection.
  std::recursive_mutex myLock;

  // The functions that return bool log a failure and return false. They wait up to 3 s for a file that another process
  // has locked.
  bool open(const std::string& filename);
  // Opens a database for reading whose file is in memory. `file` must outlive the connection.
  bool openCopy(std::vector<std::uint8_t>& file);
  bool isOpen() const { return _conn != nullptr; }
  // No statement may be running.
  void close();
  // Callable from any thread. Makes the running statement fail soon.
  void interrupt();

  // Binds the values in order; std::monostate becomes the empty text. A statement that returns a row fails here.
  bool executeNonSelect(std::string_view statement, const Row* binds = nullptr);
  // Appends the rows to `results`. A failure while reading them clears `results`.
  bool executeSelect(std::string_view statement, const Row* binds, std::vector<Row>& results);
  // For a caller that holds `myLock`.
  bool executeNonSelect_noLock(std::string_view statement, const Row* binds = nullptr);
  bool executeSelect_noLock(std::string_view statement, const Row* binds, std::vector<Row>& results);

  bool bindValues(sqlite3_stmt* stmtHandle, const Row* binds);
  static Row readRow(sqlite3_stmt* stmtHandle);

  static int sqlite3_open(const std::string& filename, sqlite3*& db);
  static int sqlite3_close(sqlite3* db);
  static int sqlite3_prepare_v2(sqlite3* db, std::string_view sql, sqlite3_stmt*& stmtHandle);
  static int sqlite3_step(sqlite3_stmt* stmtHandle);
  static int sqlite3_finalize(sqlite3_stmt* stmtHandle);
  static std::string sqlite3_errmsg(sqlite3* db);
  static int sqlite3_column_count(sqlite3_stmt* stmtHandle);
  static std::string sqlite3_column_name(sqlite3_stmt* stmtHandle, int column);
  static int sqlite3_column_type(sqlite3_stmt* stmtHandle, int column);
  static std::int32_t sqlite3_column_int32(sqlite3_stmt* stmtHandle, int column);
  static std::int64_t sqlite3_column_int64(sqlite3_stmt* stmtHandle, int column);
  static double sqlite3_column_double(sqlite3_stmt* stmtHandle, int column);
  static const unsigned char* sqlite3_column_text(sqlite3_stmt* stmtHandle, int column);
  static const void* sqlite3_column_blob(sqlite3_stmt* stmtHandle, int column);
  static int sqlite3_column_bytes(sqlite3_stmt* stmtHandle, int column);
  // The library copies texts and blobs.
  static int sqlite3_bind_int(sqlite3_stmt* stmtHandle, int index, std::int32_t value);
  static int sqlite3_bind_int64(sqlite3_stmt* stmtHandle, int index, std::int64_t value);
  static int sqlite3_bind_double(sqlite3_stmt* stmtHandle, int index, double value);
  static int sqlite3_bind_text(sqlite3_stmt* stmtHandle, int index, std::string_view value);
  static int sqlite3_bind_blob(sqlite3_stmt* stmtHandle, int index, const std::vector<std::uint8_t>& value);
  static int sqlite3_bind_parameter_count(sqlite3_stmt* stmtHandle);
  static int sqlite3_clear_bindings(sqlite3_stmt* stmtHandle);
  static std::int64_t sqlite3_last_insert_rowid(sqlite3* db);
  // Returns true if no transaction is open.
  static bool sqlite3_get_autocommit(sqlite3* db);

private:
  bool waitWhileBusy(int tries);

  std::chrono::steady_clock::time_point impatientUntil;
  std::mutex connectionMutex;  // held while `_conn` changes, because `interrupt` uses it from other threads
};
