#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

namespace Network {

// The rewards of a claimed code.
struct PromoCode {
  struct RewardValue {
    enum class RewardType : std::int32_t { None, Coins, Diamonds, SetProgress, ResetProgress };

    RewardType rewardType{};
    double rewardValue = 0;
    bool isDestructive = false;  // overwrites the player's progress

    // Returns false if the name of the reward is unknown or `amount` is not a number.
    bool parse(std::string_view reward, std::string_view amount);
  };

  std::vector<RewardValue> listRewards;
  std::int32_t claimsAvailable = 0;
  bool containsDestructiveRewards = false;

  // Reads a text like "coins=100,diamonds=5". Logs and skips a pair that cannot be read.
  static PromoCode parsePromoCodeRewards(std::string_view rewards, std::int32_t claimsAvailable);
};

}  // namespace Network
