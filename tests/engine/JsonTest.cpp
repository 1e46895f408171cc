/*
 * Checks that records survive a trip through JSON text and through the binary form, and what the
 * readers refuse. The FIELDS lists name the members that take part; awkward() fills a record with
 * values that are easily lost on the way. The structs have no equality of their own, so whole
 * records are compared by their JSON, and single members again where equal text could hide a loss.
 */
#include "engine/base/Json.hpp"

#include "engine/base/Binary.hpp"
#include "engine/base/Curve.hpp"
#include "engine/base/Math.hpp"
#include "engine/graphics/Color32.hpp"

#include <gtest/gtest.h>

#include <array>
#include <limits>

namespace {

using engine::fromJson;
using engine::toJson;

// The gaps make values differ from positions: Ice is -1 and Grass is 6, so counting the names
// would give wrong numbers.
ENUM(Surface, std::int8_t, None = -2, Ice, Sand = 5, Grass)

struct Base {
  std::string playerPrefsKey;
  FIELDS(playerPrefsKey)
};

struct Part {
  // Not zero, so that a freshly made element can be told from a zeroed one.
  std::int32_t count = 7;
  std::string name;
  FIELDS(count, name)
};

struct Everything : Base {
  bool flag = false;
  std::int8_t small = 0;
  std::int64_t low = 0;
  std::uint64_t high = 0;
  float number = 0;
  double exact = 0;
  std::string text;
  Surface surface = Surface::None;
  std::vector<Part> parts;
  std::array<std::uint8_t, 3> bytes{};
  engine::Color color;
  engine::Color32 paint;
  engine::Vector3 place;
  engine::Curve curve;
  std::vector<std::vector<std::int32_t>> rows;
  FIELDS_AFTER(
      Base, flag, small, low, high, number, exact, text, surface, parts, bytes, color, paint, place, curve, rows)
};

Everything awkward() {
  Everything record;
  record.playerPrefsKey = "key \"1\"\\";
  record.flag = true;
  record.small = -128;
  record.low = std::numeric_limits<std::int64_t>::min();
  record.high = std::numeric_limits<std::uint64_t>::max();
  record.number = 0.1f;
  record.exact = 0.1;
  // The length is needed because a plain literal would end at the nul. It counts UTF-8 bytes: ü
  // takes 2, 漢 3 and 😀 4, which makes 35.
  record.text = std::string("tab\t, nul \0, ü 漢 😀, </script>", 35);
  record.surface = Surface::Grass;
  record.parts = {{1, "a"}, {2, ""}};
  record.bytes = {0, 128, 255};
  record.color = {0.2f, 0.4f, 0.6f, 0};
  // A zero with a sign, the smallest float above zero and the largest finite one.
  record.place = {-0.0f, 1e-45f, 3.4028235e38f};
  record.curve.keys = {{0, 0, 1, 1}, {0.3f, -1e-7f, 0, 0}};
  record.rows = {{}, {1, 2}, {-3}};
  return record;
}

struct Plain {
  Base base;
  // This is 2^53 + 1, the first whole number a double cannot hold; read through a double it would
  // end in 992.
  std::int64_t id = 9007199254740993;
  float half = 0.5f;
  float whole = 10;
  Surface surface = Surface::Ice;
  std::vector<Part> parts{Part{}};
  std::vector<std::int32_t> none;
  FIELDS(base, id, half, whole, surface, parts, none)
};

}  // namespace

TEST(Json, WritesMembersInOrderWithoutBlanks) {
  EXPECT_EQ(toJson(Plain()),
      R"({"base":{"playerPrefsKey":""},"id":9007199254740993,"half":0.5,"whole":10,"surface":-1,)"
      R"("parts":[{"count":7,"name":""}],"none":[]})");
}

TEST(Json, AwkwardValuesComeBackTheSame) {
  const Everything before = awkward();
  for (const bool pretty : {false, true}) {
    Everything after;
    // Three old elements against two new ones: reading has to shorten the list as well as replace
    // what is in it.
    after.parts = {{9, "stays nowhere"}, {9, ""}, {9, ""}};
    fromJson(toJson(before, pretty), after);
    EXPECT_EQ(toJson(after), toJson(before));
    EXPECT_EQ(after.text, before.text);
    EXPECT_EQ(after.high, before.high);
    EXPECT_EQ(after.low, before.low);
    // Negative zero equals zero, so comparing the values would not show a lost sign.
    EXPECT_TRUE(std::signbit(after.place.x));
    EXPECT_EQ(after.place, before.place);
  }
  // JSON has no numbers for these, so writer and reader must agree on a form for them. NaN differs
  // even from itself, hence isnan.
  for (const float value : {std::numeric_limits<float>::infinity(), -std::numeric_limits<float>::infinity()}) {
    engine::Vector2 there(value, std::numeric_limits<float>::quiet_NaN()), back;
    fromJson(toJson(there), back);
    EXPECT_EQ(back.x, value);
    EXPECT_TRUE(std::isnan(back.y));
  }
}

