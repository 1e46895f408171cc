#pragma once

#include "engine/content/Asset.hpp"

#include <cstdint>
#include <optional>
#include <string>
#include <utility>
#include <vector>

// The behaviour of the bots of each level.
class BotBehaviorAsset : public engine::ConfigAsset {
public:
  // Each value is the lowest skill of its level. A bot has the highest level that its skill reaches.
  ENUM_IN_CLASS(BotLevel, std::int32_t, VeryEasy, Easy = 30, Mid = 60, Expert = 76, Grandmaster = 100)

  // Percentages are chances: 0 is never, 100 is always.
  struct BehaviorDefinition {
    float FirstBoostInSec = 0;       // seconds after the start
    float SequenceBoostInSec = 0;    // seconds from the end of one boost to the next boost
    bool UseHelpfulElement = false;  // prefers lanes with ramps and trampolines
    float H1JumpOverPercent = 0;     // jumps over a low obstacle instead of changing lane
    float FrontAbyssTryWallrunPercent = 0;
    float FrontAbyssChangeLanePercent = 0;
    float BelowAbyssTryWallrunPercent = 0;
    float QuickLandingPercent = 0;
    // The bot does not boost while the player is within this distance, sideways and along the track. Metres.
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
  // Creates the asset from pairs of a level's name and its definition. An unknown name counts as `VeryEasy`.
  explicit BotBehaviorAsset(const std::vector<std::pair<std::string, BehaviorDefinition>>& byName);

  // Returns the definition of `level`, or the first one if the asset has none for it.
  const BehaviorDefinition& GetBehaviorDefinition(BotLevel level) const;
  // Returns nullopt for a negative skill.
  static std::optional<BotLevel> levelOf(std::int32_t skill);

  std::vector<BotBehavior> botBehaviors;
  FIELDS(botBehaviors)
};
