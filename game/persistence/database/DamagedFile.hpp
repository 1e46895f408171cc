#pragma once

#include <string>

class SQLite;

// Replaces a database file that is damaged or no database any more. The file is renamed, and a new one takes over the
// accounts, settings and save data that can still be read. Otherwise the game could never save again.
namespace Quennet::Database {

// Opens the file. If it is damaged, replaces it first. Returns false and logs the reason if that fails.
bool openOrReplace(SQLite& db, const std::string& file);
// Returns true if `code`, the result of a failed call, means that the file is damaged.
bool isDamage(int code);
// Call this when a statement has met damage. The next start then checks the whole file.
void noteDamage(const std::string& file);
// Copies the file, and logs the copy's name and `reason`. No transaction may be open. Returns false if it fails.
bool keepCopyOf(const std::string& file, const std::string& reason);

}  // namespace Quennet::Database
