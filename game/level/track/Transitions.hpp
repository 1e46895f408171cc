#pragma once

#include <cstdint>
#include <span>

class JobQueue;
class SiteTemplate;
struct BlockTemplate;
enum class Site : std::uint8_t;
enum class SiteFlags : std::int32_t;

namespace JobQueueJobs {

// Chooses the transition to the next site, and builds it with the track behind it. A forced change is the only way on;
// an optional one leaves the main route open.
struct LevelController_CheckChangeSite {
  // Also raises the speed step when it is due.
  static void Update(JobQueue& jobQueue, std::uint8_t RandomIndex, bool allowForcedChange);

  // Adds to the weight of each of these sites.
  static void AddWeight(SiteFlags sites);
  // Returns the total weight of those `sites` that are allowed.
  static float GetTotalWeight(std::span<const Site> sites, SiteFlags allowed);
  static SiteTemplate* GetWeightedRandomSite(
      float randomFloat, float totalWeight, std::span<const Site> sites, SiteFlags allowed);

  static void showSiteEntrance(
      JobQueue& jobQueue, std::uint8_t RandomIndex, BlockTemplate& entrance, bool showStartingBlock);
  // Builds the junction. No more blocks are queued until the player has chosen a way.
  static void showJunction(
      JobQueue& jobQueue, std::uint8_t RandomIndex, BlockTemplate& junction, bool spawnStartingBlock);
};

}  // namespace JobQueueJobs
