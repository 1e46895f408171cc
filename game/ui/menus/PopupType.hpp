#pragma once

#include "engine/base/Enum.hpp"

// The kinds of popups. The name is also that of the template for the content.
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
