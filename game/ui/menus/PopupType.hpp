#pragma once

#include "engine/base/Enum.hpp"

// What a popup is about. The name is also the name of the template of its content.
ENUM(PopupType,
    std::uint8_t,
    None,
    OutOfEnergy,
    OutOfCoins,
    SiteUnlockInfo,
    GeneralUnlockInfo,
    ChestTeaseInfo,
    CharacterUnlockInfo,
    RewardInfo,
    ClaimReward,
    SaveBonus,
    UpdateAvailable,
    ClaimRewardLocation,
    OutOfEnergy_NoFreeRun,
    LanguageSelect,
    HappyBDay = 15,
    MultiplayerIntro,
    OutOfTokens,
    COUNT)
