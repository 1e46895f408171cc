// Makes blocks of the track from Name.blocks.asset, which draws each block with characters. content/README.md shows
// one.

#include "Recipes.hpp"

#include "engine/base/Hash.hpp"
#include "engine/base/LowerCase.hpp"
#include "engine/base/Random.hpp"
#include "game/level/blocks/BlockInfo.hpp"

#include <algorithm>
#include <map>

using engine::JsonValue;

namespace {

constexpr float cellLength = 6;
constexpr float laneWidth = 3;
constexpr char emptyCell = '.';

// What a character stands for: a lane object, whose Position.z counts from the start of its cell, and the members
// below.
struct LegendEntry : LaneObjectPlacement {
  // Neighbouring cells with this character become one object, such as "AssetName-3" for three cells. Only these lengths
  // exist.
  std::vector<std::int32_t> joins;
  std::string on;       // another character whose object is in the same cell
  bool hole = false;    // no floor, but a level trigger
  bool finish = false;  // the end of a race
  FIELDS_AFTER(LaneObjectPlacement, joins, on, hole, finish)
};

ENUM(RoadSide, std::uint8_t, Both, Left, Right)

// Something that is repeated along the road. It is authored for the right side, and rotated for the left.
struct Roadside {
  std::int32_t first = 0;  // cell
  std::int32_t every = 4;  // cells
  float chance = 1;
  RoadSide side{};
  // One of these two. x counts from the edge of the road, z from the start of the cell.
  LaneObjectPlacement object;
  PropPlacement prop;
  FIELDS(first, every, chance, side, object, prop)
};

// How a site decorates its blocks. The numbers are those of the site's templates minus 1. Random choices are the same
// in every build.
struct Scenery {
  std::vector<std::int32_t> floors{0};  // used in turn from lane to lane
  std::vector<std::int32_t> edgeFloors{
      0};                                // the same for cells beside a hole, where the sides of the floor are visible
  std::vector<std::int32_t> rareFloors;  // one of these is used in about every twelfth cell that is not beside a hole
  std::vector<std::int32_t> terrains;    // chosen at random, but never the same entry twice in a row
  std::vector<std::int32_t> openings;    // a block's first terrain is one of these; they may paint on the road
  std::int32_t terrainCells = 1;         // the length of each terrain
  std::vector<Roadside> roadside;
  FIELDS(floors, edgeFloors, rareFloors, terrains, openings, terrainCells, roadside)
};

struct BlockPicture {
  std::string id;
  std::vector<std::string> lanes;  // one text for each lane, the leftmost first; the runners run from left to right
  std::string terrain;             // a digit for each terrain, or '.' for a random one
  BlockType type{};
  BlockDifficulty difficulty = BlockDifficulty::Normal;
  BlockFlags flags{};
  Site target{};
  std::uint8_t minSpeed = 0;
  std::uint8_t maxSpeed = 0;
  bool used = true;  // whether a random choice can pick the block; races can name it either way
  FIELDS(id, lanes, terrain, type, difficulty, flags, target, minSpeed, maxSpeed, used)
};

// The members of a recipe beside "legend" and "blocks". "blocks" may also contain lists of blocks.
struct BlocksRecipe {
  Site site{};
  std::string prefix;        // the names of all its blocks begin with this
  std::int32_t numbers = 1;  // the number of its first block
  bool sharedAssets = true;  // all obstacles are the shared ones of the theme; otherwise each placement decides
  bool race = false;         // one of the blocks must have a finish
  Scenery scenery;
  FIELDS(site, prefix, numbers, sharedAssets, race, scenery)
};

struct BlockList {
  std::string type = "BlockInfo";
  std::vector<BlockTemplate> Blocks;
  FIELDS(type, Blocks)
};

const JsonValue& required(const JsonValue& json, std::string_view member) {
  const JsonValue* const found = json.find(member);
  if (!found) json.fail('"' + std::string(member) + "\" is missing");
  return *found;
}

bool namesFinish(std::string_view name) { return name.find("FINISH") != name.npos; }

// The characters of the legend. The game tells the lane objects of a site apart by a byte: their index in the order of
// the legend, followed by the roadside. So all lists of one site need the same legend and roadside.
class Legend {
public:
  Legend(const JsonValue& json, const Scenery& scenery) {
    for (const JsonValue& item : json.items) {
      if (item.name.size() != 1 || item.name[0] == emptyCell) item.fail("the legend explains single characters");
      const LegendEntry& entry = entries[item.name[0]] = readRecipe<LegendEntry>(item);
      if (entry.joins.empty()) names.push_back(entry.AssetName);
      for (const std::int32_t cells : entry.joins) names.push_back(joinedName(entry, cells));
    }
    for (const Roadside& thing : scenery.roadside) names.push_back(thing.object.AssetName);
    if (names.size() > 256) json.fail("a site has at most 256 templates of lane objects");
    for (const auto& [character, entry] : entries)
      if (!entry.on.empty() && !find(entry.on[0])) json.fail("'" + entry.on + "' is not in the legend");
  }

