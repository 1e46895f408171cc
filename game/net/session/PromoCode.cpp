/*
 * Turns the reward text of a promo code into typed rewards. The text is cut at commas and each
 * pair at the equals sign, then `RewardValue::parse` checks both halves. A bad pair does not stop
 * the others.
 */
#include "game/net/session/PromoCode.hpp"

#include "game/framework/core/Log.hpp"
#include "game/util/text/StringExtensions.hpp"

#include <charconv>
#include <cmath>
#include <string>
#include <utility>

namespace Network {

// Drops empty pieces, so a trailing comma does no harm, but "coins=" yields one part and fails.
// The views point into `text`, which must outlive them.
static std::vector<std::string_view> piecesOf(std::string_view text, char separator) {
  std::vector<std::string_view> pieces;
  stringExtensions::ForEachSplit(text, separator, [&](std::string_view piece) {
    if (!piece.empty()) pieces.push_back(piece);
  });
  return pieces;
}

bool PromoCode::RewardValue::parse(std::string_view reward, std::string_view amount) {
  constexpr std::pair<std::string_view, RewardType> names[] = {{"coins", RewardType::Coins},
      {"diamonds", RewardType::Diamonds},
      {"setProgress", RewardType::SetProgress},
      {"resetProgress", RewardType::ResetProgress}};
  // `std::from_chars` accepts neither leading spaces nor a plus sign, so " +5" must become "5".
  amount = stringExtensions::RemovePrefix(stringExtensions::Trim(amount), "+");
  const auto [end, error] = std::from_chars(amount.data(), amount.data() + amount.size(), rewardValue);
  // The whole amount must be a number: "10x" fails, as do "inf" and "nan", which `std::from_chars`
  // would accept.
  if (error != std::errc() || end != amount.data() + amount.size() || !std::isfinite(rewardValue)) return false;
  for (const auto& [name, type] : names) {
    if (name != reward) continue;
    rewardType = type;
    isDestructive = type == RewardType::SetProgress || type == RewardType::ResetProgress;
    return true;
  }
  return false;
}

PromoCode PromoCode::parsePromoCodeRewards(std::string_view rewards, std::int32_t claimsAvailable) {
  PromoCode code{.claimsAvailable = claimsAvailable};
  const std::vector<std::string_view> pairs = piecesOf(rewards, ',');
  if (pairs.empty()) Log::WriteError("no rewards?");
  for (std::size_t i = 0; i < pairs.size(); ++i) {
    const std::vector<std::string_view> parts = piecesOf(pairs[i], '=');
    if (RewardValue reward; parts.size() == 2 && reward.parse(parts[0], parts[1])) {
      code.containsDestructiveRewards |= reward.isDestructive;
      code.listRewards.push_back(reward);
    } else {
      Log::WriteError((parts.size() == 2 ? "reward parse failed for pair " : "split failed for pair ") +
                      std::to_string(i) + " rewards " + std::string(rewards));
    }
  }
  return code;
}

}  // namespace Network
