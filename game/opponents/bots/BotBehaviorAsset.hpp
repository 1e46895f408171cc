#pragma once

#include "engine/content/Asset.hpp"

#include <cstdint>
#include <optional>
#include <string>
#include <utility>
#include <vector>

// What bots of each level do.
class BotBehaviorAsset : public engine::ConfigAsset {
public:
  // A bot has the highest level that its skill reaches.
  ENUM_IN_CLASS(BotLevel, std::int32_t, VeryEasy, Easy = 30, Mid = 60, Expert = 76, Grandmaster = 100)

  // Percentages are chances: 0 never, 100 always.
  struct BehaviorDefinition {
    float FirstBoostInSec = 0;       // after the start
    float SequenceBoostInSec = 0;    // from the end of one boost to the next
    bool UseHelpfulElement = false;  // prefers lanes with ramps and trampolines
    float H1JumpOverPercent = 0;     // a low obstacle, instead of leaving the lane
    float FrontAbyssTryWallrunPercent = 0;
    float FrontAbyssChangeLanePercent = 0;
    float BelowAbyssTryWallrunPercent = 0;
    float QuickLandingPercent = 0;
    // No boost while the player is as near as this: sideways, and along the track. Metres.
    float PreventBoostWide = 0;
    float PreventBoostFar = 0;
    float MinSpeedModifier = 0;
    float MaxSpeedModifier = 0;
    FIELDS(FirstBoostInSec,
        SequenceBoostInSec,
        UseHelpfulElement,
        H1JumpOverPercent,
        FrontAbyssTryWallrunPercent,
        FrontAbyssChangeLanePercent,
        BelowAbyssTryWallrunPercent,
        QuickLandingPercent,
        PreventBoostWide,
        PreventBoostFar,
        MinSpeedModifier,
        MaxSpeedModifier)
  };

  struct BotBehavior {
    BotLevel Level{};
    BehaviorDefinition Behavior;
    FIELDS(Level, Behavior)
  };

  BotBehaviorAsset() = default;
  // From pairs of a level's name and its definition; an unknown name is VeryEasy.
  explicit BotBehaviorAsset(const std::vector<std::pair<std::string, BehaviorDefinition>>& byName);

  // The first entry's when the level has none.
  const BehaviorDefinition& GetBehaviorDefinition(BotLevel level) const;
  // None for a skill below 0.
  static std::optional<BotLevel> levelOf(std::int32_t skill);

  std::vector<BotBehavior> botBehaviors;
  FIELDS(botBehaviors)
};