  const LegendEntry* find(char character) const {
    const auto found = entries.find(character);
    return found == entries.end() ? nullptr : &found->second;
  }
  // Whether a cell with the character `cell` has the object of `character`: directly, or because its `on` names it.
  bool holds(char cell, char character) const {
    return cell == character || (find(cell) && find(cell)->on.starts_with(character));
  }
  std::int32_t indexOf(const std::string& assetName) const {
    return assetName.empty() ? 0 : static_cast<std::int32_t>(std::ranges::find(names, assetName) - names.begin());
  }
  static std::string joinedName(const LegendEntry& entry, std::int32_t cells) {
    return entry.AssetName + "-" + std::to_string(cells);
  }

private:
  std::map<char, LegendEntry> entries;
  std::vector<std::string> names;
};

class BlockMaker {
public:
  BlockMaker(const JsonValue& json, const BlocksRecipe& recipe, const Legend& legend)
      : json(json),
        picture(readRecipe<BlockPicture>(json)),
        recipe(recipe),
        legend(legend),
        random(static_cast<std::uint32_t>(engine::hash(recipe.prefix + picture.id))) {}

  BlockTemplate make() {
    describe();
    for (int lane = 0; lane < block.LaneCount; ++lane) readLane(lane);
    if (namesFinish(block.IdentifierName) && !hasFinish) json.fail("a FINISH block needs a finish line");
    layFloors();
    layTerrain();
    for (const Roadside& thing : recipe.scenery.roadside) scatter(thing);
    putPickUpsFirst();
    return std::move(block);
  }

private:
  void describe() {
    if (picture.lanes.size() % 2 == 0) json.fail("a block needs an odd number of lanes");
    block.UsedInGame = picture.used;
    block.Site = recipe.site;
    block.IdentifierName = recipe.prefix + picture.id;
    block.BlockType = picture.type;
    block.TargetSite = picture.target;
    block.BlockDifficulty = picture.difficulty;
    block.MinSpeed = picture.minSpeed;
    block.MaxSpeed = picture.maxSpeed;
    block.objectFlags = picture.flags;
    block.BlockLength = static_cast<std::int32_t>(picture.lanes.front().size());
    block.LaneCount = static_cast<std::uint8_t>(picture.lanes.size());
    if (block.BlockLength == 0) json.fail("a block needs at least one cell");
  }

  [[noreturn]] void failIn(int lane, const std::string& problem) const {
    json.find("lanes")->items[lane].fail(block.IdentifierName + ": " + problem);
  }

