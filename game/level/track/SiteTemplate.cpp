/*
 * Sorts the blocks of a site into lists by kind and hands out the next block, a starting block or
 * a transition on request. CategorizeBlocks has to run first, because later choices draw from the
 * lists that it fills. LoadBlocksToBeUsed then builds the available blocks, from the round in a
 * race and otherwise from a shuffled selection, and GetNextBlock draws on them and reloads them
 * when needed. References to blocks are signed: zero and above for level blocks, the bitwise
 * complement of the index for transition blocks. The weights for random draws live either here or
 * in a shared configuration row.
 */
#include "game/level/track/SiteTemplate.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/Texture.hpp"
#include "engine/scene/SceneObject.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/LevelController.hpp"
#include "game/level/track/SiteExtraAssets.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/opponents/race/RacesAsset.hpp"
#include "game/util/gameplay/Gval.hpp"
#include "game/util/text/StringExtensions.hpp"

#include <algorithm>

ASSET(SiteTemplate, engine::ConfigAsset);

namespace {

// Returns the blocks that an 8-bit index can refer to.
std::span<BlockTemplate> usableBlocks(const engine::Asset<BlockInfo>& list) {
  if (!list) return {};
  // The index lists hold 8-bit values, so blocks after the first 256 are left out and the casts in
  // CategorizeBlocks lose nothing.
  return std::span(list->Blocks).first(std::min<std::size_t>(list->Blocks.size(), 256));
}

bool isRace() { return Main::instance->RuntimeStatisticsValues->PlayMode() == PLAYMODE::multiplayer; }

void addSiteOnce(std::vector<Site>& sites, Site site) {
  if (site != Site::None && std::ranges::find(sites, site) == sites.end()) sites.push_back(site);
}

// Both bounds of the draw are inclusive, hence the - 1. The count must be at least 1.
std::int32_t randomPosition(std::size_t count, std::uint8_t randomIndex) {
  return LevelController::RandomInt(0, static_cast<std::int32_t>(count) - 1, randomIndex);
}

}  // namespace

SiteTemplate::SiteTemplate() = default;
SiteTemplate::~SiteTemplate() = default;

// --- weights

void SiteTemplate::ShareWeights(engine::Asset<GeneralConfigsAsset> tuningAsset, std::size_t row) {
  // From now on the weight getters return the row of this asset instead of the template's own
  // values, so accumulated weights are stored there too.
  tuning = std::move(tuningAsset);
  tuningRow = row;
}

// A message from the server may have replaced the rows since.
bool SiteTemplate::sharesWeights() const { return tuning && tuningRow < tuning->siteValues.sites.size(); }

// Returns a reference because callers change the accumulated weight through it. It should not be
// kept, since the rows can be replaced.
RandomWeight& SiteTemplate::WeightPickByRandom() {
  return sharesWeights() ? tuning->siteValues.sites[tuningRow].WeightPickByRandom : WeightPickByRandom_;
}

RandomWeight& SiteTemplate::WeightOptionalTransition() {
  return sharesWeights() ? tuning->siteValues.sites[tuningRow].WeightOptionalTransition : WeightOptionalTransition_;
}

RandomWeight& SiteTemplate::WeightForcedTransition() {
  return sharesWeights() ? tuning->siteValues.sites[tuningRow].WeightForcedTransition : WeightForcedTransition_;
}

// Starts a run as if the site had been passed over three times: with a `WeightAdd` of 2 the weight
// begins at 6, and the next GetAddedWeight returns 8.
void SiteTemplate::ResetRunValues() { WeightPickByRandom().WeightAccumulated = 3 * WeightPickByRandom().WeightAdd; }

// --- sorting the blocks by kind

void SiteTemplate::CategorizeBlocks() {
  // Without transition blocks the lists of an earlier call stay as they are, including those for
  // level blocks.
  if (usableBlocks(TransitionBlocks).empty()) return;
  AllLevelBlockIndexes = StartingBlockIndexes = {};
  AllTransitionBlockIndexes = ForcedSiteChangeIndexes = OptionalSiteChangeIndexes = StuntBlockIndexes = {};
  TransitionsToSites = TransitionsToSitesForced = TransitionsToSitesOptional = {};
  EndingBlockIndexes.clear();
  // -1 means that the site has no such block.
  CheckpointBlockIndex = StuntLanesOnly = -1;
  // The references in this list depend on the block lists, so they are dropped here. GetNextBlock
  // fills the list again when it finds it empty.
  BlocksAvailable.clear();
  for (std::size_t i = 0; i < usableBlocks(TransitionBlocks).size(); ++i)
    categorizeTransitionBlock(static_cast<std::uint8_t>(i));
  for (std::size_t i = 0; i < usableBlocks(LevelBlockInfo).size(); ++i)
    categorizeLevelBlock(static_cast<std::uint8_t>(i));
}

