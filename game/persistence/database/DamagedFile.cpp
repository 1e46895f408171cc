#include "game/persistence/database/DamagedFile.hpp"

#include "game/framework/core/Log.hpp"
#include "game/persistence/database/SQLite.hpp"

#include <filesystem>
#include <fstream>

namespace Quennet::Database {

namespace {

// The code with which reading all that the statement selects ends; `text` is what stands in the last row.
int readThrough(sqlite3* connection, std::string_view text, std::string* answer = nullptr) {
  sqlite3_stmt* statement = nullptr;
  int code = SQLite::sqlite3_prepare_v2(connection, text, statement);
  if (code == SQLite::SQLITE_OK) {
    while ((code = SQLite::sqlite3_step(statement)) == SQLite::SQLITE_ROW)
      if (answer) *answer = reinterpret_cast<const char*>(SQLite::sqlite3_column_text(statement, 0));
  }
  SQLite::sqlite3_finalize(statement);
  return code;
}

std::string markOf(const std::string& file) { return file + ".suspect"; }

bool isDamaged(sqlite3* connection, const std::string& file) {
  // All that a start reads. The recorded runs are many times as large.
  for (const std::string_view statement : {"SELECT * FROM sqlite_master;",
           "SELECT * FROM KeyValDevice;",
           "SELECT * FROM Accounts;",
           "SELECT * FROM ClientConfig;",
           "SELECT * FROM SaveData;"})
    if (isDamage(readThrough(connection, statement))) return true;

  std::error_code ignored;
  if (!std::filesystem::exists(markOf(file), ignored)) return false;
  std::string answer;
  const int code = readThrough(connection, "PRAGMA integrity_check(1);", &answer);
  if (isDamage(code)) return true;
  // A page that cannot be read just now says nothing about the file.
  if (code != SQLite::SQLITE_DONE || answer.find("error code=") != std::string::npos) return false;
  if (answer != "ok") return true;
  std::filesystem::remove(markOf(file), ignored);
  return false;
}

void setAside(const std::string& file) {
  const std::string aside = file + ".damaged";
  Log::WriteError("The database is damaged. It is kept as " + aside + ", and a fresh one begins: " + file);
  // The journal first: beside a fresh file it would be taken for that one's.
  for (const char* const part : {"-journal", ""}) {
    std::error_code error;
    std::filesystem::remove(aside + part, error);
    if (!std::filesystem::exists(file + part, error)) continue;
    std::filesystem::rename(file + part, aside + part, error);
    if (error) Log::WriteError("Could not set aside " + file + part + ": " + error.message());
  }
  std::error_code ignored;
  std::filesystem::remove(markOf(file), ignored);
}

bool open(SQLite& db, const std::string& file) {
  if (!db.open(file)) return false;
  // By default a commit is a deletion, which a power failure may undo after the write was reported. Overwriting the
  // journal's head is on the disk at once, and costs less.
  readThrough(db._conn, "PRAGMA journal_mode = PERSIST;");
  readThrough(db._conn, "PRAGMA journal_size_limit = 65536;");
  return true;
}

}  // namespace

bool openOrReplace(SQLite& db, const std::string& file) {
  constexpr int attempts = 3;
  int damaged = 0;
  for (int attempt = 0; attempt < attempts; ++attempt) {
    if (!open(db, file)) continue;
    if (!isDamaged(db._conn, file)) return true;
    ++damaged;
    db.close();
  }
  if (damaged == attempts) setAside(file);
  return damaged > 0 && open(db, file);
}

bool isDamage(int code) { return code == SQLite::SQLITE_CORRUPT || code == SQLite::SQLITE_NOTADB; }

void noteDamage(const std::string& file) { std::ofstream(markOf(file)); }

}  // namespace Quennet::Database
