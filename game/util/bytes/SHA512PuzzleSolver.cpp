#include "game/util/bytes/SHA512PuzzleSolver.hpp"

#include "game/util/bytes/Base64.hpp"
#include "game/util/bytes/DataUtils.hpp"
#include "game/util/text/Utf16.hpp"

namespace DataUtils {

namespace {

constexpr std::size_t roomForDigits = 20;

}  // namespace

SHA512PuzzleSolver::SHA512PuzzleSolver(
    std::string_view challengeB64, std::string_view constString, std::string_view baseString, std::int32_t max_)
    : targetBytes(fromBase64(challengeB64)),
      max(max_) {
  const std::string text = toAscii(constString) + toAscii(baseString);
  stringArr.assign(text.begin(), text.end());
  stringArr.resize(text.size() + roomForDigits);
}

bool SHA512PuzzleSolver::update(std::int32_t& result) {
  result = 0;
  if (!targetBytes || i >= max) return true;
  const auto textLength = static_cast<std::int32_t>(stringArr.size() - roomForDigits);
  const std::int32_t digits = intToStringByteArr(++i, stringArr, textLength);
  const Sha512::Digest digest = hasher.add(std::span(stringArr).first(textLength + digits)).finish();
  if (!arraysMatch(digest, *targetBytes)) return i >= max;
  result = i;
  return true;
}

std::int32_t solveSHA512Puzzle(std::string_view challengeB64,
    std::string_view constString,
    std::string_view baseString,
    std::int32_t max,
    const std::atomic<std::uint8_t>* keepalive) {
  SHA512PuzzleSolver solver(challengeB64, constString, baseString, max);
  std::int32_t result = 0;
  while ((!keepalive || *keepalive == 1) && !solver.update(result)) {}
  return result;
}

}  // namespace DataUtils
