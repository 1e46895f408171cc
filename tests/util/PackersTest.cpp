/*
 * Checks how numbers and short texts are packed into integers, and the search for a number whose
 * SHA-512 hash matches a challenge. The puzzle tests make their challenges from known texts, so
 * the right answer is known beforehand. Zero stands for no answer, both in the direct search and
 * in the threaded solver, which is polled until it reports its end.
 */
#include "game/util/bytes/AsyncPuzzleSolver.hpp"
#include "game/util/bytes/Base64.hpp"
#include "game/util/bytes/IntPacker.hpp"
#include "game/util/bytes/SHA512PuzzleSolver.hpp"
#include "game/util/bytes/StringToLongPacker.hpp"

#include <gtest/gtest.h>

TEST(IntPacker, BytesKeepTheirPlacesAndIdsTheirSign) {
  static_assert(IntPacker::BytesToInt(1, 2, 3, 0x84) == static_cast<std::int32_t>(0x84030201));
  static_assert(IntPacker::BytesToShort(0xFE, 0xFF) == -2);
  std::uint8_t b2, b3, b4, b1 = IntPacker::ShortToBytes(0x1234, b2);
  EXPECT_TRUE(b1 == 0x34 && b2 == 0x12);
  IntPacker::IntToBytes(-2, b1, b2, b3, b4);
  EXPECT_TRUE(b1 == 0xFE && b2 == 0xFF && b3 == 0xFF && b4 == 0xFF);

  // The id fills the upper 24 bits: -1 * 256 + 5 = -251. Reading it back has to keep the sign.
  EXPECT_EQ(IntPacker::Int24AndUint8ToInt(-1, 5), -251);
  for (const auto& [id, byte] : {std::pair{-1, 5}, {IntPacker::Int24Max, 255}, {IntPacker::Int24Min, 0}}) {
    std::int32_t readId;
    std::uint8_t readByte;
    IntPacker::IntToInt24AndUint8(IntPacker::Int24AndUint8ToInt(id, static_cast<std::uint8_t>(byte)), readId, readByte);
    EXPECT_TRUE(readId == id && readByte == byte) << id;
  }
}

TEST(StringToLongPacker, PacksTheFirstCharacterLowest) {
  struct Case {
    const char* text;
    std::int64_t value;
    const char* back;
  };
  // Eight characters fit and the rest is dropped. Text outside ASCII becomes one ? for each UTF-16
  // unit: one for é, two for the emoji.
  const Case cases[] = {
      {"", 0, ""}, {"AB", 0x4241, "AB"}, {"ABCDEFGHIJ", 5208208757389214273, "ABCDEFGH"}, {"é😀x", 0x783F3F3F, "???x"}};
  for (const Case& one : cases) {
    EXPECT_EQ(StringToLongPacker::pack(one.text), one.value);
    EXPECT_EQ(StringToLongPacker::unpack(one.value), one.back);
  }
  EXPECT_EQ(StringToLongPacker::unpack(0x41C3), "?A");
}

TEST(StringToLongPacker, PacksLongTextsTheFirstCharacterHighest) {
  // Starting from 7 shows that a long left without text is set to 0.
  std::int64_t values[2] = {7, 7};
  StringToLongPacker::PackLongAsciiStringToLongs("AB", values);
  EXPECT_EQ(values[0], 0x4142000000000000);
  EXPECT_EQ(values[1], 0);
  StringToLongPacker::PackLongAsciiStringToLongs("ABCDEFGHIJKLMNOPQR", values);
  EXPECT_EQ(StringToLongPacker::UnpackLongAsciiString(values), "ABCDEFGHIJKLMNOP");
}

namespace {

std::string challengeFor(std::string_view message) {
  return toBase64(Sha512().add({reinterpret_cast<const std::uint8_t*>(message.data()), message.size()}).finish());
}

}  // namespace

TEST(Puzzle, FindsTheNumberUpToItsLimit) {
  const std::string challenge = challengeFor("fixed12_345");
  EXPECT_EQ(DataUtils::solveSHA512Puzzle(challenge, "fixed", "12_", 345), 345);
  EXPECT_EQ(DataUtils::solveSHA512Puzzle(challenge, "fixed", "12_", 344), 0);
  EXPECT_EQ(DataUtils::solveSHA512Puzzle(challenge, "fixed", "12_", 0), 0);
}

TEST(Puzzle, EndsWithNothingOnABadChallengeOrWhenStopped) {
  // YWJj is valid Base64 but holds three bytes, not the 64 of a SHA-512 hash.
  for (const char* challenge : {"", "no base64!", "YWJj"})
    EXPECT_EQ(DataUtils::solveSHA512Puzzle(challenge, "fixed", "12_", 100), 0) << challenge;
  // A keepalive of 0 stops the search, although the number 1 would solve it.
  const std::atomic<std::uint8_t> keepalive = 0;
  EXPECT_EQ(DataUtils::solveSHA512Puzzle(challengeFor("a1"), "a", "", 100, &keepalive), 0);
}

TEST(ThreadsPuzzle, SearchesBesideTheMainThreadAndCanBeStopped) {
  DataUtils::AsyncPuzzleSolver solver("fixed", "12_", challengeFor("fixed12_3000"), 60'000);
  solver.Start();
  while (!solver.Update()) std::this_thread::yield();
  EXPECT_EQ(solver.iters, 3000);

  // The hashed text does not begin with fixed12_, so no number is expected to match, and clearing
  // keepalive is what ends the search.
  DataUtils::AsyncPuzzleSolver endless("fixed", "12_", challengeFor("never"), INT32_MAX);
  endless.Start();
  endless.keepalive = 0;
  while (!endless.Update()) std::this_thread::yield();
  EXPECT_EQ(endless.iters, 0);
}
