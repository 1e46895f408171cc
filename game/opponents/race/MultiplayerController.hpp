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

// The opponents of one round, bots or replayed runs, and the player's place among them. The LevelController owns it.
class MultiplayerController {
public:
  // The location and its race, both from 1 on.
  MultiplayerController(std::int32_t qualifierId, std::int32_t arenaId);

  // Fills the start grid. This controller must outlive the routine.
  engine::Routine SpawnMultiplayerCharacters();
  // Bots on the grid's first spots but `spotIndexOffset`, the player's; chase objects unless `isCharacter`.
  std::vector<engine::Ref<engine::SceneObject>> SpawnAutopilotBots(std::int32_t amount,
      bool isCharacter,
      bool dontMoveOnSpawn,
      bool randomizeLane,
      std::int32_t spotIndexOffset,
      bool disableControls);
  // The later locations have a roadside of their own.
  static engine::Routine CheckTerrainTexture(engine::Asset<engine::Material> terrainMaterial);

  // Every frame from "go" on.
  void UpdateManual();
  // By who is ahead; from the finish line on by the order of arrival.
  std::int32_t CurrentPlacement() const;
  void OnMultiplayerOpponentFallen(bool checkWinText);
  // Hides or shows it, as far as this frame's budget goes.
  void CheckShowGhost(engine::Ref<GhostPlaybackController> ghost, bool allowAnimatorDisable);
  // And hides all others.
  void ShowClosestMultiplayerCharacters(std::int32_t amountToShow);

  // The player has reached the goal: starts the finish sequence.
  void CheckQualification();
  void CheckFirstPlaceText(std::int32_t opponentsAhead);
  // Notes place and result in the run record; acts once.
  void RunEnded();

  const std::int32_t qualifierId;
  const std::int32_t arenaId;
  std::vector<engine::Ref<engine::SceneObject>> characterSceneObjects;  // of all opponents
  std::vector<engine::Ref<AutopilotController>> autopilotControllers;
  std::vector<engine::Ref<GhostPlaybackController>> playbackControllers;  // still playing
  std::vector<engine::Ref<GhostPlaybackController>> playbackControllersDead;
  std::vector<engine::Ref<GhostPlaybackController>> placements;  // the three that get furthest; none for a free place
  std::int32_t opponentsAlive = 0;
  std::int32_t aheadPlayer = 0;
  bool usingBots = false;
  bool runEnded = false;

private:
  engine::Routine spawnBots();
  engine::Routine spawnGhosts();
  void rankGhosts();
  // Both tell how many are ahead.
  std::int32_t watchBots(float playerZ);
  std::int32_t advanceGhosts(float playerZ);

  const float deltaNeededToDeadGhostToChangePosition;
  double timeLastCheckShowOpponents = 0;  // real seconds
  bool winTextShown = false;
  // Of this frame: where ghosts are seen, and how many may still be hidden and shown.
  float hideGhostPositionNearZ = 0, hideGhostPositionFarZ = 0;
  std::int32_t hideBudgetPerFrame = 0, showBudgetPerFrame = 0;
};
