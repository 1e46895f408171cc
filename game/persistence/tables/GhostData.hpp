#pragma once

#include "game/persistence/database/Job.hpp"

// The recorded runs from which races choose opponents. The bytes of a run are stored unchanged.
namespace Quennet::Database {

struct GhostData {
  std::int32_t multiplayerVersion = 0;  // 0 for a run recorded on this device
  std::int32_t arenaId = 0;             // the race
  std::int32_t qualifierId = 0;         // the location
  std::int32_t spot = 0;                // place on the start grid
  std::int32_t timestamp = 0;           // seconds since 1970
  std::int32_t score = 0;
  std::int32_t distance = 0;  // metres
  std::int32_t characterId = 0;
  std::int64_t runId = 0;  // unique; 0 or less for runs that no player made
  Bytes rawData;
};

// Reads or writes all columns of a run.
class GhostDataJob : public Job {
protected:
  using Job::Job;
  std::shared_ptr<GhostData> readRun();
  void writeRun(const GhostData& run);
};

class ReadGhostData : public GhostDataJob {
public:
  using GhostData = Quennet::Database::GhostData;

  explicit ReadGhostData(std::int64_t rowid) : GhostDataJob(ID::ReadGhostData, READ), rowid(rowid) {}
  const std::int64_t rowid;
  std::shared_ptr<GhostData> ghostData;  // null if there is no such row
  std::string getStatement() override;

protected:
  void _readValues() override { ghostData = readRun(); }
  void _writeValues() override { writeInt64(rowid); }
};

class CreateGhostData : public GhostDataJob {
public:
  explicit CreateGhostData(std::shared_ptr<const GhostData> ghostData)
      : GhostDataJob(ID::CreateGhostData, WRITE_ONLY),
        ghostData(std::move(ghostData)) {}
  const std::shared_ptr<const GhostData> ghostData;
  std::string getStatement() override;

protected:
  void _readValues() override {}
  void _writeValues() override { writeRun(*ghostData); }
};

class DeleteGhostData : public Job {
public:
  ENUM_IN_CLASS(Type, std::int32_t, DeleteOne, DeleteOneRunId, DeleteAll, DeleteSeeds, MAX)

  static std::shared_ptr<DeleteGhostData> DeleteOne(std::int64_t rowid);
  static std::shared_ptr<DeleteGhostData> DeleteOneRunId(std::int64_t runId);
  // Also deletes the runs of this device, whose version is 0.
  static std::shared_ptr<DeleteGhostData> DeleteAllExceptVersion(std::int16_t version);
  // Deletes all runs that no player made.
  static std::shared_ptr<DeleteGhostData> DeleteSeeds();

  const Type type;
  const std::int64_t rowid;  // the value that the statement compares with
  std::string getStatement() override;

protected:
  void _readValues() override {}
  void _writeValues() override;

private:
  template <class T, class... Arguments> friend std::shared_ptr<T> makeJob(Arguments&&... arguments);
  DeleteGhostData(Type type, std::int64_t rowid);
};

// Counts the runs of a race and location on each spot that has any.
class CountGhostData : public Job {
public:
  struct SpotCount {
    std::int32_t spot;
    std::int32_t count;
  };

  CountGhostData(std::int32_t arenaId, std::int32_t qualifierId)
      : Job(ID::CountGhostData, READ),
        raceId(arenaId),
        locationId(qualifierId) {}
  const std::int32_t raceId;
  const std::int32_t locationId;
  std::string extraWhereClause;  // such as "AND runId > 0"; must never contain input from outside
  std::vector<SpotCount> spots;
  std::int32_t total() const;
  std::string getStatement() override;

protected:
  void _readValues() override;
  void _writeValues() override;
};

class ListGhostData : public Job {
public:
  struct GhostDataSmallInfo {
    std::int64_t rowid;
    std::int32_t distance;
  };

  ListGhostData(std::int32_t arenaId,
      std::int32_t spot,
      std::int32_t qualifierId,
      std::int32_t minDistance,
      std::int32_t maxDistance,
      std::int32_t maxCount)
      : Job(ID::ListGhostData, READ),
        arenaId(arenaId),
        spot(spot),
        qualifierId(qualifierId),
        minDistance(minDistance),
        maxDistance(maxDistance),
        maxCount(maxCount) {}
  const std::int32_t arenaId, spot, qualifierId, minDistance, maxDistance, maxCount;
  std::vector<GhostDataSmallInfo> results;
  std::string getStatement() override;

protected:
  void _readValues() override;
  void _writeValues() override;
};

// Finds the newest runs of a race and location that started on a spot from 0 to `lastSpot`.
class ListGhostDataOfRace : public Job {
public:
  struct RunOnSpot {
    std::int64_t rowid = 0;
    std::int32_t spot = 0;
  };

  ListGhostDataOfRace(std::int32_t arenaId, std::int32_t qualifierId, std::int32_t lastSpot)
      : Job(ID::ListGhostData, READ),
        arenaId(arenaId),
        qualifierId(qualifierId),
        lastSpot(lastSpot) {}
  const std::int32_t arenaId, qualifierId, lastSpot;
  std::vector<RunOnSpot> results;
  std::string getStatement() override;

protected:
  void _readValues() override;
  void _writeValues() override;
};

class DumpGhostDatas : public GhostDataJob {
public:
  DumpGhostDatas() : GhostDataJob(ID::DumpGhostDatas, READ) {}
  std::vector<std::shared_ptr<GhostData>> ghostDatas;
  std::string getStatement() override;

protected:
  void _readValues() override { ghostDatas.push_back(readRun()); }
  void _writeValues() override {}
};

}  // namespace Quennet::Database
