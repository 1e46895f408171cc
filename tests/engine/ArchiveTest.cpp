/*
 * Packs small sets of files into archives and checks loading, sharing, closing, unloading and the
 * refusal of damaged files. TestContent supplies the folder and packs the files, TestWorld runs on
 * its settings, and Archive turns entries into assets that may refer to each other in circles.
 * Racer counts its living objects, which shows whether such a circle was really freed. Background
 * loads need a frame to end, so those tests call world.frames() before they look at a result.
 */
#include "engine/content/Archive.hpp"

#include "tests/support/TestContent.hpp"
#include "tests/support/TestWorld.hpp"

#include "engine/base/Registration.hpp"
#include "engine/content/Template.hpp"
#include "engine/content/TextAsset.hpp"
#include "engine/content/UnusedAssets.hpp"
#include "engine/scene/Behaviour.hpp"
#include "engine/scene/Transform.hpp"

#include <gtest/gtest.h>
#include <openssl/sha.h>

#include <algorithm>
#include <cstring>
#include <fstream>

using engine::Archive;
using engine::Asset;
using engine::TextAsset;

namespace {

class Racer : public engine::ConfigAsset {
public:
  struct Lap {
    std::int32_t seconds = 0;
    FIELDS(seconds)
  };
  // Shared by the whole program, so tests compare it with a value taken earlier and not with a
  // fixed number.
  static inline int alive = 0;
  Racer() { ++alive; }
  ~Racer() override { --alive; }

  float speed = 5;
  std::vector<Lap> laps;
  Asset<TextAsset> story;
  Asset<Racer> rival;
  FIELDS(speed, laps, story, rival)
};
ASSET(Racer, engine::ConfigAsset);

struct Thrower : engine::Behaviour {
  // Names another template by path in the content. It does not keep its target alive by itself:
  // once the target is unloaded, it tests as false.
  engine::Ref<engine::Transform> thrown;
  FIELDS(thrown)
};
COMPONENT(Thrower, engine::Behaviour);

// Anna and Bert are rivals of each other, which makes a circle. A lap is written as a list of its
// fields, so [61] means seconds = 61. The story is named in other capitals than its file, and
// Broken has no value after "speed".
const TestContent::Files racers = {
    {"Racers/Anna.asset", R"({"type": "Racer", "speed": 7.5, "laps": [[61], [60]],
        "story": "texts/ANNA.txt", "rival": "Racers/Bert.asset"})"},
    {"Racers/Bert.asset", R"({"type": "Racer", "rival": "Racers/Anna.asset"})"},
    {"Racers/Broken.asset", R"({"type": "Racer", "speed": })"},
    {"Texts/Anna.txt", std::string(5000, 'a')},
    {"Texts/Empty.txt", ""},
};

}  // namespace

TEST(Archive, TheSamePathGivesTheSameLiveObject) {
  const TestContent content;
  const TestWorld world(content.settings());
  const auto archive = Archive::open(content.pack("resources", racers, "Assets/Game/"));
  ASSERT_TRUE(archive);
  // Names are kept in small letters, with the folder given to pack() in front.
  EXPECT_EQ(archive->names(),
      (std::vector<std::string>{"assets/game/racers/anna.asset",
          "assets/game/racers/bert.asset",
          "assets/game/racers/broken.asset",
          "assets/game/texts/anna.txt",
          "assets/game/texts/empty.txt"}));

  const auto anna = archive->load<Racer>("Assets/Game/RACERS/anna.asset");
  ASSERT_TRUE(anna);
  EXPECT_EQ(anna->name(), "anna");
  EXPECT_EQ(anna->speed, 7.5f);
  EXPECT_EQ(anna->laps.at(1).seconds, 60);
  EXPECT_EQ(anna->story->text, std::string(5000, 'a'));
  // The circle closes on the same object: Bert's rival is the Anna being loaded, not a second one.
  EXPECT_EQ(anna->rival->rival, anna);

  anna->speed = 9;
  // Found without the folder in front and through the base class, it is still the object whose
  // speed was just changed.
  EXPECT_EQ(archive->load<engine::ConfigAsset>("racers/anna.asset"), anna);
  EXPECT_EQ(archive->load<TextAsset>("texts/empty.txt")->text, "");
  // A wrong class, unreadable content and a path that leads out of the folder each give null and
  // do not throw.
  EXPECT_FALSE(archive->load<TextAsset>("racers/anna.asset"));
  EXPECT_FALSE(archive->load<Racer>("racers/broken.asset"));
  EXPECT_FALSE(archive->load<Racer>("../racers/anna.asset"));
}

