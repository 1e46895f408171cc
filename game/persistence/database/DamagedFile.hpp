#pragma once

#include <string>

class SQLite;

// Replaces a database file that is damaged or no database any more. A new one takes over all rows that can still be
// read; then the damaged file is renamed. Otherwise the game could never save again.
//
// A file that the disk cannot read at the moment is no damaged one and stays as it is. Only if several starts in a row
// fail to read it is it replaced, too.
namespace Quennet::Database {

// Opens the file. If it is damaged, replaces it first, and sets `isReplaced`. Returns false and logs the reason if the
// file cannot be read or replaced; the next start tries again.
bool openOrReplace(SQLite& db, const std::string& file, bool& isReplaced);
// Returns true if `code`, the result of a failed call, means that the file is damaged or could not be read.
bool isDamage(int code);
// Call this when a statement has met damage. The next start then checks the whole file.
void noteDamage(const std::string& file);
// Copies the file, and logs the copy's name and `reason`. No transaction may be open. Returns false if it fails.
bool keepCopyOf(const std::string& file, const std::string& reason);

}  // namespace Quennet::Database