  void readLane(int lane) {
    const std::string& cells = picture.lanes[lane];
    if (std::ssize(cells) != block.BlockLength)
      failIn(lane,
          "this lane has " + std::to_string(cells.size()) + " cells, the first " + std::to_string(block.BlockLength));
    for (int cell = 0; cell < block.BlockLength; ++cell) {
      if (cells[cell] == emptyCell) continue;
      const LegendEntry* const entry = legend.find(cells[cell]);
      if (!entry) failIn(lane, "unknown character '" + cells.substr(cell, 1) + "'");
      if (!entry->on.empty()) place(entry->on[0], lane, cell);
      place(cells[cell], lane, cell);
    }
    if (ropeIsOpen) failIn(lane, "a rope has no end");
  }

  void place(char character, int lane, int cell) {
    const LegendEntry& entry = *legend.find(character);
    const std::string& cells = picture.lanes[lane];
    LaneObjectPlacement object = entry;
    int length = 1;
    if (!entry.joins.empty()) {
      if (cell > 0 && legend.holds(cells[cell - 1], character)) return;
      while (cell + length < block.BlockLength && legend.holds(cells[cell + length], character)) ++length;
      if (std::ranges::find(entry.joins, length) == entry.joins.end())
        failIn(lane, std::string("there is no '") + character + "' of " + std::to_string(length) + " cells");
      object.AssetName = Legend::joinedName(entry, length);
    }
    object.Lane = static_cast<LANE>(lane - block.LaneCount / 2);
    object.Position.z += cellLength * static_cast<float>(cell);
    if (entry.hole) addHole(object, length);
    if (entry.finish) checkFinish(object, lane);
    tieRope(object, lane);
    if (object.ObjectType != LaneObjectType::None) add(object);
  }

  void addHole(const LaneObjectPlacement& start, int cells) {
    const float length = cellLength * static_cast<float>(cells);
    block.LevelTriggers.push_back({{laneWidth * engine::toInt(start.Lane), -0.3f, start.Position.z + length / 2},
        {laneWidth * 0.9f, 1.4f, length - 0.3f}});
  }

  // The level checks only every quarter of a second in which block the player is, and must know it when he reaches the
  // line.
  void checkFinish(const LaneObjectPlacement& line, int lane) {
    if (!namesFinish(block.IdentifierName)) failIn(lane, "a block with a finish line needs FINISH in its name");
    if (line.Position.z < 15) failIn(lane, "a finish line lies at least 15 m into its block");
    hasFinish = true;
  }

  void tieRope(LaneObjectPlacement& object, int lane) {
    const bool starts = object.ObjectType == LaneObjectType::Obstacle_Zipline_Start;
    if (!starts && object.ObjectType != LaneObjectType::Obstacle_Zipline_End) return;
    if (starts == ropeIsOpen) failIn(lane, starts ? "a rope has no end" : "a rope has no start");
    ropeIsOpen = starts;
    object.ZiplineIndex = starts ? ++ropes : ropes;
  }

  void add(LaneObjectPlacement object) {
    object.ObjectAssetIndex = object.ChildObjectAssetIndex = legend.indexOf(object.AssetName);
    if (recipe.sharedAssets) object.UsesSharedAsset = object.ChildUsesSharedAsset = true;
    const MovementDirection direction = object.MovementDirection;
    if (direction != MovementDirection::None || object.MovementLoop != MovementLoop::None)
      block.SetFlag(BlockFlags::ContainsMoving, true);
    if (direction == MovementDirection::Left || direction == MovementDirection::Right ||
        object.MovementLoop == MovementLoop::LeftRight)
      block.SetFlag(BlockFlags::ContainsSidewaysMoving, true);
    block.LaneObjects.push_back(std::move(object));
  }

  bool isHole(int lane, int cell) const {
    if (lane < 0 || lane >= block.LaneCount || cell < 0 || cell >= block.BlockLength) return false;
    const LegendEntry* const entry = legend.find(picture.lanes[lane][cell]);
    return entry && entry->hole;
  }

