/*
 * Pins down the exact bytes of ByteData, the growth of ByteArray beneath it and the record format
 * built on top. Values are written through written() and compared byte by byte, then read back
 * where reading matters. Reading reports failure through the valid flag and not by exceptions, and
 * a reader that has failed gives nothing more.
 */
#include "game/util/bytes/ByteData.hpp"
#include "game/util/bytes/ByteFormat.hpp"

#include <gtest/gtest.h>

#include <limits>

namespace {

using Written = std::vector<std::uint8_t>;

// Starts from a writer of capacity 0, so growth is exercised too, and returns a copy of the bytes,
// as the writer ends with the call.
template <class Write> Written written(Write write) {
  ByteData data = ByteData::writer(0);
  write(data);
  return *data.m_data->ToArray();
}

}  // namespace

TEST(ByteData, WritesNumbersBigEndian) {
  EXPECT_EQ(written([](ByteData& data) {
    data.writeInt8(-2);
    // Only the low 16 bits are kept, so 0x10203 is written as 2, 3.
    data.writeInt16(0x10203);
    data.writeInt32(0x01020304);
    data.writeInt64(0x0102030405060708);
    data.writeFloat(-2.5f);
    data.writeDouble(1.0);
    // Text is the exception to the byte order, low byte first, and has no length in front.
    data.writeString("AB");
  }),
      (Written{0xFE,
          2,
          3,
          1,
          2,
          3,
          4,
          1,
          2,
          3,
          4,
          5,
          6,
          7,
          8,
          0xC0,
          0x20,
          0,
          0,
          0x3F,
          0xF0,
          0,
          0,
          0,
          0,
          0,
          0,
          0x41,
          0,
          0x42,
          0}));
}

TEST(ByteData, VariableIntegersHaveTheirExactBytes) {
  using Limits = std::numeric_limits<std::int64_t>;
  // The sign moves to the lowest bit: n becomes 2n, and a negative n becomes -2n - 1. Groups of
  // seven bits follow, lowest first, with 0x80 on all but the last. 300 becomes 600, whose low
  // seven bits 0x58 give 0xD8, and 600 >> 7 leaves 4.
  const std::pair<std::int64_t, Written> cases[] = {
      {0, {0}},
      {-1, {1}},
      {1, {2}},
      {-2, {3}},
      {63, {0x7E}},
      {-64, {0x7F}},
      {64, {0x80, 1}},
      {300, {0xD8, 4}},
      {-300, {0xD7, 4}},
      {65535, {0xFE, 0xFF, 7}},
      {2147483647, {0xFE, 0xFF, 0xFF, 0xFF, 0x0F}},
      {-2147483648, {0xFF, 0xFF, 0xFF, 0xFF, 0x0F}},
      {Limits::max(), {0xFE, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 1}},
      {Limits::min(), {0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 1}},
  };
  for (const auto& [value, bytes] : cases) {
    EXPECT_EQ(written([&, number = value](ByteData& data) { data.writeVarInt64(number); }), bytes) << value;
    ByteData reader(copyBytes(bytes));
    EXPECT_EQ(reader.readVarInt64(), value);
    EXPECT_TRUE(reader.valid && reader.pos == reader.len) << value;
  }
  // 65535 is cut to 16 bits first, which makes it -1 and so the single byte 1.
  EXPECT_EQ(written([](ByteData& data) { data.writeVarInt16(65535); }), Written{1});
}

TEST(ByteData, AcceptsLongFormsOfVariableIntegers) {
  ByteData twoBytes(makeBytes({0x80, 0}));
  EXPECT_EQ(twoBytes.readVarInt64(), 0);
  EXPECT_EQ(twoBytes.pos, 2);

  // The eleventh group starts again after 70 modulo 64 bits.
  ByteData eleven(makeBytes({0x80, 0x80, 0x80, 0x80, 0x80, 0x80, 0x80, 0x80, 0x80, 0x80, 1}));
  // The 1 lands on bit 70 - 64 = 6, giving 64, and undoing the sign step halves it to 32.
  EXPECT_EQ(eleven.readVarInt64(), 32);
  EXPECT_TRUE(eleven.valid);
}

