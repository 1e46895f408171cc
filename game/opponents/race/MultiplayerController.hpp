#pragma once

#include "engine/content/Asset.hpp"
#include "engine/scene/Ref.hpp"
#include "engine/time/Routine.hpp"

#include <cstdint>
#include <vector>

namespace engine {
class Material;
class SceneObject;
}  // namespace engine
class AutopilotController;
class GhostPlaybackController;

// Manages the opponents of one round, bots or replayed runs, and the player's placement. Owned by the
// `LevelController`.
class MultiplayerController {
public:
  // The numbers of the location and of its race, both starting at 1.
  MultiplayerController(std::int32_t qualifierId, std::int32_t arenaId);

  // Places the opponents on the start grid. This controller must outlive the routine.
  engine::Routine SpawnMultiplayerCharacters();
  // Places bots on the first spots of the grid, except for the player's spot `spotIndexOffset`. Unless `isCharacter`,
  // creates chase objects instead.
  std::vector<engine::Ref<engine::SceneObject>> SpawnAutopilotBots(std::int32_t amount,
      bool isCharacter,
      bool dontMoveOnSpawn,
      bool randomizeLane,
      std::int32_t spotIndexOffset,
      bool disableControls);
  // Changes the texture beside the track in all locations after the first.
  static engine::Routine CheckTerrainTexture(engine::Asset<engine::Material> terrainMaterial);

  // Called in every frame after "go".
  void UpdateManual();
  // Returns the player's placement by position on the track, and by order of arrival once the player has finished.
  std::int32_t CurrentPlacement() const;
  void OnMultiplayerOpponentFallen(bool checkWinText);
  // Hides or shows `ghost`, unless the limit of this frame is reached.
  void CheckShowGhost(engine::Ref<GhostPlaybackController> ghost, bool allowAnimatorDisable);
  // Shows the nearest opponents and hides all others.
  void ShowClosestMultiplayerCharacters(std::int32_t amountToShow);

  // Called when the player reaches the finish line. Starts the finish sequence.
  void CheckQualification();
  void CheckFirstPlaceText(std::int32_t opponentsAhead);
  // Stores placement and result in the `RuntimeStatistics`. Only the first call has an effect.
  void RunEnded();

  const std::int32_t qualifierId;
  const std::int32_t arenaId;
  std::vector<engine::Ref<engine::SceneObject>> characterSceneObjects;  // all opponents
  std::vector<engine::Ref<AutopilotController>> autopilotControllers;
  std::vector<engine::Ref<GhostPlaybackController>> playbackControllers;  // those that are still playing
  std::vector<engine::Ref<GhostPlaybackController>> playbackControllersDead;
  // The three that get furthest; null for an unused place.
  std::vector<engine::Ref<GhostPlaybackController>> placements;
  std::int32_t opponentsAlive = 0;
  std::int32_t aheadPlayer = 0;
  bool usingBots = false;
  bool runEnded = false;

private:
  engine::Routine spawnBots();
  engine::Routine spawnGhosts();
  void rankGhosts();
  // Both return the number of opponents ahead of the player.
  std::int32_t watchBots(float playerZ);
  std::int32_t advanceGhosts(float playerZ);

  const float deltaNeededToDeadGhostToChangePosition;
  double timeLastCheckShowOpponents = 0;  // real time in seconds
  bool winTextShown = false;
  // Values of this frame: the range in which ghosts are visible, and how many may still be hidden and shown.
  float hideGhostPositionNearZ = 0, hideGhostPositionFarZ = 0;
  std::int32_t hideBudgetPerFrame = 0, showBudgetPerFrame = 0;
};
