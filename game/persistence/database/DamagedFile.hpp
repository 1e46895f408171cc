#pragma once

#include <string>

class SQLite;

// What becomes of a database file that is none any more, or a malformed one: it is set aside, and a fresh one takes
// over the accounts, settings and save data that can still be read. Otherwise every later start would play without ever
// saving.
namespace Quennet::Database {

// Opens the file, after having set it aside when it is damaged. False when that fails; it is logged.
bool openOrReplace(SQLite& db, const std::string& file);
// The code of a failure says so.
bool isDamage(int code);
// A statement has met damage: the next start looks at the whole file.
void noteDamage(const std::string& file);
// Copies the file, in which no transaction may be open, and logs where to and why. False when that fails.
bool keepCopyOf(const std::string& file, const std::string& reason);

}  // namespace Quennet::Database