void SiteTemplate::categorizeTransitionBlock(std::uint8_t index) {
  using enum BlockType;
  BlockTemplate& block = TransitionBlocks->Blocks[index];
  // The complement makes the index negative even for 0: block 0 becomes -1 and block 3 becomes -4.
  // This tells it apart from a level block.
  block.MyIndex = ~index;
  // Checkpoints and stunts are stored in the same list but do not lead to another site.
  block.TransitionBlock = block.BlockType != FreeRunCheckpoint && block.BlockType != Stunt;
  // Blocks that are not in use still get their index and the transition mark, but enter no list.
  if (!block.UsedInGame) return;

  // Enters the block and its target into the forced or optional lists and also into the common
  // ones. Several blocks may lead to one site, which is then listed once.
  const auto addChange = [&](bool forced) {
    (forced ? ForcedSiteChangeIndexes : OptionalSiteChangeIndexes).push_back(index);
    AllTransitionBlockIndexes.push_back(index);
    addSiteOnce(forced ? TransitionsToSitesForced : TransitionsToSitesOptional, block.TargetSite);
    addSiteOnce(TransitionsToSites, block.TargetSite);
  };
  switch (block.BlockType) {
    case Junction_Right:
    case Junction_Left:
    case HighLane_Junction_Right:
    case HighLane_Junction_Left:
    case Junction_LowLane_Right:
    case Junction_LowLane_Left: addChange(false); break;
    case LowLaneEntrance:
    case HighLaneEntrance:
    // These kinds can be either: the change is forced if the road ends here and optional
    // otherwise.
    case TeleportTransition: addChange(block.GetFlag(BlockFlags::EndOfRoad)); break;
    case Junction_LeftAndRight:
    case SiteEntrance: addChange(true); break;
    // Ending blocks of both block lists share this list, so the signed reference is stored: index
    // 4 becomes -5.
    case EndingBlock: EndingBlockIndexes.push_back(static_cast<std::int8_t>(~index)); break;
    // If several checkpoints are in use, the last one is kept.
    case FreeRunCheckpoint: CheckpointBlockIndex = static_cast<std::int8_t>(index); break;
    case Stunt:
      if (block.GetFlag(BlockFlags::StuntLanesOnly))
        StuntLanesOnly = static_cast<std::int8_t>(index);
      else
        StuntBlockIndexes.push_back(index);
      break;
    default:
      Log::WriteError("Unhandled BlockType " + engine::nameOf(block.BlockType) + " site " + engine::nameOf(site) +
                      "transition blocks index " + std::to_string(index) + " " + block.IdentifierName);
  }
}

void SiteTemplate::categorizeLevelBlock(std::uint8_t index) {
  BlockTemplate& block = LevelBlockInfo->Blocks[index];
  block.MyIndex = index;
  if (!block.UsedInGame) return;
  switch (block.BlockType) {
    case BlockType::Default:
    case BlockType::Corridor:
    case BlockType::Plug: AllLevelBlockIndexes.push_back(index); break;
    case BlockType::StartingBlock: StartingBlockIndexes.push_back(index); break;
    case BlockType::EndingBlock: EndingBlockIndexes.push_back(static_cast<std::int8_t>(index)); break;
    // A block of another kind is logged and enters no list, so it is not chosen as a level block.
    default:
      Log::WriteError("unhandled blockType " + engine::nameOf(block.BlockType) + " index " + std::to_string(index) +
                      " identifier " + block.IdentifierName);
  }
}

// Undoes the complement for negative references: -3 gives transition block 2. An index beyond the
// list makes `at` throw.
BlockTemplate& SiteTemplate::blockAt(std::int16_t reference) const {
  return reference >= 0 ? LevelBlockInfo->Blocks.at(reference) : TransitionBlocks->Blocks.at(~reference);
}

// --- the available blocks

void SiteTemplate::ResetBlocksAvailablePerDifficulty() {
  // These are quotas that loadOwnBlocks counts down. Blocks without a difficulty get 255, the most
  // that fits into 8 bits.
  BlocksAllowedPerDifficulty.fill(200);
  BlocksAllowedPerDifficulty[engine::toInt(BlockDifficulty::None)] = 255;
}

