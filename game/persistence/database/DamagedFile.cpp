#include "game/persistence/database/DamagedFile.hpp"

#include "engine/base/Files.hpp"
#include "game/framework/core/Log.hpp"
#include "game/persistence/database/SQLite.hpp"
#include "game/persistence/database/Schema.hpp"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <optional>
#include <vector>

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

// Exists while the file may be damaged. Its length is the number of starts that could not read the whole file.
std::string markOf(const std::string& file) { return file + ".suspect"; }

std::string successorOf(const std::string& file) { return file + ".fresh"; }

// Reads everything that a start needs. Leaves out the recorded runs, which are many times as large.
bool startFails(sqlite3* connection) {
  std::string tables, settings, version;
  // A missing table or column is damage only if the file should have it (`mustExist`).
  const auto fails = [connection](std::string_view select, bool mustExist, std::string* answer = nullptr) {
    const int code = readThrough(connection, select, answer);
    return isDamage(code) || code == SQLite::SQLITE_IOERR || (mustExist && code == SQLite::SQLITE_ERROR);
  };
  // The transaction that makes the first tables also stores the version.
  const auto lacksVersion = [&] { return !tables.empty() && version.empty(); };
  return fails("SELECT name FROM sqlite_master;", false, &tables) ||
         fails("SELECT name FROM sqlite_master WHERE name = 'KeyValDevice';", false, &settings) ||
         fails("SELECT value FROM KeyValDevice WHERE key = 'Version' AND value + 0 > 0;", false, &version) ||
         lacksVersion() || fails("SELECT key, value FROM KeyValDevice;", !settings.empty()) ||
         fails("SELECT name, password, accountId FROM Accounts;", !version.empty()) ||
         fails("SELECT version, id, name, data FROM ClientConfig;", !version.empty()) ||
         fails("SELECT accountId, version, timestamp, generationCount, rawData, hash FROM SaveData;", !version.empty());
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

// --- telling damage from failed reads

struct Contents {
  std::vector<std::uint8_t> bytes;  // zeros where the disk could not be read
  bool isWhole = true;
};

// Returns true if the library could not undo the last transaction, which was interrupted. Undoing it would have cleared
// the first byte of the journal.
bool isHalfWritten(const std::string& file) {
  std::ifstream journal(file + "-journal", std::ios::binary);
  return journal.get() > 0 || journal.bad();
}

// Reads the file without the library, which reports some failed reads as damage. Returns nullopt if it cannot be
// opened.
std::optional<Contents> readContents(const std::string& file) {
  constexpr std::size_t blockSize = 4096;
  std::error_code error;
  const std::uintmax_t fileSize = std::filesystem::file_size(file, error);
  std::ifstream input;
  if (!error) input.open(file, std::ios::binary);
  if (!input.is_open()) return std::nullopt;
  Contents contents{std::vector<std::uint8_t>(fileSize), !isHalfWritten(file)};
  for (std::size_t at = 0; at < contents.bytes.size(); at += blockSize) {
    const std::size_t size = std::min(blockSize, contents.bytes.size() - at);
    input.clear();
    input.seekg(static_cast<std::streamoff>(at));
    if (!input.read(reinterpret_cast<char*>(&contents.bytes[at]), static_cast<std::streamsize>(size)))
      contents.isWhole = false;
  }
  return contents;
}

bool isSound(SQLite& copy) {
  std::string answer;
  if (startFails(copy._conn)) return false;
  const int code = readThrough(copy._conn, "PRAGMA integrity_check(1);", &answer);
  return !isDamage(code) && (code != SQLite::SQLITE_DONE || answer == "ok");
}

// Counts a start that could not read the whole file. Returns true if there is no hope that a later one can.
bool isUnreadableForGood(const std::string& file) {
  constexpr std::uintmax_t patience = 3;
  std::ofstream(markOf(file), std::ios::app) << '.';
  std::error_code error;
  const std::uintmax_t starts = std::filesystem::file_size(markOf(file), error);
  return !error && starts >= patience;
}

// --- replacing the file

// If one of the letters with which every database begins is wrong, the library reads nothing of the file.
void restoreFirstLetters(std::vector<std::uint8_t>& file) {
  constexpr std::string_view letters("SQLite format 3\0", 16);
  if (file.size() > letters.size()) std::ranges::copy(letters, file.begin());
}

// Returns all rows that can be read. Where the library stops at a damaged one, this goes on with the next row id. Reads
// columns by position, because their names may be damaged.
std::vector<SQLite::Row> readableRows(SQLite& db, const std::string& table, std::size_t columns) {
  constexpr int longestGap = 1000;  // row ids
  std::vector<SQLite::Row> rows;
  std::int64_t next = 1;
  for (int gap = 0; gap < longestGap; ++gap, ++next) {
    const std::string select = "SELECT *, rowid FROM " + table + " WHERE rowid >= " + std::to_string(next) + ";";
    sqlite3_stmt* statement = nullptr;
    if (SQLite::sqlite3_prepare_v2(db._conn, select, statement) != SQLite::SQLITE_OK) break;
    int code = SQLite::SQLITE_ROW;
    while ((code = SQLite::sqlite3_step(statement)) == SQLite::SQLITE_ROW) {
      SQLite::Row& row = rows.emplace_back(SQLite::readRow(statement));
      row.pop_back();
      row.resize(columns);
      next = std::max(next, SQLite::sqlite3_column_int64(statement, SQLite::sqlite3_column_count(statement) - 1));
      gap = 0;
    }
    SQLite::sqlite3_finalize(statement);
    if (code == SQLite::SQLITE_DONE) break;
  }
  return rows;
}

// Copies a setting. Skips the two versions: the new file has its own schema, and gets the recorded runs that come with
// the game once more.
bool carrySetting(SQLite& to, const SQLite::Row& row) {
  const std::string* const key = std::get_if<std::string>(&row.front());
  if (!key || *key == "Version" || *key == "GhostDataSeedVersion") return true;
  const SQLite::Row named{*key};
  return to.executeNonSelect("DELETE FROM KeyValDevice WHERE key = ?;", &named) &&
         to.executeNonSelect("INSERT INTO KeyValDevice VALUES (?, ?);", &row);
}

// Returns false if a row could not be written.
bool carryRows(SQLite& from, SQLite& to) {
  const std::pair<std::string, std::size_t> tables[] = {{"Accounts", 3},
      {"ClientConfig", 4},
      {"KeyValUser", 3},
      {"SaveData", 6},
      {"UploadToServer", 3},
      {"GhostData", 10}};
  // Without this, one bad entry in the list of tables would hide all tables.
  readThrough(from._conn, "PRAGMA writable_schema = ON;");
  for (const SQLite::Row& row : readableRows(from, "KeyValDevice", 2))
    if (!carrySetting(to, row)) return false;
  for (const auto& [table, columns] : tables) {
    std::string values = "?";
    for (std::size_t column = 1; column < columns; ++column) values += ", ?";
    for (const SQLite::Row& row : readableRows(from, table, columns))
      if (!to.executeNonSelect("INSERT OR REPLACE INTO " + table + " VALUES (" + values + ");", &row)) return false;
  }
  return true;
}

// Returns true if the new file is complete and on the disk.
bool writeSuccessor(const std::string& successor, SQLite& from) {
  std::error_code ignored;
  std::filesystem::remove(successor, ignored);
  SQLite to;
  bool written = to.open(successor) && to.executeNonSelect("BEGIN;");
  for (const SchemaStatement& statement : schema) written = written && to.executeNonSelect(statement.text);
  written = written && carryRows(from, to) && to.executeNonSelect("COMMIT;");
  to.close();
  if (!written) std::filesystem::remove(successor, ignored);
  return written;
}

// Returns `file`.damaged or, if there is one, the next free name up to `file`.damaged-9.
std::string nameForDamaged(const std::string& file) {
  constexpr int mostCopies = 9;
  std::string name = file + ".damaged";
  std::error_code ignored;
  for (int number = 2; number <= mostCopies && std::filesystem::exists(name, ignored); ++number)
    name = file + ".damaged-" + std::to_string(number);
  return name;
}

// Lets the new file take over if the damaged one has been renamed. Otherwise the new file may be incomplete, and goes.
bool takeSuccessor(const std::string& file, bool& isReplaced) {
  const std::string successor = successorOf(file);
  std::error_code error;
  if (std::filesystem::exists(file, error)) {
    std::filesystem::remove(successor, error);
    return true;
  }
  if (!error && std::filesystem::exists(successor, error)) {
    std::filesystem::rename(successor, file, error);
    isReplaced = !error;
  }
  if (error) Log::WriteError("Could not rename " + successor + ": " + error.message());
  return !error;
}

// `from` has what can be read of the file. If this fails or the program ends meanwhile, the next start goes on.
bool replace(const std::string& file, SQLite& from, bool& isReplaced) {
  if (!writeSuccessor(successorOf(file), from)) {
    Log::WriteError("The database is damaged, and no new one could be written: " + file);
    return false;
  }
  const std::string aside = nameForDamaged(file);
  // The journal goes first: if it stayed, it would be applied to the new file.
  for (const char* const part : {"-journal", ""}) {
    std::error_code error;
    if (std::filesystem::exists(file + part, error)) std::filesystem::rename(file + part, aside + part, error);
    if (!error) continue;
    Log::WriteError("The database is damaged and cannot be renamed: " + file + part + ": " + error.message());
    return false;
  }
  Log::WriteError("The database is damaged. It is kept as " + aside + ", and a fresh one begins: " + file);
  std::error_code ignored;
  std::filesystem::remove(markOf(file), ignored);
  return takeSuccessor(file, isReplaced);
}

}  // namespace

