/*
 * Turns a shared data packet into database rows of recorded runs. The packet's metadata gives the
 * race and the number of runs, splitRuns cuts the data into one byte array per run, and toRow
 * converts those that fit the race. A damaged framing rejects the whole pack, while an unsuitable
 * run is only left out.
 */
#include "game/net/session/GhostPack.hpp"

#include "game/framework/core/Log.hpp"
#include "game/opponents/ghosts/GhostDataReader.hpp"
#include "game/opponents/ghosts/Multiplayer.hpp"
#include "game/persistence/tables/GhostData.hpp"
#include "game/util/Tools.hpp"

namespace {

std::optional<std::vector<Bytes>> splitRuns(const Bytes& bytes, std::int32_t count) {
  using std::to_string;
  ByteData data(bytes);
  std::vector<Bytes> runs;
  for (std::int32_t number = 1; number <= count; ++number) {
    const std::int32_t length = data.readInt32();
    if (data.valid && length == 0 && number == 1) return runs;  // an empty pack
    runs.push_back(data.readByteArray(length));
    if (data.valid) continue;
    Log::WriteError("GhostData read fail " + to_string(number) + "/" + to_string(count));
    return std::nullopt;
  }
  // The lengths must use up the data exactly: runs of 3 and 5 bytes take 4 + 3 + 4 + 5 = 16 bytes.
  // A count of zero or less yields no runs and skips this test.
  if (runs.empty() || data.pos == data.len) return runs;
  Log::WriteError(
      "GhostData end position " + to_string(data.pos) + " not matching bytes length " + to_string(data.len));
  return std::nullopt;
}

std::shared_ptr<Quennet::Database::GhostData> toRow(const Bytes& bytes, Network::LocationIdRaceId race) {
  using Row = Quennet::Database::GhostData;
  const GhostDataReader reader(bytes, false);
  const Quennet::GhostData::MetaData& run = reader.metaData;
  const bool belongs = run.locationId == race.locationId && run.multiplayerRaceId == race.raceId && run.spot >= 0 &&
                       run.spot < Multiplayer::MULTIPLAYER_SPOTS_PER_CYCLE && run.runId >= 0;
  if (!reader.IsValid() || !belongs) return nullptr;
  // Runs before version 2 get the current time and the id 0, which is replaced by a new id when
  // the row is stored.
  const bool isStamped = reader.ghostDataVersion >= 2;
  return std::make_shared<Row>(Row{.multiplayerVersion = run.multiplayerVersion,
      .arenaId = run.multiplayerRaceId,
      .qualifierId = run.locationId,
      .spot = run.spot,
      .timestamp = isStamped ? run.timestamp : Tools::getSecondsSinceEpoch(),
      .score = run.score,
      .distance = run.runLength,
      .characterId = run.characterId,
      .runId = isStamped ? run.runId : 0,
      .rawData = bytes});
}

}  // namespace

std::optional<GhostPack> GhostPack::ParseGhostsFromSharedDataPacket(const PacketSharedData& packet) {
  Network::GhostDataPackMetaData_V2 metaData;
  if (ByteData data(packet.metaData); !metaData.Read(data)) {
    Log::WriteError("MetaData read fail on packet");
    return std::nullopt;
  }
  const auto runs = splitRuns(packet._data, metaData.dataGhostCount);
  if (!runs) return std::nullopt;
  GhostPack pack{metaData.locationIdRaceId, packet.timestamp};
  for (const Bytes& run : *runs) {
    // Counts accepted rows, so skipped runs do not use up the limit.
    if (std::ssize(pack.runs) == mostRuns) break;
    if (auto row = run->empty() ? nullptr : toRow(run, pack.race)) pack.runs.push_back(std::move(row));
  }
  return pack;
}