TEST(ByteData, AReadThatDoesNotFitStaysAndAllLaterOnesGiveNothing) {
  struct Case {
    const char* name;
    void (*read)(ByteData&);
    std::int32_t endsAt;
  };
  // INT32_MAX would overflow if added to the position in 32 bits. The cut off integer moves on to
  // 3, the last byte inside len, while the fixed sizes stay at 1.
  const Case cases[] = {
      {"int32", [](ByteData& data) { EXPECT_EQ(data.readInt32(), 0); }, 1},
      {"double", [](ByteData& data) { EXPECT_EQ(data.readDouble(), 0); }, 1},
      {"text", [](ByteData& data) { EXPECT_EQ(data.readString(4), ""); }, 1},
      {"huge", [](ByteData& data) { EXPECT_EQ(data.readString(INT32_MAX), ""); }, 1},
      {"negative", [](ByteData& data) { EXPECT_TRUE(data.readByteArray(-1)->empty()); }, 1},
      {"cut off integer", [](ByteData& data) { EXPECT_EQ(data.readVarInt64(), 0); }, 3},
  };
  for (const Case& one : cases) {
    ByteData data(makeBytes({9, 0x81, 0x82, 0x83, 4, 5, 6, 7, 8, 9}));
    // Three bytes are left to read, though the storage holds more: len is the limit, not the size
    // of the array.
    data.len = 4;
    data.pos = 1;
    one.read(data);
    EXPECT_FALSE(data.valid) << one.name;
    EXPECT_EQ(data.pos, one.endsAt) << one.name;
    // Bytes are still left before len, but a failed reader neither returns them nor moves.
    EXPECT_EQ(data.readInt8(), 0) << one.name;
    EXPECT_EQ(data.pos, one.endsAt) << one.name;
  }
  // Reading zero bytes succeeds even without data; an integer needs at least one byte.
  ByteData nothing;
  EXPECT_EQ(nothing.readString(0), "");
  EXPECT_TRUE(nothing.readByteArray(0)->empty());
  EXPECT_TRUE(nothing.valid);
  EXPECT_EQ(nothing.readVarInt64(), 0);
  EXPECT_FALSE(nothing.valid);
}

TEST(ByteData, TextIsUtf16LittleEndian) {
  const std::string text = "aé€😀";
  const Written bytes = {'a', 0, 0xE9, 0, 0xAC, 0x20, 0x3D, 0xD8, 0, 0xDE};
  EXPECT_EQ(written([&](ByteData& data) { data.writeString(text); }), bytes);
  // The length counts bytes and not characters: three times 2, and 4 for the pair.
  EXPECT_EQ(ByteData(copyBytes(bytes)).readString(10), text);
  // Half a pair and an odd byte are replaced; the rest stays readable.
  ByteData broken(makeBytes({0x3D, 0xD8, 'b', 0, 0, 0xDE, 'c'}));
  EXPECT_EQ(broken.readString(7), "\uFFFDb\uFFFD\uFFFD");
  EXPECT_TRUE(broken.valid);
}

TEST(ByteData, ARecordsLengthIsPatchedIn) {
  ByteData data = ByteData::writer(2);
  data.writeInt8(9);
  // Remembers where the length goes, here 1. The zero written next holds its four bytes until the
  // end is known; the patched value is 7 - 1 = 6, which includes those four bytes.
  data.pos = data.m_data->count;
  data.writeInt32(0);
  data.writeInt16(7);
  data.writeInt32Override(data.m_data->count - data.pos, data.pos);
  EXPECT_EQ(*data.m_data->ToArray(), (Written{9, 0, 0, 0, 6, 0, 7}));
}