TEST(ThreadsArchive, BackgroundLoadsEndInALaterFrame) {
  // Two files share the path without its ending, so the load of "texts/rules" further down has to
  // choose by the class asked for.
  const TestContent content({{"Texts/Rules.txt", "run"}, {"Texts/Rules.asset", R"({"type": "Racer"})"}});
  TestWorld world(content.settings());
  auto opening = Archive::openAsync(content.pack("resources", racers));
  EXPECT_FALSE(opening.done());
  world.frames();
  ASSERT_TRUE(opening.archive());
  auto archive = opening.archive();
  // Lets go of the finished opening, so that clearing archive further down can close the archive.
  opening = {};

  const auto anna = archive->loadAsync("racers/anna.asset", engine::classInfo<Racer>());
  const auto none = archive->loadAsync("racers/nobody.asset", engine::classInfo<Racer>());
  const auto broken = archive->loadAsync("racers/broken.asset", engine::classInfo<Racer>());
  const auto rules = engine::Builtin::loadAsync("texts/rules", engine::classInfo<TextAsset>());
  const auto outside = engine::Builtin::loadAsync("../texts/rules", engine::classInfo<TextAsset>());
  for (const auto* load : {&anna, &none, &broken, &rules, &outside}) EXPECT_FALSE(load->done());
  // A direct load overtakes the background load of the same path. Both must end with one object.
  const auto now = archive->load<Racer>("racers/anna.asset");
  world.frames();
  // A load that fails also counts as done, so done() alone does not promise an asset.
  for (const auto* load : {&anna, &none, &broken, &rules, &outside}) EXPECT_TRUE(load->done());
  EXPECT_EQ(anna.asset(), now);
  EXPECT_FALSE(none.asset());
  EXPECT_FALSE(broken.asset());
  EXPECT_EQ(engine::assetCast<TextAsset>(rules.asset())->text, "run");
  EXPECT_FALSE(outside.asset());

  const auto late = archive->loadAsync("racers/bert.asset", engine::classInfo<Racer>());
  // Closes the archive while a load is still under way. That load ends in the next frame without
  // an asset, so a waiting caller does not wait for good.
  archive = nullptr;
  world.frames();
  EXPECT_TRUE(late.done());
  EXPECT_FALSE(late.asset());
  now->rival = nullptr;  // a circle that outlived its archive is its holder's to open
}

TEST(Archive, ClosingItLeavesOnlyWhatSomebodyHolds) {
  const TestContent content;
  const TestWorld world(content.settings());
  auto archive = Archive::open(content.pack("resources",
      {{"round.asset", R"({"type": "Racer", "rival": "about.asset"})"},
          {"about.asset", R"({"type": "Racer", "rival": "round.asset"})"},
          {"held.asset", R"({"type": "Racer", "rival": "friend.asset"})"},
          {"friend.asset", R"({"type": "Racer", "rival": "held.asset"})"}}));
  const int before = Racer::alive;
  auto held = archive->load<Racer>("held.asset");
  // The result is dropped at once, but the archive keeps both round and about alive. With held and
  // friend that makes four.
  archive->load<Racer>("round.asset");
  EXPECT_EQ(Racer::alive, before + 4);
  archive = nullptr;
  // Round and about go although they hold each other. Held and friend stay, because the variable
  // held reaches them from outside.
  EXPECT_EQ(Racer::alive, before + 2);
  EXPECT_EQ(held->rival->name(), "friend");
  // Opens the circle by hand, since no archive is left to do it.
  held->rival = nullptr;
}

