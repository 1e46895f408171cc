/*
 * Stores recorded runs in the GhostData table and finds, counts and deletes them. Whole runs pass
 * through readRun and writeRun, which share one table of member pointers, so that reading and
 * writing keep the same column order. The counting and listing jobs fetch only a few columns and
 * collect one entry per result row. In each job the order of the written values must match the
 * placeholders of its statement.
 */
#include "game/persistence/tables/GhostData.hpp"

#include "game/util/text/Joined.hpp"

#include <numeric>

namespace Quennet::Database {

namespace {

// Ends without a semicolon or a space, so whatever is appended must bring its own. A new number
// column has to be added here, in `numbers` and in the insert, at the same position.
constexpr std::string_view selectRuns =
    "SELECT multiplayerVersion, arenaId, qualifierId, spot, timestamp, score, distance, characterId, runId, rawData "
    "FROM GhostData";

// In the order of the columns. The run id and the bytes follow them.
constexpr std::int32_t GhostData::*numbers[] = {&GhostData::multiplayerVersion,
    &GhostData::arenaId,
    &GhostData::qualifierId,
    &GhostData::spot,
    &GhostData::timestamp,
    &GhostData::score,
    &GhostData::distance,
    &GhostData::characterId};

}  // namespace

std::shared_ptr<GhostData> GhostDataJob::readRun() {
  auto run = std::make_shared<GhostData>();
  for (const auto number : numbers) (*run).*number = readInt32();
  run->runId = readInt64();
  run->rawData = readByteArray();
  return run;
}

void GhostDataJob::writeRun(const GhostData& run) {
  for (const auto number : numbers) writeInt32(run.*number);
  writeInt64(run.runId);
  writeByteArray(run.rawData);
}

std::string ReadGhostData::getStatement() { return joined(selectRuns, " WHERE rowid = ? LIMIT 1;"); }
std::string DumpGhostDatas::getStatement() { return joined(selectRuns, ";"); }

std::string CreateGhostData::getStatement() {
  // A run that conflicts with a unique value of a stored one is skipped without an error, and the
  // stored run stays.
  return "INSERT OR IGNORE INTO GhostData (multiplayerVersion,arenaId,qualifierId,spot,timestamp, "
         "score,distance,characterId,runId,rawData) VALUES (?,?,?,?,?, ?,?,?,?,?);";
}

DeleteGhostData::DeleteGhostData(Type type, std::int64_t rowid)
    : Job(ID::DeleteGhostData, WRITE_ONLY),
      type(type),
      rowid(rowid) {
  returnRowid = -1;
}

std::shared_ptr<DeleteGhostData> DeleteGhostData::DeleteOne(std::int64_t rowid) {
  return makeJob<DeleteGhostData>(Type::DeleteOne, rowid);
}
std::shared_ptr<DeleteGhostData> DeleteGhostData::DeleteOneRunId(std::int64_t runId) {
  return makeJob<DeleteGhostData>(Type::DeleteOneRunId, runId);
}
std::shared_ptr<DeleteGhostData> DeleteGhostData::DeleteAllExceptVersion(std::int16_t version) {
  return makeJob<DeleteGhostData>(Type::DeleteAll, version);
}
std::shared_ptr<DeleteGhostData> DeleteGhostData::DeleteSeeds() {
  // The 0 is a filler that is not written, as this statement has no placeholder.
  return makeJob<DeleteGhostData>(Type::DeleteSeeds, 0);
}

std::string DeleteGhostData::getStatement() {
  switch (type) {
    case Type::DeleteOne: return "DELETE FROM GhostData WHERE rowid = ?;";
    case Type::DeleteOneRunId: return "DELETE FROM GhostData WHERE runId = ?;";
    // With version 7, runs of versions 3 and 0 go and those of 7 stay. With version 0, the second
    // condition makes it delete every run.
    case Type::DeleteAll: return "DELETE FROM GhostData WHERE multiplayerVersion != ? OR multiplayerVersion = 0;";
    case Type::DeleteSeeds: return "DELETE FROM GhostData WHERE runId <= 0;";
    case Type::MAX: break;
  }
  return {};
}

void DeleteGhostData::_writeValues() {
  // The other types have exactly one placeholder, and they all compare it with this value.
  if (type != Type::DeleteSeeds) writeInt64(rowid);
}

std::string CountGhostData::getStatement() {
  // The extra clause follows a finished condition, so it must begin with AND or OR. It cannot have
  // placeholders of its own, because only two values are written.
  return "SELECT spot, COUNT(spot) FROM GhostData WHERE arenaId = ? AND qualifierId = ? " + extraWhereClause +
         " GROUP BY spot;";
}

std::int32_t CountGhostData::total() const {
  // Spots without runs have no entry, which does not change the sum: counts of 3 and 5 give 8, and
  // no entries give 0.
  return std::accumulate(
      spots.begin(), spots.end(), 0, [](std::int32_t sum, const SpotCount& spot) { return sum + spot.count; });
}

void CountGhostData::_readValues() {
  SpotCount& count = spots.emplace_back();
  count.spot = readInt32();
  count.count = readInt32();
}

void CountGhostData::_writeValues() {
  writeInt32(raceId);
  writeInt32(locationId);
}

std::string ListGhostData::getStatement() {
  // Both distance limits are included. Without an ORDER BY, the database decides which runs it
  // returns when more than maxCount match.
  return "SELECT rowid, distance FROM GhostData WHERE arenaId = ? AND spot = ? AND qualifierId = ? AND distance >= ? "
         "AND distance <= ? LIMIT " +
         std::to_string(maxCount) + ";";
}

void ListGhostData::_readValues() {
  GhostDataSmallInfo& info = results.emplace_back();
  info.rowid = readInt64();
  info.distance = readInt32();
}

void ListGhostData::_writeValues() {
  // The spot comes before the location here, unlike in the other statements. All five are plain
  // integers, so the compiler would not notice a swap.
  for (const std::int32_t value : {arenaId, spot, qualifierId, minDistance, maxDistance}) writeInt32(value);
}

std::string ListGhostDataOfRace::getStatement() {
  // The highest rowids come first. A lastSpot of 3 admits the four spots 0 to 3. The limit of 1000
  // holds for all spots together, so a crowded spot can leave few places for the others.
  return "SELECT rowid, spot FROM GhostData WHERE arenaId = ? AND qualifierId = ? AND spot BETWEEN 0 AND ? "
         "ORDER BY rowid DESC LIMIT 1000;";
}

void ListGhostDataOfRace::_readValues() {
  RunOnSpot& run = results.emplace_back();
  run.rowid = readInt64();
  run.spot = readInt32();
}

void ListGhostDataOfRace::_writeValues() {
  for (const std::int32_t value : {arenaId, qualifierId, lastSpot}) writeInt32(value);
}

}  // namespace Quennet::Database