void SiteTemplate::LoadBlocksToBeUsed(std::uint8_t randomIndex, bool allowMovingObstacles, bool allowToLoadNone) {
  ResetBlocksAvailablePerDifficulty();
  BlocksAvailable.clear();
  // A race uses the blocks of its round. If the round lists none, it falls back to the site's own
  // selection.
  if (!isRace() || !loadRaceBlocks()) loadOwnBlocks(randomIndex, allowMovingObstacles);

  if (!BlocksAvailable.empty()) return CheckEffectPools(randomIndex);
  // An empty list is accepted if the caller allows it or if there is no level block to fall back
  // on.
  if (allowToLoadNone || AllLevelBlockIndexes.empty()) return;
  // The filters or the names of the round may have left nothing. One random level block then keeps
  // the track going, whatever its difficulty.
  const std::int32_t forced = randomPosition(AllLevelBlockIndexes.size(), randomIndex);
  Log::WriteError(
      "No blocks loaded. Forcing block from random index " + std::to_string(forced) + " site " + engine::nameOf(site));
  BlocksAvailable.push_back(AllLevelBlockIndexes[forced]);
}

// Returns false if the round lists no blocks.
bool SiteTemplate::loadRaceBlocks() {
  const RuntimeStatistics& run = *Main::instance->RuntimeStatisticsValues;
  const std::vector<std::string> names = ResLoad::instance->races->GetRaceBlocks(
      run.multiplayerLocationIndex, run.multiplayerRaceId - 1, RaceModule::Instance()->roundsPassed);
  if (names.empty()) return false;

  // Appends a reference to the first block that fits and reports whether there was one. The block
  // is set to its authored side, so that a race does not depend on an earlier random mirroring.
  const auto addFirst = [this](bool transition, const auto& fits) {
    const std::span<BlockTemplate> blocks = usableBlocks(transition ? TransitionBlocks : LevelBlockInfo);
    const auto found = std::ranges::find_if(blocks, fits);
    if (found == blocks.end()) return false;
    const auto index = found - blocks.begin();
    BlocksAvailable.push_back(static_cast<std::int16_t>(transition ? ~index : index));
    found->Mirrored = false;
    return true;
  };
  // The checkpoint is added before the named blocks, so a race begins with it. The mark for
  // predefined blocks also stops a change of site from adding a starting block.
  if (addFirst(true, [](const BlockTemplate& block) { return block.BlockType == BlockType::FreeRunCheckpoint; }))
    predefinedBlocksUsed = UsingPredefinedBlocks::Yes;
  for (const std::string& name : names) {
    const auto named = [wanted = stringExtensions::Trim(name)](
                           const BlockTemplate& block) { return block.IdentifierName == wanted; };
    // Level blocks take precedence over transition blocks of the same name. A name found in
    // neither list adds nothing.
    if (!addFirst(false, named)) addFirst(true, named);
  }
  return true;
}

void SiteTemplate::loadOwnBlocks(std::uint8_t randomIndex, bool allowMovingObstacles) {
  for (const std::uint8_t index : AllLevelBlockIndexes) {
    BlockTemplate& block = blockAt(index);
    std::uint8_t& allowed = BlocksAllowedPerDifficulty.at(engine::toInt(block.BlockDifficulty));
    // Skips blocks whose quota is used up, and moving obstacles where they are not wanted.
    if (allowed == 0 || (block.GetFlag(BlockFlags::ContainsMoving) && !allowMovingObstacles)) continue;
    // The quota counts blocks, not entries, so a block that is added twice below uses it once.
    --allowed;
    BlocksAvailable.push_back(index);
    if (!block.CanBeMirrored()) continue;
    // The block is added twice, so that it is used once as authored and once mirrored.
    BlocksAvailable.push_back(index);
    block.Mirrored = LevelController::RandomInt(0, 1, randomIndex) == 0;
  }
  // Shuffling comes before the cut, so that the limit drops random blocks and not those at the end
  // of the authored order. With a limit of 12, a list of 30 keeps 12 random entries.
  shuffleAvailableBlocks(BlocksAvailable, randomIndex);
  const std::int32_t most = ResLoad::instance->GeneralConfigs->siteValues.maxBlocksInAvailableList;
  // A limit below 1 means no limit.
  if (most >= 1 && most < BlocksAvailableCount()) BlocksAvailable.resize(most);
}

void SiteTemplate::shuffleAvailableBlocks(std::vector<std::int16_t>& blocks, std::uint8_t randomIndex) {
  // Swaps each position with a random one from there to the end. With four entries the draws are
  // out of 4, 3, 2 and 1, which makes each order equally likely if the draws are uniform.
  for (std::size_t k = 0; k < blocks.size(); ++k)
    std::swap(blocks[k], blocks[k + randomPosition(blocks.size() - k, randomIndex)]);
}

// --- choosing a block

