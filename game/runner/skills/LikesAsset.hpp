#pragma once

#include "engine/content/Asset.hpp"
#include "game/runner/skills/EmojiTypeFlags.hpp"

#include <string>
#include <vector>

// The likes and emojis that the audience gives for the player's moves.
class LikesAsset : public engine::ConfigAsset {
public:
  using EmojiTypeFlags = ::EmojiTypeFlags;

  // clang-format off
  ENUM_IN_CLASS(ActionType, std::int32_t,
       None, Run, FallInGap, Stumble, Collision, SpeedUpCollision, OutOfEnergy, Jump, DoubleJump, JumpClimb,
       BreakWindow, Zipline, LandingRoll, WallRun, SpeedRun, Position, BestPersonalTime, Jumppad, SlideOverObstacle)
  // clang-format on

  struct Action {
    LikesAsset::ActionType ActionType{};
    EmojiTypeFlags RewardEmojis{};
    std::string ActionName;                             // text shown with the emojis
    std::int32_t MinEmojiCount = 0, MaxEmojiCount = 0;  // number of likes
    // Seconds between two awards while the action lasts; 0: only one award.
    float MinActionCycle = 0, MaxActionCycle = 0;
    FIELDS(ActionType, RewardEmojis, ActionName, MinEmojiCount, MaxEmojiCount, MinActionCycle, MaxActionCycle)
  };

  float CrowdDelay = 0;         // seconds from an action to its emojis
  std::vector<Action> Actions;  // indexed by type, starting with `None`
  FIELDS(CrowdDelay, Actions)
};