TEST(ByteArray, GrowsAndReturnsToItsFirstStorage) {
  ByteArray empty(0);
  empty.Add(1);
  EXPECT_EQ(empty.capacity(), 4);

  ByteArray buffer(8);
  buffer.AddBytes(1, 5);
  // Takes ten bytes from offset 1, leaving out the 9 at either end. With the five already there 15
  // are needed, and the capacity becomes twice that, where doubling 8 would give 16.
  buffer.AddRange(Written{9, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 9}, 1, 10);
  EXPECT_EQ(buffer.capacity(), 30);
  EXPECT_EQ(*buffer.ToArray(), (Written{1, 1, 1, 1, 1, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10}));
  buffer.Clear();
  EXPECT_EQ(buffer.count, 0);
  EXPECT_EQ(buffer.capacity(), 8);

  buffer.AddBytes(7, 7);
  // Seven of eight places are used, so the result is a trimmed copy. Once the storage is exactly
  // full it is handed out itself, unless a copy is asked for with true.
  EXPECT_NE(buffer.ToArray(), buffer.arr);
  buffer.Add(8);
  EXPECT_EQ(buffer.ToArray(), buffer.arr);
  EXPECT_NE(buffer.ToArray(true), buffer.arr);
}

namespace {

enum class Weather : std::uint8_t { Sun, Rain = 200 };

struct Stop {
  std::int16_t place = 0;
  Weather weather{};
  // One list of fields serves writing and reading, so their order here is the order of the bytes.
  void format(auto& io) { io(place, weather); }
  bool operator==(const Stop&) const = default;
};

struct Visit {
  std::uint8_t character = 0;
  bool paid = false;
  engine::Vector3 position;
  std::array<std::int8_t, 2> slots{};
  std::int32_t steps = 0;
  std::string name;
  Bytes picture;
  std::vector<Stop> stops;

  void format(auto& io) {
    // A single byte in memory, but four in the record: 200 is written as 0, 0, 0, 200.
    io.int32(character);
    io(paid, position, slots);
    io.varInt(steps);
    io.text16(name);
    io.bytes32(picture);
    io.list8(stops);
  }
};

}  // namespace

TEST(ByteFormat, OneListReadsWhatItWrites) {
  // The lengths differ in width: two bytes for the name, counting bytes and not characters, four
  // for the picture and one for the stops.
  const Visit visit{200, true, {1, 0, -2}, {-1, 2}, 300, "é", makeBytes({5, 6}), {{1, Weather::Rain}, {-2, {}}}};
  const Written expected = {0,
      0,
      0,
      200,
      1,
      0x3F,
      0x80,
      0,
      0,
      0,
      0,
      0,
      0,
      0xC0,
      0,
      0,
      0,
      0xFF,
      2,
      0xD8,
      4,
      0,
      2,
      0xE9,
      0,
      0,
      0,
      0,
      2,
      5,
      6,
      2,
      0,
      1,
      200,
      0xFF,
      0xFE,
      0};
  EXPECT_EQ(written([&](ByteData& data) { writeRecord(data, visit); }), expected);

  ByteData data(copyBytes(expected));
  const auto read = readRecord<Visit>(data);
  EXPECT_TRUE(data.valid && data.pos == data.len);
  // Compared by writing the record again, since Visit has no comparison of its own.
  EXPECT_EQ(written([&](ByteData& again) { writeRecord(again, read); }), expected);

  // Tries every shorter length. Even when the first stop is complete, a cut list must come back
  // empty and not in part.
  for (std::size_t length = 0; length < expected.size(); ++length) {
    ByteData cut(copyBytes(std::span(expected).first(length)));
    EXPECT_TRUE(readRecord<Visit>(cut).stops.empty());
    EXPECT_FALSE(cut.valid) << length;
  }
  Written negativeCount = expected;
  // Byte 31 is the number of stops; 0x80 is -128 as a signed byte and must be refused.
  negativeCount[31] = 0x80;
  ByteData refused(copyBytes(negativeCount));
  readRecord<Visit>(refused);
  EXPECT_FALSE(refused.valid);
}
