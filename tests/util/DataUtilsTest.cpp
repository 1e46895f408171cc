/*
 * Checks the conversions between numbers, bytes and text, largely with tables of input and
 * expected output. Functions that change a buffer in place are compared over the whole buffer, so
 * a write outside the intended range fails too. Random results are tested by their properties, as
 * their values can't be known.
 */
#include "game/util/bytes/Base64.hpp"
#include "game/util/bytes/DataUtils.hpp"

#include <gtest/gtest.h>

#include <limits>
#include <set>

using namespace DataUtils;

namespace {

using ByteList = std::vector<std::uint8_t>;

ByteList bytesOf(std::string_view text) { return {text.begin(), text.end()}; }

}  // namespace

TEST(DataUtils, NumbersAsText) {
  EXPECT_EQ(intToString(std::numeric_limits<std::int32_t>::min()), "-2147483648");
  ByteList digits = bytesOf("abc....");
  // Writing starts at index 3 and the result is the number of bytes written; the last dot must
  // survive.
  EXPECT_EQ(intToStringByteArr(-45, digits, 3), 3);
  EXPECT_EQ(digits, bytesOf("abc-45."));

  struct Case {
    double value;
    int decimals;
    const char* text;
  };
  // Decimals are cut off, not rounded: 2.999 with two of them becomes 2.99.
  const Case cases[] = {{3.14159, 2, "3.14"},
      {-0.5, 1, "-0.5"},
      {0.05, 2, "0.05"},
      {7, 3, "7.000"},
      {1.5, 0, "1"},
      {0.001, 2, "0.00"},
      {2.999, 2, "2.99"}};
  for (const Case& one : cases) {
    EXPECT_EQ(floatToString(static_cast<float>(one.value), one.decimals), one.text);
    EXPECT_EQ(doubleToString(one.value, one.decimals), one.text);
  }
  EXPECT_EQ(doubleToString(123456789012.25, 2), "123456789012.25");
}

TEST(DataUtils, CutsWhatWasConsumedOffABuffer) {
  struct Case {
    std::int32_t count, left;
    ByteList expected;
  };
  // With 2 consumed and 3 left, the bytes 3, 4, 5 move to the front, indexes 3 and 4 are cleared,
  // and the 6 beyond count plus left stays.
  for (const Case& one :
      {Case{2, 3, {3, 4, 5, 0, 0, 6}}, Case{4, 2, {5, 6, 3, 4, 0, 0}}, Case{0, 6, {1, 2, 3, 4, 5, 6}}}) {
    ByteList bytes = {1, 2, 3, 4, 5, 6};
    cutDataFromArrayStart(bytes, one.count, one.left);
    EXPECT_EQ(bytes, one.expected) << one.count;
  }
}

TEST(DataUtils, XorRepeatsItsKeyAndUndoesItself) {
  const ByteList key = {1, 2, 4}, input = {0, 0, 0, 0, 0, 0, 8};
  // The key starts over every three bytes, so the seventh byte meets 1 again: 8 ^ 1 = 9.
  const Bytes hidden = encrypt_XOR(input, key);
  EXPECT_EQ(*hidden, (ByteList{1, 2, 4, 1, 2, 4, 9}));
  encrypt_XOR_noAlloc(*hidden, key);
  EXPECT_TRUE(arraysMatch(*hidden, input));
  EXPECT_FALSE(arraysMatch(input, key));
}

TEST(DataUtils, RandomTextUsesTheWholeAlphabetAndNeverRepeats) {
  const std::string text = randomString(5000);
  EXPECT_EQ(text.find_first_not_of(chars), std::string::npos);
  EXPECT_EQ(std::set<char>(text.begin(), text.end()).size(), chars.size());
  EXPECT_NE(randomString(20), randomString(20));
}

TEST(DataUtils, HashesAsBase64) {
  EXPECT_EQ(
      base64Hashed("abc"), "3a81oZNherrMQXNJriBBMRLm+k6JqX6iCp7u5ktV05ohkpkqJ0/BqDa6PCOj/uu9RU1EI2Q86A4qmslPpUyknw==");
  std::string salt;
  const std::string salted = base64HashedSalted("abc", salt);
  EXPECT_EQ(salt.size(), 8u);
  EXPECT_EQ(salted, base64Hashed("abc" + salt));
}

TEST(Base64, ReadsWhatItWritesAndRefusesTheRest) {
  for (const auto& [text, encoded] :
      {std::pair{"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"foob", "Zm9vYg=="}}) {
    EXPECT_EQ(toBase64(bytesOf(text)), encoded);
    ASSERT_TRUE(fromBase64(encoded)) << encoded;
    EXPECT_EQ(*fromBase64(encoded), bytesOf(text));
  }
  EXPECT_TRUE(fromBase64("Zm9v\r\nYg=="));
  // Refused are incomplete groups, padding in the wrong place or amount, and foreign characters.
  // Line breaks, as above, are skipped.
  for (const char* text : {"Z", "Zg", "Zg=", "Zg===", "Zm9vY", "Z=g=", "Zm9*", "====", "Zm9v="})
    EXPECT_FALSE(fromBase64(text)) << text;
}
