/*
 * Decides which site the track leads to next and lays the blocks that go there. Update picks the
 * kind of change, then a target by weight, then a matching transition block, and hands it to
 * showSiteEntrance or showJunction. Both queue the transition, continue the road behind it and
 * charge the metres used to the level's distance counters. The weights are kept in the site
 * templates, so each choice influences later ones. Functions here read and change the shared
 * LevelController, and the order in which blocks are queued matters.
 */
#include "game/level/track/Transitions.hpp"

#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/LevelController.hpp"
#include "game/level/blocks/BlockPromise.hpp"
#include "game/level/track/GenerationJobs.hpp"
#include "game/level/track/SiteTemplate.hpp"
#include "game/util/Tools.hpp"
#include "game/util/text/ValueText.hpp"

#include <cmath>
#include <optional>

namespace JobQueueJobs {

namespace {

using Transitions = LevelController_CheckChangeSite;

SiteFlags flagOf(Site site) { return static_cast<SiteFlags>(Tools::intToFlag(engine::toInt(site))); }

// Returns null if the site is not allowed or does not exist in the game.
SiteTemplate* allowedSite(Site site, SiteFlags allowed) {
  return Tools::flagCheck(allowed, flagOf(site)) ? LevelController::GetSiteTemplate(site).get() : nullptr;
}

std::string namesOf(SiteFlags sites) {
  std::string names;
  for (std::uint8_t i = 1; i < engine::toInt(Site::COUNT); ++i)
    if (Tools::flagCheck(sites, flagOf(Site{i}))) names += (names.empty() ? "" : ", ") + engine::nameOf(Site{i});
  return names;
}

// --- choosing a transition

// The two accumulated weights only mark which kind of change has been tried: first the optional change, then the forced
// one, then both again. Returns nullopt if it is the turn of the forced change, but that is not allowed.
std::optional<bool> forcedInTurn(SiteTemplate& site, bool allowForced) {
  // From 0/0 the first call marks the optional change (1/0), the second the forced one (1/1), and
  // the third clears both and starts again with the optional one. While the forced change is not
  // allowed, the marks stay at 1/0 and its turn is kept.
  float& optionalTried = site.WeightOptionalTransition().WeightAccumulated;
  float& forcedTried = site.WeightForcedTransition().WeightAccumulated;
  if (optionalTried > 0 && forcedTried > 0) optionalTried = forcedTried = 0;
  if (optionalTried < 1) {
    optionalTried = 1;
    return false;
  }
  if (!allowForced) return std::nullopt;
  forcedTried = 1;
  return true;
}

bool forcedByWeight(SiteTemplate& site, bool allowForced, float draw) {
  // Both weights are fetched before `allowForced` is looked at, so they are updated on calls that
  // cannot force a change as well. With weights of 100 and 300, a draw of 0.2 forces the change
  // (100 > 80) and a draw of 0.3 does not (100 < 120).
  const float forced = site.WeightForcedTransition().GetAddedWeight();
  const float optional = site.WeightOptionalTransition().GetAddedWeight();
  return allowForced && forced > draw * (forced + optional);
}

struct SiteChoice {
  bool forced = false;
  SiteTemplate* target = nullptr;
  BlockTemplate* transition = nullptr;
};

// Leaves `target` null if no listed site is allowed, and `transition` null if no block leads
// there. Callers must test `transition`; once it is set, `target` is set too.
SiteChoice chooseTransition(SiteTemplate& from, bool forced, float draw, std::uint8_t stream) {
  const SiteFlags allowed = LevelController::instance->unlockedSitesFlag;
  const std::vector<Site>& targets = forced ? from.TransitionsToSitesForced : from.TransitionsToSitesOptional;
  SiteChoice choice{forced};
  // The total must be taken over the same targets and allowed sites as the pick, or the shares
  // would not add up.
  choice.target =
      Transitions::GetWeightedRandomSite(draw, Transitions::GetTotalWeight(targets, allowed), targets, allowed);
  if (choice.target)
    choice.transition = from.GetSiteChangeTemplate(
        stream, forced ? from.ForcedSiteChangeIndexes : from.OptionalSiteChangeIndexes, flagOf(choice.target->site));
  return choice;
}

void raiseSpeedStep(LevelController& level) {
  const GeneralConfigsAsset& tuning = *ResLoad::instance->GeneralConfigs;
  if (level.speedUpDistanceCounter < tuning.RunSpeedIncreaseDistance) return;
  // The distance is subtracted, not zeroed, so the surplus counts towards the next step: with an
  // increase distance of 500, a counter of 620 goes on at 120. It is also spent when the highest
  // step has been reached. One call raises at most one step.
  level.speedUpDistanceCounter -= tuning.RunSpeedIncreaseDistance;
  if (level.BlockGenSpeedIncrease >= tuning.SpeedIncreaseSteps) return;
  ++level.BlockGenSpeedIncrease;
  ++level.nextStartBlockIncreasesSpeedPlayer;
}

// --- building a transition

// Adds standard blocks to `metres` of track until it is longer than the visible distance. Returns the new length.
float continueRoad(
    JobQueue& jobQueue, std::uint8_t stream, SiteTemplate& site, const Road& road, float metres, int most) {
  return QueueBlocksOutOfSight(
      metres, most, [&] { return LevelController_ActivateNextBlock::Update(jobQueue, stream, site, road, false); });
}

float lengthOf(const std::shared_ptr<BlockPromise>& promise) { return promise ? promise->Distance() : 0; }

// The order matters: showJunction gives the first direction `TargetSite` and the other
// `TargetSite2`. An unsuitable block type is logged and yields no branches.
std::vector<MovementDirection> branchesOf(BlockType type) {
  using enum BlockType;
  switch (type) {
    case Junction_Right:
    case HighLane_Junction_Right:
    case Junction_LowLane_Right: return {MovementDirection::Right};
    case Junction_Left:
    case HighLane_Junction_Left:
    case Junction_LowLane_Left: return {MovementDirection::Left};
    case Junction_LeftAndRight: return {MovementDirection::Left, MovementDirection::Right};
    default: Log::WriteError("Invalid blockType when creating junction!"); return {};
  }
}

// Returns one of the site's forced changes that lead straight to `target`, or null if there is none.
BlockTemplate* chooseEntrance(SiteTemplate& from, Site target, std::uint8_t stream) {
  std::vector<BlockTemplate*> entrances;
  for (const std::uint8_t index : from.ForcedSiteChangeIndexes) {
    BlockTemplate& block = from.TransitionBlocks->Blocks[index];
    // Junctions are left out because they would split the branch again.
    if (!block.IsJunction() && block.TargetSite == target) entrances.push_back(&block);
  }
  if (entrances.empty()) return nullptr;
  return entrances[LevelController::RandomInt(0, static_cast<std::int32_t>(entrances.size()) - 1, stream)];
}

// Sets the start of each branch of a junction.
struct LevelController_ShowJunction {
  // Reads the root's position, so it is called after the root has been queued. The offset comes
  // from the site of the junction block.
  static void Update(BlockPromise& root, std::span<const MovementDirection> branches) {
    const engine::Vector3 offset = LevelController::GetSiteTemplate(root.Template->Site)->BlockOffsetAfterJunction;
    for (const MovementDirection direction : branches)
      root.CreateAlternativeRoute(direction, offset.x, offset.y, root.Position.z + offset.z);
  }
};

// Lays an entrance if the branch leads to another site, then a starting block if wanted, then
// standard blocks. Finally it stores in the junction the height at which block generation goes on
// along this branch.
void showBranch(JobQueue& jobQueue, std::uint8_t stream, const Road& branch, Site target, bool spawnStartingBlock) {
  constexpr int mostBlocks = 12;
  LevelController& level = *LevelController::instance;
  const Site from = branch.junctionRoot->Template->Site;
  // A branch without a target stays on the junction's own site, which also means that it needs no
  // entrance.
  if (target == Site::None) {
    Log::WriteError("No target site set. Site " + engine::nameOf(from) + " forcing to use " + engine::nameOf(from));
    target = from;
  }
  float heightChange = 0;
  if (target != from)
    if (BlockTemplate* const entrance = chooseEntrance(*LevelController::GetSiteTemplate(from), target, stream)) {
      QueueBlock(jobQueue, stream, *entrance, branch);
      heightChange = entrance->GetHeightChange();
    }

  SiteTemplate& site = *LevelController::GetSiteTemplate(target);
  // Taken after the entrance was queued, so only the blocks behind it are raised by its height
  // change. An index stays usable while the list grows, where an iterator might not.
  const std::size_t first = level.ActiveBlocks.size();
  const float metres =
      spawnStartingBlock ? lengthOf(LoadAndActivateStartingBlock::Update(jobQueue, stream, site, 1, branch)) : 0;
  continueRoad(jobQueue, stream, site, branch, metres, mostBlocks);
  float height = 0;
  // Ends with the raised height of the last block, or 0 if none was added. With a height change of
  // 4, blocks at 0 and 2 move to 4 and 6, and `height` is 6.
  for (std::size_t i = first; i < level.ActiveBlocks.size(); ++i)
    height = level.ActiveBlocks[i]->Position.y += heightChange;

  const SiteTemplate& current = *level.CurrentSiteTemplate;
  BlockPromise::Junction& junction = *branch.junctionRoot->MyJunction;
  junction.JunctionRotatorXOffset = current.JunctionRotatorXOffset;
  junction.JunctionRotatorZOffset = current.JunctionRotatorZOffset;
  junction.SetBlockGenY(branch.direction, height + level.BlockGenYPosition + current.BlockOffsetAfterJunction.y);
}

}  // namespace

void LevelController_CheckChangeSite::Update(JobQueue& jobQueue, std::uint8_t RandomIndex, bool allowForcedChange) {
  LevelController& level = *LevelController::instance;
  SiteTemplate& current = *level.CurrentSiteTemplate;
  const SiteFlags allowed = level.unlockedSitesFlag;
  // One draw serves for the kind of change and for the target, so the two are not independent when
  // the kind is chosen by weight.
  const float draw = LevelController::RandomFloat(RandomIndex);
  // Must come before the choice, which reads the accumulated weights.
  AddWeight(allowed);

  const bool inTurn = LevelController::AlwaysTryOptionalSiteChangeFirst(current.site);
  const std::optional<bool> forced =
      inTurn ? forcedInTurn(current, allowForcedChange) : forcedByWeight(current, allowForcedChange, draw);
  SiteChoice choice;
  // Without a value it is the turn of a forced change that is not allowed, so no transition is
  // tried in this call.
  if (forced.has_value()) {
    choice = chooseTransition(current, *forced, draw, RandomIndex);
    // Falls back to the other kind of change. If forced changes are not allowed, this tries the
    // optional kind once more.
    if (!choice.transition) choice = chooseTransition(current, !*forced && allowForcedChange, draw, RandomIndex);
  }
  // Done before the early return, so the speed also rises when no transition is found.
  raiseSpeedStep(level);

  if (!choice.transition) {
    // Finding nothing is normal if the current site is the only one unlocked or a change cannot be
    // forced; only the remaining case is logged.
    if (allowed != SiteFlags::None && allowed != flagOf(current.site) && allowForcedChange)
      Log::WriteError(
          "No BlockTemplate found for site " + engine::nameOf(current.site) + " restrictions " + namesOf(allowed));
    return;
  }
  choice.target->WeightPickByRandom().Chosen();
  RandomWeight& kind = choice.forced ? current.WeightForcedTransition() : current.WeightOptionalTransition();
  // In turn mode the weight is just a mark. It is set here again because the fallback may have
  // used the kind whose turn it was not: if a forced change replaced an optional one, both marks
  // are now 1 and the next call starts over.
  if (inTurn)
    kind.WeightAccumulated = 1;
  else
    kind.Chosen();
  if (choice.transition->IsJunction())
    showJunction(jobQueue, RandomIndex, *choice.transition, true);
  else
    showSiteEntrance(jobQueue, RandomIndex, *choice.transition, true);
}

// GetAddedWeight is called for its effect on the stored weight; the result is not needed. Sites
// that are not allowed gain nothing.
void LevelController_CheckChangeSite::AddWeight(SiteFlags sites) {
  for (std::uint8_t i = 1; i < engine::toInt(Site::COUNT); ++i)
    if (SiteTemplate* const site = allowedSite(Site{i}, sites)) site->WeightPickByRandom().GetAddedWeight();
}

float LevelController_CheckChangeSite::GetTotalWeight(std::span<const Site> sites, SiteFlags allowed) {
  float total = 0;
  for (const Site one : sites)
    if (SiteTemplate* const site = allowedSite(one, allowed)) total += site->WeightPickByRandom().WeightAccumulated;
  return total;
}

// Walks along the weights until the scaled draw falls inside one. With weights 100, 50 and 50, a
// draw of 0.6 gives 120; less 100 that leaves 20, which is below 50, so the second site is chosen.
// If rounding carries the draw past the end, the last allowed site is returned. The result is null
// if no site is allowed.
SiteTemplate* LevelController_CheckChangeSite::GetWeightedRandomSite(
    float randomFloat, float totalWeight, std::span<const Site> sites, SiteFlags allowed) {
  float left = randomFloat * totalWeight;
  SiteTemplate* last = nullptr;
  for (const Site one : sites) {
    SiteTemplate* const site = allowedSite(one, allowed);
    if (!site) continue;
    last = site;
    const float weight = site->WeightPickByRandom().WeightAccumulated;
    if (left < weight) break;
    left -= weight;
  }
  return last;
}

void LevelController_CheckChangeSite::showSiteEntrance(
    JobQueue& jobQueue, std::uint8_t RandomIndex, BlockTemplate& entrance, bool showStartingBlock) {
  constexpr int mostBlocks = 22;
  LevelController& level = *LevelController::instance;
  entrance.DontPool = true;
  float used = QueueBlock(jobQueue, RandomIndex, entrance)->Distance();
  // Read before the current site can change below, because the choice of timer depends on the site
  // the player is coming from.
  const Site present = level.CurrentSite();

  // If the road ends here and the block is no teleport, the player must enter the target site, so
  // it becomes the current site at once. Otherwise the road goes on through the entrance's own
  // site and block generation is put on hold.
  const bool onlyWayOn = entrance.GetFlag(BlockFlags::EndOfRoad) && entrance.BlockType != BlockType::TeleportTransition;
  const engine::Asset<SiteTemplate> behind =
      LevelController::GetSiteTemplate(onlyWayOn ? entrance.TargetSite : entrance.Site);
  if (onlyWayOn) {
    level.BlockGenYPosition += entrance.GetHeightChange();
    level.ChangeCurrentSiteTemplate(behind);
  } else {
    level.BlockGenerationOnHoldUntil = LevelController::provisionalHold;
  }
  if (showStartingBlock) used += lengthOf(LoadAndActivateStartingBlock::Update(jobQueue, RandomIndex, *behind, 0));
  used = continueRoad(jobQueue, RandomIndex, *behind, {}, used, mostBlocks);

  // The timer starts afresh after a certain change of site or on a site that chooses by weight. In
  // turn mode the running timer goes on and loses only whole metres: 57.8 metres used take off 57.
  if (onlyWayOn || !LevelController::AlwaysTryOptionalSiteChangeFirst(present))
    level.SetSiteDistanceTimer(behind->site, used);
  else
    level.siteDistanceTimer -= std::floor(used);
  level.checkPlayerPosDistanceCounter -= static_cast<std::int32_t>(used);
}

void LevelController_CheckChangeSite::showJunction(
    JobQueue& jobQueue, std::uint8_t RandomIndex, BlockTemplate& junction, bool spawnStartingBlock) {
  constexpr int mostBlocks = 21;
  LevelController& level = *LevelController::instance;
  SiteTemplate& site = *LevelController::GetSiteTemplate(junction.Site);
  BlockTemplate* const straightOn = site.GetSiteStartingBlock(0);
  const float approach = lengthOf(LoadAndActivateStartingBlock::Update(jobQueue, RandomIndex, site, 1, {}, false, 1));

  junction.DontPool = true;
  const std::vector<MovementDirection> branches = branchesOf(junction.BlockType);
  const auto root = std::make_shared<BlockPromise>(&junction);
  // The root is reserved and queued before its branches, since they take their start from its
  // position and store their results in its junction.
  root->ReserveJunction(branches);
  QueuePromise(jobQueue, RandomIndex, root, MovementDirection::Forward);
  LevelController_ShowJunction::Update(*root, branches);
  for (const MovementDirection direction : branches) {
    const Site target = direction == branches.front() ? junction.TargetSite : junction.TargetSite2;
    showBranch(jobQueue, RandomIndex, {direction, root}, target, spawnStartingBlock);
  }

  float ahead = root->Distance();
  // A junction to both sides has no way straight on, so it gets no further blocks and leaves the
  // site timer alone; only the junction's own length is charged below.
  if (junction.BlockType != BlockType::Junction_LeftAndRight) {
    if (spawnStartingBlock && straightOn)
      ahead += QueueBlock(jobQueue, RandomIndex, *straightOn)->Distance();
    else if (spawnStartingBlock)
      Log::WriteError("No starting block on site " + engine::nameOf(site.site));
    ahead = continueRoad(jobQueue, RandomIndex, site, {}, ahead, mostBlocks);
    if (LevelController::AlwaysTryOptionalSiteChangeFirst(level.CurrentSite()))
      level.siteDistanceTimer -= std::floor(ahead);
    else
      level.SetSiteDistanceTimer(site.site, ahead - approach);
  }
  level.checkPlayerPosDistanceCounter -= static_cast<std::int32_t>(ahead);

  // Comes last, after the branches and the road ahead have been laid. From here on, no distance
  // reached can end the hold by itself.
  if (level.WaitingToEnterJunctionNoActiveCheck())
    Log::WriteError("unexpected BlockGenerationOnHoldUntil " + toText(level.BlockGenerationOnHoldUntil));
  else
    level.BlockGenerationOnHoldUntil = LevelController::infinity;
}

}  // namespace JobQueueJobs