  void layFloors() {
    block.LanePieces.resize(block.BlockLength);
    for (int cell = 0; cell < block.BlockLength; ++cell)
      for (int lane = 0; lane < block.LaneCount; ++lane) {
        const bool atEdge =
            isHole(lane - 1, cell) || isHole(lane + 1, cell) || isHole(lane, cell - 1) || isHole(lane, cell + 1);
        const auto& floors = atEdge ? recipe.scenery.edgeFloors : recipe.scenery.floors;
        const bool none = isHole(lane, cell) || floors.empty();
        const auto& rare = recipe.scenery.rareFloors;
        const bool isRare = !atEdge && !rare.empty() && random.next() % 12 == 0;
        block.LanePieces[cell].LaneParts.push_back({none ? -1 : isRare ? anyOf(rare) : floors[lane % floors.size()]});
      }
  }

  std::int32_t anyOf(const std::vector<std::int32_t>& numbers) { return numbers[random.next() % numbers.size()]; }

  void layTerrain() {
    const Scenery& scenery = recipe.scenery;
    const std::vector<std::int32_t>& terrains = scenery.terrains;
    if (scenery.terrainCells < 1) json.fail("\"terrainCells\" is at least 1");
    if (picture.terrain.find_first_not_of(".0123456789") != std::string::npos)
      json.fail("the terrain is written in digits and dots");
    block.TerrainAssetIndexes.assign(block.BlockLength, -1);
    std::size_t choice = random.next(), piece = 0;
    // Cells that are left over are at the start of the block.
    for (int cell = block.BlockLength % scenery.terrainCells; cell < block.BlockLength;
         cell += scenery.terrainCells, ++piece) {
      if (terrains.size() > 1) choice = choice % terrains.size() + 1 + random.next() % (terrains.size() - 1);
      auto& index = block.TerrainAssetIndexes[cell];
      if (piece < picture.terrain.size() && picture.terrain[piece] != emptyCell)
        index = picture.terrain[piece] - '0';
      else if (piece == 0 && !scenery.openings.empty())
        index = anyOf(scenery.openings);
      else if (!terrains.empty())
        index = terrains[choice % terrains.size()];
    }
  }

  void scatter(const Roadside& thing) {
    if (thing.every < 1) json.fail("\"every\" of the roadside is at least 1");
    for (int cell = thing.first; cell < block.BlockLength; cell += thing.every)
      for (const RoadSide side : {RoadSide::Left, RoadSide::Right}) {
        const bool drawn = static_cast<float>(random.next() % 1000) < thing.chance * 1000;
        if (drawn && (thing.side == RoadSide::Both || thing.side == side))
          putBeside(thing, cell, side == RoadSide::Left);
      }
  }

  void putBeside(Roadside thing, int cell, bool left) {
    const bool isProp = thing.prop.PropType != PropType::None;
    engine::Vector3& position = isProp ? thing.prop.LocalPosition : thing.object.Position;
    position += {laneWidth * block.LaneCount / 2, 0, cellLength * static_cast<float>(cell)};
    if (left) {
      position.x = -position.x;
      (isProp ? thing.prop.LocalRotation : thing.object.Rotation).y += 180;
    }
    thing.object.CustomPosition = thing.object.CannotCollide = true;
    isProp ? block.Props.push_back(thing.prop) : add(thing.object);
  }

  // The game places pick-ups together with the block's last lane object, so they come before the others. It does not
  // mirror them with the block, so such a block is never mirrored.
  void putPickUpsFirst() {
    std::vector<LaneObjectPlacement>& objects = block.LaneObjects;
    const auto others = std::stable_partition(objects.begin(), objects.end(), [](const LaneObjectPlacement& object) {
      return engine::nameOf(object.ObjectType).starts_with("Collectable_");
    });
    if (others != objects.begin()) block.SetFlag(BlockFlags::DisableMirroring, true);
  }

