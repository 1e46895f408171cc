#pragma once

#include "game/util/bytes/ByteArray.hpp"
#include "game/util/bytes/Sha512.hpp"

#include <atomic>
#include <cstdint>
#include <string_view>

namespace DataUtils {

// The login's proof of work: the smallest number from 1 to `max` whose digits behind the two texts give the digest that
// the challenge names in base64.
class SHA512PuzzleSolver {
public:
  SHA512PuzzleSolver(
      std::string_view challengeB64, std::string_view constString, std::string_view baseString, std::int32_t max);

  // Tries one number; true when the search is over, with the number found or 0. A challenge that cannot be decoded ends
  // it at once.
  bool update(std::int32_t& result);

private:
  Bytes targetBytes;
  Sha512 hasher;
  std::vector<std::uint8_t> stringArr;  // the texts, with room for the digits
  std::int32_t i = 0;
  std::int32_t max;
};

// The whole search; 0 when nothing was found or `keepalive` went to 0.
std::int32_t solveSHA512Puzzle(std::string_view challengeB64,
    std::string_view constString,
    std::string_view baseString,
    std::int32_t max,
    const std::atomic<std::uint8_t>* keepalive = nullptr);

}  // namespace DataUtils
