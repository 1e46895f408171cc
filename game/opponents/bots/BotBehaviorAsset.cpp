/*
 * Turns level names and skill numbers into bot levels and finds the behaviour that belongs to a
 * level.
 */
#include "game/opponents/bots/BotBehaviorAsset.hpp"

#include "engine/base/Registration.hpp"

ASSET(BotBehaviorAsset, engine::ConfigAsset);

BotBehaviorAsset::BotBehaviorAsset(const std::vector<std::pair<std::string, BehaviorDefinition>>& byName) {
  for (const auto& [levelName, definition] : byName)
    botBehaviors.push_back({engine::parse<BotLevel>(levelName).value_or(BotLevel::VeryEasy), definition});
}

const BotBehaviorAsset::BehaviorDefinition& BotBehaviorAsset::GetBehaviorDefinition(BotLevel level) const {
  for (const BotBehavior& entry : botBehaviors)
    if (entry.Level == level) return entry.Behavior;
  // `at` throws if the asset holds no behaviour at all.
  return botBehaviors.at(0).Behavior;
}

std::optional<BotBehaviorAsset::BotLevel> BotBehaviorAsset::levelOf(std::int32_t skill) {
  using enum BotLevel;
  // Runs from high to low, so the first threshold reached wins: skill 80 misses 100 but reaches
  // `Expert` at 76.
  for (const BotLevel level : {Grandmaster, Expert, Mid, Easy, VeryEasy})
    if (engine::toInt(level) <= skill) return level;
  return std::nullopt;
}