  const JsonValue& json;
  const BlockPicture picture;
  const BlocksRecipe& recipe;
  const Legend& legend;
  engine::MersenneTwister random;
  BlockTemplate block;
  bool hasFinish = false;
  bool ropeIsOpen = false;
  std::int32_t ropes = 0;
};

void addBlocks(
    const JsonValue& json, const BlocksRecipe& recipe, const Legend& legend, std::vector<BlockTemplate>& blocks) {
  if (json.kind == JsonValue::Kind::List) {
    for (const JsonValue& item : json.items) addBlocks(item, recipe, legend, blocks);
    return;
  }
  BlockTemplate block = BlockMaker(json, recipe, legend).make();
  if (std::ranges::find(blocks, block.IdentifierName, &BlockTemplate::IdentifierName) != blocks.end())
    json.fail("there are two blocks named " + block.IdentifierName);
  block.BlockIdentifier = static_cast<BlockIdentifier>(recipe.numbers + std::ssize(blocks));
  blocks.push_back(std::move(block));
}

// `isMade` tells whether a template's path ends like this.
void requireTemplate(const JsonValue& json,
    LaneObjectType type,
    const std::string& assetName,
    const std::function<bool(std::string_view)>& isMade) {
  const std::string piece = engine::nameOf(type) + '/' + assetName;
  if (!piece.starts_with("Obstacle_") || isMade(engine::lowerCase('/' + piece + ".template"))) return;
  const JsonValue* const name = json.find("AssetName");
  (name ? *name : json).fail("there is no template " + piece);
}

// Removes fields that have their default value, so that the game need not read them at every start.
void dropDefaults(JsonValue& list) {
  const JsonValue defaults = engine::parseJson(engine::toJson(LaneObjectPlacement()));
  for (JsonValue& block : list.items.back().items)
    for (JsonValue& placement : std::ranges::find(block.items, "LaneObjects", &JsonValue::name)->items)
      std::erase_if(placement.items,
          [&](const JsonValue& field) { return writeJson(field) == writeJson(*defaults.find(field.name)); });
}

}  // namespace

std::vector<std::uint8_t> makeBlocks(const JsonValue& json) {
  const auto recipe = readRecipe<BlocksRecipe>(json, {"legend", "blocks"});
  BlockList list;
  addBlocks(required(json, "blocks"), recipe, Legend(required(json, "legend"), recipe.scenery), list.Blocks);
  if (recipe.race && std::ranges::none_of(list.Blocks, namesFinish, &BlockTemplate::IdentifierName))
    json.fail("a race needs a FINISH block");
  JsonValue asset = engine::parseJson(engine::toJson(list));
  dropDefaults(asset);
  return bytesOf(writeJson(asset));
}

void checkPieces(const JsonValue& json, const std::function<bool(std::string_view)>& isMade) {
  for (const JsonValue& item : required(json, "legend").items) {
    const auto entry = readRecipe<LegendEntry>(item);
    if (entry.joins.empty()) requireTemplate(item, entry.ObjectType, entry.AssetName, isMade);
    for (const std::int32_t cells : entry.joins)
      requireTemplate(item, entry.ObjectType, Legend::joinedName(entry, cells), isMade);
  }
  const JsonValue* const scenery = json.find("scenery");
  const JsonValue* const roadside = scenery ? scenery->find("roadside") : nullptr;
  if (!roadside) return;
  for (const JsonValue& thing : roadside->items)
    if (const JsonValue* const object = thing.find("object")) {
      const auto placement = readRecipe<LaneObjectPlacement>(*object);
      requireTemplate(*object, placement.ObjectType, placement.AssetName, isMade);
    }
}

std::vector<std::uint8_t> checkBlockGroups(const JsonValue& json) {
  for (const JsonValue& group : required(json, "blockGroups").items) {
    const std::vector<JsonValue>& names = required(group, "blocksName").items;
    const auto finish = std::ranges::find_if(names, namesFinish, &JsonValue::text);
    if (names.empty() || finish != names.end() - 1) group.fail("a race needs one FINISH block, at its end");
  }
  return bytesOf(writeJson(json));
}
