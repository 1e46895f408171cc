#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

namespace Network {

// What a claimed code gives.
struct PromoCode {
  struct RewardValue {
    enum class RewardType : std::int32_t { None, Coins, Diamonds, SetProgress, ResetProgress };

    RewardType rewardType{};
    double rewardValue = 0;
    bool isDestructive = false;  // it overwrites progress

    // False for an unknown name or an amount that is no number.
    bool parse(std::string_view reward, std::string_view amount);
  };

  std::vector<RewardValue> listRewards;
  std::int32_t claimsAvailable = 0;
  bool containsDestructiveRewards = false;

  // "coins=100,diamonds=5"; a pair that cannot be read is logged and skipped.
  static PromoCode parsePromoCodeRewards(std::string_view rewards, std::int32_t claimsAvailable);
};

}  // namespace Network
