#pragma once

#include "engine/scene/Behaviour.hpp"
#include "engine/ui/Signal.hpp"

#include <cstdint>
#include <limits>
#include <string>
#include <vector>

class MainCharacterController;

// Tells the race display where the runners are, and lists them as they reach the goal. One in the race scene. Replayed
// runs are only listed.
class RaceRankingHandling : public engine::Behaviour {
public:
  struct GoalDetail {
    std::string name;
    std::int32_t rank = 0;  // from 1 on
    float endTime = 0;      // seconds of the race
    bool isPlayer = false;

    // Its place in the list of the opponents' names; -1 when it is none of them.
    std::int32_t GetBotIndex() const;
  };

  static inline engine::Ref<RaceRankingHandling> instance;

  // Known from the start of the level on.
  float finishLineZ = std::numeric_limits<float>::infinity();

  // The player first, then the bots.
  void AddCharacter(engine::Ref<MainCharacterController> character);
  void GoalReached(std::string_view name, bool isPlayer);
  // 0 while the player has not arrived.
  std::int32_t GetPlayerRanking() const;
  const std::vector<GoalDetail>& GetGoalReachedPlayers() const { return goalReachedPlayers; }
  // After the arrival is listed.
  engine::Signal<const GoalDetail&> OnGoalReached;

  // How much of the course lies behind a runner, 0 to 1.
  static float GetDistanceRemainingPercentage(engine::Ref<MainCharacterController> character);
  // Orders the runners from the last to the leader.
  void SortRanking();

  std::vector<engine::Ref<MainCharacterController>> characterControllers;
  float detectionRange = 50;  // metres within which the opponent ahead is pointed at
  FIELDS(detectionRange)

  void onCreate() override { instance = this; }
  void onFrame() override;

private:
  std::vector<GoalDetail> goalReachedPlayers;
  std::vector<engine::Ref<MainCharacterController>> behindPlayer;  // of this frame
};