bool openOrReplace(SQLite& db, const std::string& file, bool& isReplaced) {
  if (!takeSuccessor(file, isReplaced)) return false;
  constexpr int attempts = 3;
  bool isRead = false;
  for (int attempt = 0; attempt < attempts && !isRead; ++attempt) {
    isRead = open(db, file) && !startFails(db._conn);
    if (!isRead) db.close();
  }
  std::error_code ignored;
  if (isRead && !std::filesystem::exists(markOf(file), ignored)) return true;

  std::optional<Contents> contents = readContents(file);
  SQLite copy;
  if (!contents || !copy.openCopy(contents->bytes)) return isRead;
  const bool isGood = contents->isWhole && isSound(copy);
  bool isUsable = isRead || isGood;
  if (isGood) {
    std::filesystem::remove(markOf(file), ignored);
  } else if (contents->isWhole || isUnreadableForGood(file)) {
    db.close();
    copy.close();
    restoreFirstLetters(contents->bytes);
    isUsable = copy.openCopy(contents->bytes) && replace(file, copy, isReplaced);
  } else {
    Log::WriteError("The database cannot be read at the moment: " + file);
  }
  copy.close();
  return isUsable && open(db, file);
}

bool isDamage(int code) { return code == SQLite::SQLITE_CORRUPT || code == SQLite::SQLITE_NOTADB; }

void noteDamage(const std::string& file) { std::ofstream(markOf(file), std::ios::app); }

bool keepCopyOf(const std::string& file, const std::string& reason) {
  const std::string copy = engine::nameForKeptCopy(file).string();
  std::error_code error;
  std::filesystem::copy_file(file, copy, std::filesystem::copy_options::overwrite_existing, error);
  Log::WriteError(error ? "Could not keep a copy of the database as " + copy + ": " + error.message()
                        : "A copy of the database is kept as " + copy + ": " + reason);
  return !error;
}

}  // namespace Quennet::Database
