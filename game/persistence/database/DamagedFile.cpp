#include "game/persistence/database/DamagedFile.hpp"

#include "engine/base/Files.hpp"
#include "game/framework/core/Log.hpp"
#include "game/persistence/database/SQLite.hpp"
#include "game/persistence/database/Schema.hpp"

#include <filesystem>
#include <fstream>

namespace Quennet::Database {

namespace {

// Runs the statement `text` to its end and returns the last result code. `answer` gets column 0 of the last row.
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

std::string successorOf(const std::string& file) { return file + ".fresh"; }

// Reads everything that a start needs. Leaves out the recorded runs, which are many times as large.
bool startMeetsDamage(sqlite3* connection) {
  std::string settings, version;
  if (isDamage(readThrough(connection, "SELECT * FROM sqlite_master;"))) return true;
  readThrough(connection, "SELECT name FROM sqlite_master WHERE name = 'KeyValDevice';", &settings);
  readThrough(connection, "SELECT value FROM KeyValDevice WHERE key = 'Version' AND value + 0 > 0;", &version);

  // A missing table or column is damage only if the file should have it (`mustExist`).
  const auto fails = [connection](std::string_view select, bool mustExist) {
    const int code = readThrough(connection, select);
    return isDamage(code) || (mustExist && code == SQLite::SQLITE_ERROR);
  };
  return fails("SELECT key, value FROM KeyValDevice;", !settings.empty()) ||
         fails("SELECT name, password, accountId FROM Accounts;", !version.empty()) ||
         fails("SELECT version, id, name, data FROM ClientConfig;", !version.empty()) ||
         fails("SELECT accountId, version, timestamp, generationCount, rawData, hash FROM SaveData;", !version.empty());
}

bool isDamaged(sqlite3* connection, const std::string& file) {
  if (startMeetsDamage(connection)) return true;

  std::error_code ignored;
  if (!std::filesystem::exists(markOf(file), ignored)) return false;
  std::string answer;
  const int code = readThrough(connection, "PRAGMA integrity_check(1);", &answer);
  if (isDamage(code)) return true;
  // A page that cannot be read at the moment does not prove that the file is damaged.
  if (code != SQLite::SQLITE_DONE || answer.find("error code=") != std::string::npos) return false;
  if (answer != "ok") return true;
  std::filesystem::remove(markOf(file), ignored);
  return false;
}

void setAside(const std::string& file) {
  const std::string aside = file + ".damaged";
  Log::WriteError("The database is damaged. It is kept as " + aside + ", and a fresh one begins: " + file);
  // The journal goes first: if it stayed, it would be applied to the new file.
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
  // By default a commit deletes the journal. A power failure may undo that, and so the write, after the write was
  // reported as done. With PERSIST a commit overwrites the journal's header, which is on the disk at once and costs
  // less.
  readThrough(db._conn, "PRAGMA journal_mode = PERSIST;");
  readThrough(db._conn, "PRAGMA journal_size_limit = 65536;");
  return true;
}

// Returns the rows up to the first unreadable one. Reads columns by position, because their names may be damaged.
std::vector<SQLite::Row> readableRows(SQLite& db, const std::string& table) {
  std::vector<SQLite::Row> rows;
  sqlite3_stmt* statement = nullptr;
  if (SQLite::sqlite3_prepare_v2(db._conn, "SELECT * FROM " + table + ";", statement) == SQLite::SQLITE_OK)
    while (SQLite::sqlite3_step(statement) == SQLite::SQLITE_ROW) rows.push_back(SQLite::readRow(statement));
  SQLite::sqlite3_finalize(statement);
  return rows;
}

// Copies a setting. Skips the two versions: the new file has its own version, and none of the recorded runs that came
// with the game.
bool carrySetting(SQLite& to, const SQLite::Row& row) {
  const std::string* const key = std::get_if<std::string>(&row.front());
  if (!key || *key == "Version" || *key == "GhostDataSeedVersion") return false;
  const SQLite::Row named{*key};
  return to.executeNonSelect("DELETE FROM KeyValDevice WHERE key = ?;", &named);
}

void carryRows(SQLite& from, SQLite& to) {
  const std::pair<std::string, const char*> tables[] = {
      {"KeyValDevice", "?, ?"}, {"Accounts", "?, ?, ?"}, {"KeyValUser", "?, ?, ?"}, {"SaveData", "?, ?, ?, ?, ?, ?"}};
  // Without this, one bad entry in the list of tables would hide all tables.
  readThrough(from._conn, "PRAGMA writable_schema = ON;");
  for (const auto& [table, values] : tables)
    for (const SQLite::Row& row : readableRows(from, table))
      if (table != "KeyValDevice" || carrySetting(to, row))
        to.executeNonSelect("INSERT OR REPLACE INTO " + table + " VALUES (" + values + ");", &row);
}

// Completes the new file before the damaged one is renamed, so that nothing is lost if the program ends in between.
void writeSuccessor(const std::string& file) {
  std::error_code ignored;
  std::filesystem::remove(successorOf(file), ignored);
  SQLite from, to;
  bool written = from.open(file) && to.open(successorOf(file)) && to.executeNonSelect("BEGIN;");
  for (const SchemaStatement& statement : schema) written = written && to.executeNonSelect(statement.text);
  if (written) carryRows(from, to);
  written = written && to.executeNonSelect("COMMIT;");
  from.close();
  to.close();
  if (!written) std::filesystem::remove(successorOf(file), ignored);
}

void takeSuccessor(const std::string& file) {
  std::error_code error;
  if (!std::filesystem::exists(file, error) && !error) std::filesystem::rename(successorOf(file), file, error);
}

}  // namespace

bool openOrReplace(SQLite& db, const std::string& file) {
  takeSuccessor(file);
  constexpr int attempts = 3;
  int damaged = 0;
  for (int attempt = 0; attempt < attempts; ++attempt) {
    if (!open(db, file)) continue;
    if (!isDamaged(db._conn, file)) return true;
    ++damaged;
    db.close();
  }
  if (damaged == attempts) {
    writeSuccessor(file);
    setAside(file);
    takeSuccessor(file);
  }
  return damaged > 0 && open(db, file);
}

bool isDamage(int code) { return code == SQLite::SQLITE_CORRUPT || code == SQLite::SQLITE_NOTADB; }

void noteDamage(const std::string& file) { std::ofstream(markOf(file)); }

bool keepCopyOf(const std::string& file, const std::string& reason) {
  const std::string copy = engine::nameForKeptCopy(file).string();
  std::error_code error;
  std::filesystem::copy_file(file, copy, std::filesystem::copy_options::overwrite_existing, error);
  Log::WriteError(error ? "Could not keep a copy of the database as " + copy + ": " + error.message()
                        : "A copy of the database is kept as " + copy + ": " + reason);
  return !error;
}

}  // namespace Quennet::Database
