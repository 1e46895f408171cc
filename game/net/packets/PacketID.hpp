#pragma once

#include "engine/base/Enum.hpp"

#include <cstdint>

namespace Network {

// Ids without a record are used only between servers.
// clang-format off
ENUM(PacketID, std::int16_t,
     None, Ping, Pong, Version, LoginClient, LoginServer, SyncServerInfo, SyncClientInfo, SyncClientInfos, InfoValue,
     TimeoutClients, AdminCommand, SettingIntList, PingAdmin, GetLogs, SomeLogin, ManageClan, ClanList, SaveData,
     SaveChange, BossPassed, GetBossDifficulty, GetBossDifficultyReply, SaveDataItems, ClientConfigs, Large,
     ClaimPromoCode, SaveDataTarsk, GetHighscores, ResolveSomeId, GDPRRequest, SaveDataOlvex, SharedData, MAX)
// clang-format on

}  // namespace Network