TEST(Archive, DamageIsRefused) {
  const TestContent content;
  const auto file = content.pack("resources", racers);
  const auto whole = *engine::readFile(file);
  // Writes the bytes to the file, then opens it and reads each entry. Only std::runtime_error
  // counts as a refusal: another exception, such as std::bad_alloc after a huge count, would fail
  // the test.
  const auto opens = [&](const std::vector<std::uint8_t>& bytes) {
    // The stream is a temporary, so the file is written out and closed at the end of this
    // statement, before it is opened for reading.
    std::ofstream(file, std::ios::binary).write(reinterpret_cast<const char*>(bytes.data()), std::ssize(bytes));
    try {
      const engine::ArchiveFile archive(file);
      for (const auto& entry : archive.entries()) (void)archive.read(entry);
      return true;
    } catch (const std::runtime_error&) {
      return false;
    }
  };
  // The whole file must open first, or the refusals below would prove nothing.
  ASSERT_TRUE(opens(whole));
  for (std::size_t i = 0; i < whole.size(); i += 7) {
    auto wrong = whole;
    // Turns one bit over. The second check cuts the file off after i bytes, beginning with an
    // empty file.
    wrong[i] ^= 0x10;
    EXPECT_FALSE(opens(wrong)) << i;
    EXPECT_FALSE(opens({whole.begin(), whole.begin() + static_cast<std::ptrdiff_t>(i)})) << i;
  }

  // Whoever can write a file can also write its hash: a wrong table must still read nothing that isn't there.
  constexpr std::size_t tableSize = 12, hash = 16, header = 32;
  // Sets one byte after another to 0xFF and then makes the hash fit again, so that reading gets
  // past the hash to the changed value. Whether the file opens is left open, as some changes may
  // do no harm.
  for (std::size_t i = header; i < whole.size(); ++i) {
    auto hostile = whole;
    hostile[i] = 0xFF;
    // The hash covers the four bytes from 12 to 15 and everything from 32 on. It leaves out its
    // own place, 16 to 31, which holds the first 16 bytes of the SHA-256 digest.
    std::vector<std::uint8_t> hashed(hostile.begin() + tableSize, hostile.begin() + hash);
    hashed.insert(hashed.end(), hostile.begin() + header, hostile.end());
    std::uint8_t digest[SHA256_DIGEST_LENGTH];
    SHA256(hashed.data(), hashed.size(), digest);
    std::memcpy(&hostile[hash], digest, header - hash);
    (void)opens(hostile);
  }

  const engine::ContentHash other{1};
  // The file is whole but not the one expected. Unlike ArchiveFile, Archive::open answers with
  // null.
  EXPECT_FALSE(Archive::open(content.pack("resources", racers), &other));
  EXPECT_FALSE(Archive::open(content.folder / "missing"));
}

TEST(Asset, AClonesListsAreItsOwn) {
  const auto original = engine::createAsset<Racer>();
  original->setName("Anna");
  original->laps = {{61}};
  original->story = engine::createAsset<TextAsset>();
  const auto copy = engine::clone(original);
  // The list is copied, so this leaves the original at 61. The story is shared: both racers refer
  // to the same asset.
  copy->laps[0].seconds = 1;
  EXPECT_EQ(original->laps[0].seconds, 61);
  EXPECT_EQ(copy->story, original->story);
  EXPECT_EQ(copy->name(), "Anna");
}

TEST(Archive, UnloadsWhatNobodyUses) {
  using engine::Unloading;
  const TestContent content;
  TestWorld world(content.settings());
  const auto archive = Archive::open(content.pack("resources", racers));
  auto bert = archive->load<Racer>("racers/bert.asset");
  bert->rival->speed = 9;
  // Nothing goes, since bert holds Anna through rival, and she holds her story.
  EXPECT_EQ(engine::unloadUnusedAssets(Unloading::All), 0u);
  EXPECT_EQ(bert->rival->story->text.size(), 5000u) << "what is held stays whole";

  bert = nullptr;
  // The speed of 9 shows that she was still in memory and not read again.
  EXPECT_EQ(archive->load<Racer>("racers/anna.asset")->speed, 9);
  EXPECT_EQ(engine::unloadUnusedAssets(Unloading::Stale), 0u) << "she was just asked for";
  const int before = Racer::alive;
  // The load above spared them for one pass only. The three are Anna, Bert and the text, of which
  // two count in Racer::alive.
  EXPECT_EQ(engine::unloadUnusedAssets(Unloading::Stale), 3u);
  EXPECT_EQ(Racer::alive, before - 2) << "although they hold each other";

  const auto again = archive->loadAsync("racers/anna.asset", engine::classInfo<Racer>());
  world.frames();
  // Read anew from the archive, so the changed speed is gone.
  EXPECT_EQ(engine::assetCast<Racer>(again.asset())->speed, 7.5f);
}

TEST(Archive, KeepsATemplateThatAFieldInTheSceneRefersTo) {
  const TestContent content;
  TestWorld world(content.settings());
  const auto archive = Archive::open(content.pack("resources",
      {{"gun.template", R"({"components": [{"type": "Thrower", "thrown": "shell.template"}]})"},
          {"shell.template", R"({"components": [{"type": "Thrower", "thrown": "spark.template"}]})"},
          {"spark.template", "{}"}}));
  const auto gun = engine::instantiate(archive->load<engine::Template>("gun.template")->root());
  // Only the gun's template goes. The copy in the scene refers to the shell, and the shell to the
  // spark, so both stay.
  EXPECT_EQ(engine::unloadUnusedAssets(engine::Unloading::All), 1u) << "a copy does not need its template";
  const auto shell = gun->getComponent<Thrower>()->thrown;
  ASSERT_TRUE(shell);
  EXPECT_TRUE(shell->getComponent<Thrower>()->thrown);

  engine::destroyNow(gun);
  // Without the gun nothing in the scene leads to shell and spark. The local variable shell does
  // not hold them and turns null.
  EXPECT_EQ(engine::unloadUnusedAssets(engine::Unloading::All), 2u);
  EXPECT_FALSE(shell);
}