TEST(Json, ReadingOverwritesOnlyWhatIsNamed) {
  // Starts out filled, so that members the text leaves out, such as low and flag, can be seen to
  // keep their values.
  Everything record = awkward();
  fromJson(
      R"({"unknown": {"deep": [1, {"x": null}]}, "small": 3, "surface": "Sand", "parts": [{"name": "\ud83d\ude00"}],
      "color": "#ff000080", "paint": "#010203", "place": [1, 2], "curve": [[0, 1], [2, 3]], "rows": null, "number": 10.5e999})",
      record);
  EXPECT_EQ(record.small, 3);
  EXPECT_EQ(record.surface, Surface::Sand);
  ASSERT_EQ(record.parts.size(), 1u);
  EXPECT_EQ(record.parts[0].count, 7);  // a fresh element, not the old one
  EXPECT_EQ(record.parts[0].name, "😀");
  EXPECT_EQ(record.color, engine::Color(1, 0, 0, 128 / 255.0f));
  EXPECT_EQ(record.paint, engine::Color32(1, 2, 3));
  // Two numbers for three coordinates: z keeps what awkward() put there.
  EXPECT_EQ(record.place, engine::Vector3(1, 2, 3.4028235e38f));
  ASSERT_EQ(record.curve.keys.size(), 2u);
  EXPECT_EQ(record.curve.keys[1].value, 3);
  EXPECT_TRUE(record.rows.empty());
  EXPECT_EQ(record.number, std::numeric_limits<float>::infinity());
  EXPECT_EQ(record.low, std::numeric_limits<std::int64_t>::min());
  EXPECT_TRUE(record.flag);
}

TEST(Json, BadTextIsAnErrorWithItsLine) {
  // Nesting this deep must end in an error before it uses up the stack.
  const std::string deep(100000, '[');
  // Among these, 300 does not fit an int8, -1 does not fit an unsigned member, and four numbers do
  // not fit an array of three.
  for (const std::string& text : {std::string(),
           std::string("{"),
           std::string("{\"small\": 1,}"),
           std::string("[1]x"),
           std::string("{\"small\": 300}"),
           std::string("{\"high\": -1}"),
           std::string("{\"small\": 1.5}"),
           std::string("{\"surface\": \"Lava\"}"),
           std::string("{\"text\": 5}"),
           std::string("{\"text\": \"a\nb\"}"),
           std::string("{\"small\": 01}"),
           std::string("{\"parts\": {}}"),
           std::string("{\"bytes\": [1,2,3,4]}"),
           std::string("{\"text\": \"\\u12\"}"),
           std::string("{} {}"),
           "{\"rows\": " + deep,
           deep}) {
    Everything record;
    EXPECT_THROW(fromJson(text, record), engine::JsonError) << text.substr(0, 50);
  }
  Everything record;
  try {
    fromJson("{\n\"flag\": true,\n\"small\": \"x\"}", record);
    FAIL();
  } catch (const engine::JsonError& error) {
    EXPECT_STREQ(error.what(), "line 3: \"small\": a whole number is expected");
  }
}

TEST(Binary, ComesBackTheSameAndRefusesDamage) {
  const auto& info = engine::recordInfo<Everything>();
  const Everything before = awkward();
  const auto bytes = engine::writeBinary(&before, info);
  Everything after;
  engine::readBinary(bytes, &after, info);
  EXPECT_EQ(toJson(after), toJson(before));

  // Every shorter piece, the empty one included, must be refused rather than read as a partial
  // record.
  for (std::size_t size = 0; size < bytes.size(); ++size) {
    Everything cut;
    EXPECT_THROW(engine::readBinary(std::span(bytes).first(size), &cut, info), std::runtime_error);
  }
  for (std::size_t i = 0; i < bytes.size(); ++i) {  // any wrong byte: an error or another value, never a crash
    auto wrong = bytes;
    wrong[i] = 0xFF;
    Everything read;
    // Only a runtime_error may come out. A bad_alloc from a damaged length, for instance, would
    // fail the test.
    try {
      engine::readBinary(wrong, &read, info);
    } catch (const std::runtime_error&) {}
  }
  // Undamaged bytes are refused as well when they are read as another type of record.
  Part other;
  EXPECT_THROW(engine::readBinary(bytes, &other, engine::recordInfo<Part>()), std::runtime_error);
}
