#pragma once

#include "game/util/bytes/ByteArray.hpp"
#include "game/util/bytes/Sha512.hpp"

#include <atomic>
#include <cstdint>
#include <string_view>

namespace DataUtils {

// The login's proof of work. Finds the smallest number from 1 to `max` for which the SHA-512 hash of `constString`,
// `baseString` and the number's digits equals the hash in `challengeB64`.
class SHA512PuzzleSolver {
public:
  SHA512PuzzleSolver(
      std::string_view challengeB64, std::string_view constString, std::string_view baseString, std::int32_t max);

  // Tries the next number. Returns true when the search is over; `result` is then the number found, or 0. Ends at once
  // if the challenge is not valid base64.
  bool update(std::int32_t& result);

private:
  Bytes targetBytes;
  Sha512 hasher;
  std::vector<std::uint8_t> stringArr;  // both texts, with room for the digits
  std::int32_t i = 0;
  std::int32_t max;
};

// Runs the whole search. Returns 0 if nothing was found, or if another thread has set `keepalive` to 0.
std::int32_t solveSHA512Puzzle(std::string_view challengeB64,
    std::string_view constString,
    std::string_view baseString,
    std::int32_t max,
    const std::atomic<std::uint8_t>* keepalive = nullptr);

}  // namespace DataUtils
