/*
 * Lists the SQL that builds the game's tables, from an empty database up to the newest version.
 * Each entry pairs one statement with the version it belongs to. The entries stand in ascending
 * order of version, and versions 2 and 3 end by writing their number to the Version row of
 * KeyValDevice, which version 1 inserts.
 */
#pragma once

#include <cstdint>

namespace Quennet::Database {

struct SchemaStatement {
  std::int32_t version;  // the schema version that all statements with this number lead to
  const char* text;
};

// Order matters within a version too: version 3 empties GhostData before it creates the unique
// index on runId, because rows that share a runId would make that statement fail.
inline constexpr SchemaStatement schema[] = {
    {1, "CREATE TABLE KeyValDevice (key TEXT, value TEXT);"},
    {1, "INSERT INTO KeyValDevice (key, value) VALUES('Version', '1');"},
    {1, "INSERT INTO KeyValDevice (key, value) VALUES('SelectedAccount', '1');"},
    {1, "CREATE TABLE Accounts (name TEXT, password TEXT, accountId BIGINT);"},
    {1, "CREATE TABLE ClientConfig(version INT, id INT, name TEXT, data TEXT);"},
    {1, "CREATE TABLE KeyValUser (accountId BIGINT, key TEXT, value TEXT);"},
    {1,
        "CREATE TABLE SaveData (accountId BIGINT, version INT, timestamp INT, generationCount INT, rawData BLOB, "
        "hash BLOB, PRIMARY KEY(accountId));"},

    {2, "CREATE TABLE UploadToServer (dataType INT, rawData BLOB, extraText TEXT);"},
    {2,
        "CREATE TABLE GhostData (multiplayerVersion INT, arenaId INT, qualifierId INT, spot INT, timestamp INT, "
        "score INT, distance INT, characterId INT, runId BIGINT, rawData BLOB);"},
    {2, "CREATE INDEX idx_GhostData_arenaId_spot ON GhostData (arenaId, spot);"},
    {2, "UPDATE KeyValDevice SET value = '2' WHERE key = 'Version';"},

    {3, "DELETE FROM GhostData;"},
    {3, "CREATE UNIQUE INDEX idx_GhostData_runId ON GhostData (runId);"},
    {3, "UPDATE KeyValDevice SET value = '3' WHERE key = 'Version';"},
};

}  // namespace Quennet::Database
