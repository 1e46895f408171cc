#pragma once

#include "engine/base/Curve.hpp"
#include "game/framework/config/SerializedConfigAsset.hpp"
#include "game/opponents/bots/AutopilotSkillLevel.hpp"

#include <cstdint>
#include <vector>

// Rules by which runners in scan mode stay near the player. Each bot draws one personality; autoplay uses the last one.
class BotPersonalityAsset : public SerializedConfigAsset {
public:
  // clang-format off
  ENUM_IN_CLASS(PersonalityType, std::int32_t,
                None, Weak, Medium, Strong, personality4, personality5, personality6, personality7, personality8,
                personality9, personality10, COUNT)
  // clang-format on
  ENUM_IN_CLASS(ConditionType, std::int32_t, BehindPlayer, AheadPlayer)
  ENUM_IN_CLASS(ActionType, std::int32_t, MoveToPlayerZ, SetMoveSpeedMultiplier, SetBotSkillLevel)

  struct Behaviour {
    ConditionType condition{};
    float conditionArg = 0;  // applies if the distance is greater than this, in metres
    ActionType action{};
    float actionArg = 0;
    FIELDS(condition, conditionArg, action, actionArg)
  };

  struct Personality {
    PersonalityType personalityType{};
    AutopilotSkillLevel botSkillLevel{};
    std::int32_t weight = 0;   // weight in the random draw; 0 also disables `speedCurve` and `behaviour`
    engine::Curve speedCurve;  // speed factor, by the metres that the bot is ahead of the player
    std::vector<Behaviour> behaviour;
    FIELDS(personalityType, botSkillLevel, weight, speedCurve, behaviour)
  };

  std::vector<Personality> personalities;
  FIELDS(personalities)
};
