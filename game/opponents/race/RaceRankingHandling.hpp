#pragma once

#include "engine/scene/Behaviour.hpp"
#include "engine/ui/Signal.hpp"

#include <cstdint>
#include <limits>
#include <string>
#include <vector>

class MainCharacterController;

// Reports the positions of the runners to the race display, and lists the runners as they reach the finish line. The
// race scene has one instance. Replayed runs only appear in the list.
class RaceRankingHandling : public engine::Behaviour {
public:
  struct GoalDetail {
    std::string name;
    std::int32_t rank = 0;  // starting at 1
    float endTime = 0;      // race time in seconds
    bool isPlayer = false;

    // Returns the index of the name in `Main::opponentNames`, or -1 if it is not there.
    std::int32_t GetBotIndex() const;
  };

  static inline engine::Ref<RaceRankingHandling> instance;

  // Set during the start-up of the level.
  float finishLineZ = std::numeric_limits<float>::infinity();

  // Must be called for the player first, then for the bots.
  void AddCharacter(engine::Ref<MainCharacterController> character);
  void GoalReached(std::string_view name, bool isPlayer);
  // Returns 0 until the player has reached the finish line.
  std::int32_t GetPlayerRanking() const;
  const std::vector<GoalDetail>& GetGoalReachedPlayers() const { return goalReachedPlayers; }
  // Sent after the runner has been added to the list.
  engine::Signal<const GoalDetail&> OnGoalReached;

  // Returns the part of the track that the runner has covered, from 0 to 1.
  static float GetDistanceRemainingPercentage(engine::Ref<MainCharacterController> character);
  // Sorts the runners from the last one to the leader.
  void SortRanking();

  std::vector<engine::Ref<MainCharacterController>> characterControllers;
  float detectionRange = 50;  // metres within which the display points at the opponent ahead
  FIELDS(detectionRange)

  void onCreate() override { instance = this; }
  void onFrame() override;

private:
  std::vector<GoalDetail> goalReachedPlayers;
  std::vector<engine::Ref<MainCharacterController>> behindPlayer;  // in this frame
};