BlockTemplate* SiteTemplate::GetNextBlock(std::uint8_t randomIndex, std::uint8_t speed) {
  constexpr int attempts = 5;
  if (BlocksAvailable.empty()) LoadBlocksToBeUsed(randomIndex, true, false);
  if (isRace() && !BlocksAvailable.empty()) {
    // A race repeats its blocks in a fixed order and ignores the speed. A, B, C becomes B, C, A
    // and returns A, so the list does not shrink.
    std::rotate(BlocksAvailable.begin(), BlocksAvailable.begin() + 1, BlocksAvailable.end());
    return &blockAt(BlocksAvailable.back());
  }
  for (int attempt = 0; attempt < attempts; ++attempt) {
    for (std::size_t i = BlocksAvailable.size(); i-- > 0;) {
      const BlockTemplate& block = blockAt(BlocksAvailable[i]);
      // A `MaxSpeed` of 0 means no upper limit. At speed 12 a block from 10 to 0 fits, while one
      // from 5 to 11 does not.
      if (block.MinSpeed <= speed && (block.MaxSpeed == 0 || block.MaxSpeed >= speed)) return takeBlock(i);
    }
    // Nothing left in the list fits the speed, so it is rebuilt with fresh quotas and a new
    // shuffle. The number of attempts is limited because the site may have no block for this
    // speed.
    LoadBlocksToBeUsed(randomIndex, true, false);
  }
  Log::WriteError("no block found " + engine::nameOf(site) + " speed " + std::to_string(speed));
  // As a last resort the first block is used regardless of speed. The caller gets null only if the
  // list is empty.
  return BlocksAvailable.empty() ? nullptr : takeBlock(0);
}

BlockTemplate* SiteTemplate::takeBlock(std::size_t position) {
  BlockTemplate& block = blockAt(BlocksAvailable[position]);
  // Removes only the reference. The block itself belongs to the block list, so the returned
  // pointer stays valid.
  BlocksAvailable.erase(BlocksAvailable.begin() + static_cast<std::ptrdiff_t>(position));
  return &block;
}

BlockTemplate* SiteTemplate::GetSiteStartingBlock(std::int32_t index) {
  if (StartingBlockIndexes.empty()) return nullptr;
  // An index out of range selects the first starting block.
  if (index < 0 || index >= std::ssize(StartingBlockIndexes)) index = 0;
  BlockTemplate& block = blockAt(StartingBlockIndexes[index]);
  block.DontPool = true;
  return &block;
}

BlockTemplate* SiteTemplate::GetSiteChangeTemplate(
    std::uint8_t randomIndex, std::span<const std::uint8_t> indexes, SiteFlags siteRestrictions) {
  if (indexes.empty()) return nullptr;
  // Starts at a random entry and goes round once, so each entry is tried a single time. With four
  // entries and a start at 2 the order is 2, 3, 0, 1.
  const std::size_t first = randomPosition(indexes.size(), randomIndex);
  for (std::size_t i = 0; i < indexes.size(); ++i) {
    BlockTemplate& block = TransitionBlocks->Blocks.at(indexes[(first + i) % indexes.size()]);
    // A block with two targets is usable only if both sites are available. The result is null if
    // no block passes.
    if (Gval::isSiteAvailable(block.TargetSite, siteRestrictions) &&
        (block.TargetSite2 == Site::None || Gval::isSiteAvailable(block.TargetSite2, siteRestrictions)))
      return &block;
  }
  return nullptr;
}

// Returns a position in `Blocks`, not in the filtered list: with blocks 1, 4 and 7 in use it is
// one of these numbers. -1 means that no block is in use.
std::int32_t SiteTemplate::GetRandomUsedBlockIndex(const BlockInfo& blockInfo, std::uint8_t randomIndex) {
  std::vector<std::int32_t> used;
  for (std::int32_t i = 0; i < std::ssize(blockInfo.Blocks); ++i)
    if (blockInfo.Blocks[i].UsedInGame) used.push_back(i);
  return used.empty() ? -1 : used[randomPosition(used.size(), randomIndex)];
}

// --- other resources of the level

void SiteTemplate::CheckEffectPools(std::uint8_t randomIndex) {
  LevelController& level = *LevelController::instance;
  // Each pool gets the random index with which the blocks were chosen.
  for (const auto& [effect, size] : UsedEffects)
    level.CreateEffectPool(effect, size, &level.goEffects->transform(), size)->RandomIndex = randomIndex;
}

engine::Routine SiteTemplate::LoadExtraAssets() {
  const AsyncLoadPtr load = ResLoad::LoadBundleAssetAsync<SiteExtraAssets>(
      "XFiles/ThemeInfos/SiteExtraAssets/" + engine::nameOf(site), ResLoad::AssetExtension);
  // The routine pauses here until the load is done. `siteExtraAssets` keeps its earlier value
  // until then and becomes null if the load fails.
  co_await loaded(load);
  siteExtraAssets = load->get<SiteExtraAssets>();
  if (!siteExtraAssets) Log::WriteError("Failed to load extra assets");
}
