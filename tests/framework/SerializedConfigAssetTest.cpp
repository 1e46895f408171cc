/*
 * Checks how a config asset reads copies of itself from JSON or binary data and writes itself as
 * JSON. TestPrices takes the JSON path through its named fields, while TestSeeds declares a binary
 * form and reads the bytes itself. Each copy is a fresh asset, so a value that was not read still
 * shows its default.
 */
#include "game/framework/config/SerializedConfigAsset.hpp"

#include "engine/base/Registration.hpp"
#include "game/util/bytes/ByteData.hpp"

#include <gtest/gtest.h>

class TestPrices : public SerializedConfigAsset {
public:
  std::int32_t revive = 5;
  std::vector<float> discounts = {0.5f};
  bool prepared = false;
  FIELDS(revive, discounts)

protected:
  // Leaves a mark by which the tests can tell that this hook ran.
  void PostDeserialize() override { prepared = true; }
};
ASSET(TestPrices, SerializedConfigAsset);

// Its copies are binary.
class TestSeeds : public SerializedConfigAsset {
public:
  std::int32_t seed = 0;
  std::int16_t SerializedVersion() const override { return 3; }
  std::int16_t BinarySerializeSinceVersion() const override { return 3; }

protected:
  void DeserializeBinaryImpl(ByteData& data, std::int32_t) override {
    seed = data.readInt32();
    // Hands the reader's position and validity back through the base's fields. An int32 needs four
    // bytes, so the two-byte copy in the last test is refused.
    m_len = data.pos;
    m_valid = data.valid;
  }
};
ASSET(TestSeeds, SerializedConfigAsset);

namespace {

Bytes bytesOf(std::string_view text) {
  return copyBytes({reinterpret_cast<const std::uint8_t*>(text.data()), text.size()});
}

TEST(SerializedConfigAssetTest, ReadsCopiesOfTheServer) {
  struct Case {
    std::string_view what;
    std::int32_t version;
    std::string_view json;
    bool accepted;
    std::int32_t revive;
    std::int32_t changed;
  };
  // 65'537 is 0x10001, whose low 16 bits are 1, so it is read like version 1. Refused copies must
  // keep the default revive of 5.
  const Case cases[] = {
      {"named fields", 1, R"({"Changed":4,"revive":9,"discounts":[0.1,0.2],"unknown":[{}]})", true, 9, 4},
      {"nothing named", 1, "{}", true, 5, 0},
      {"only the low 16 bits count", 65'537, R"({"revive":9})", true, 9, 0},
      {"another format", 2, R"({"revive":9})", false, 5, 0},
      {"no JSON", 1, "revive: 9", false, 5, 0},
      {"empty", 1, "", false, 5, 0},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.what);
    const engine::Asset<TestPrices> copy = engine::createAsset<TestPrices>();
    EXPECT_EQ(copy->Deserialize(c.version, bytesOf(c.json)), c.accepted);
    EXPECT_EQ(copy->revive, c.revive);
    EXPECT_EQ(copy->Changed, c.changed);
    EXPECT_TRUE(copy->RuntimeVersion);
    // The hook runs even when the text is no JSON or empty; just the copy with another format
    // version is turned away before it.
    EXPECT_EQ(copy->prepared, c.version != 2);
  }
}

TEST(SerializedConfigAssetTest, ReadsBackWhatItWrites) {
  const engine::Asset<TestPrices> shipped = engine::createAsset<TestPrices>();
  // Changed is not among the FIELDS of TestPrices, yet it has to survive the round trip too.
  shipped->Changed = 7;
  shipped->discounts = {0.1f, 0.25f};
  for (const bool pretty : {false, true}) {
    const engine::Asset<TestPrices> copy = engine::createAsset<TestPrices>();
    ASSERT_TRUE(copy->Deserialize(1, bytesOf(shipped->SerializeJson(pretty))));
    EXPECT_EQ(copy->Changed, 7);
    // Compares floats exactly, so the JSON must carry enough digits to give back the same 0.1f.
    EXPECT_EQ(copy->discounts, shipped->discounts);
  }
}

TEST(SerializedConfigAssetTest, ReadsBinaryCopies) {
  const engine::Asset<TestSeeds> copy = engine::createAsset<TestSeeds>();
  EXPECT_TRUE(copy->Deserialize(3, makeBytes({0, 0, 1, 2})));
  // The bytes are read with the highest first: 1 * 256 + 2 = 258.
  EXPECT_EQ(copy->seed, 258);
  EXPECT_FALSE(copy->Deserialize(3, makeBytes({0, 1})));
  EXPECT_FALSE(engine::createAsset<TestPrices>()->DeserializeBinary(makeBytes({0, 1}))) << "has no binary form";
}

}  // namespace
