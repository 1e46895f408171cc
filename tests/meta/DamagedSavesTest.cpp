/*
 * Writes two saves in turn, damages the newer file with one flipped bit or a cut, and checks what
 * recovery makes of it. For each key the result must be the new text, the text of the save before,
 * or the new text with one character changed. Writing and each round of reading run in processes
 * of their own, so nothing kept in memory can hide a loss.
 */
#include "engine/app/Application.hpp"
#include "engine/base/Files.hpp"
#include "engine/content/Preferences.hpp"
#include "game/meta/saves/GadgetPlayerProgression.hpp"
#include "game/meta/saves/ResourcesPlayerProgress.hpp"
#include "game/meta/saves/SkinsPlayerProgress.hpp"
#include "game/meta/saves/VictoryRoadPlayerProgress.hpp"
#include "tests/support/GameWorld.hpp"

#include <random>

using engine::Preferences;

namespace {

using Texts = std::map<std::string, std::string, std::less<>>;

// The key comes from a default container of the type itself, so the text is stored where that type
// looks for it.
template <class Container, class Value> void add(Texts& texts, const Value& value) {
  texts.emplace(Container().KEY(), engine::toJson(value));
}

// Each entry depends on the number, so the two saves differ under every key: the gold is 4322 in
// the first and 4323 in the second.
Texts progress(int saves) {
  using namespace PlayerProgress;
  Texts texts;
  add<ResourcesPlayerProgress>(texts, ResourcesValue{{{"GOLD", 4321 + saves}, {"LIKE", 350 + saves}}});
  add<VictoryRoadPlayerProgress>(texts, VictoryRoadValue{70 + saves, 90 + saves});
  add<GadgetPlayerProgression>(texts, GadgetPlayerProgressionValue{"EQ_20001", {{"EQ_20001", 3 + saves, 12}}});
  add<SkinsPlayerProgress>(texts, SkinValue{SkinID::Mabbet, {{1, false}, {saves, true}}});
  return texts;
}

// The sizes are compared first, which lets both texts be walked together. Equal texts give false;
// "4323" and "4363" give true, because all after the first difference agrees.
bool differInOneLetter(std::string_view a, std::string_view b) {
  if (a.size() != b.size()) return false;
  const auto [inA, inB] = std::mismatch(a.begin(), a.end(), b.begin());
  return inA != a.end() && std::equal(inA + 1, a.end(), inB + 1);
}

// In a process of its own, without the rest of the game.
void run(const std::filesystem::path& folder, const std::function<void()>& use) {
  GameWorld::inAnotherProcess([&] {
    engine::ApplicationSettings settings;
    settings.dataFolder = folder;
    settings.bootScene.clear();
    const engine::Application application(settings);
    use();
  });
}

}  // namespace

// A value may be another one afterwards, but nothing is gone that the save before had.
TEST(DamagedSaves, AnyFlippedBitOrCutCostsAtMostTheLastSave) {
  const TestFolder folder;
  const Texts before = progress(1), last = progress(2);
  run(folder.path, [&] {
    // The order matters: the older save is flushed first, so that the second flush leaves it as
    // the previous file.
    for (const Texts& texts : {before, last}) {
      for (const auto& [key, text] : texts) Preferences::setText(key, text);
      ASSERT_TRUE(Preferences::flush());
    }
  });
  const auto file = folder.path / "preferences.json";
  const auto whole = *engine::readFile(file), previous = *engine::readFile(file.string() + ".previous");

  // The fixed seed yields the same damage on each run, so a failing round can be repeated.
  std::mt19937 random(7);
  for (int round = 0; round < 100 && !HasFailure(); ++round) {
    auto damaged = whole;
    const std::size_t place = random() % whole.size(), bit = random() % 8;
    // Rounds 0, 10, 20 and so on cut the file, the others flip a bit. The place is always below
    // the size, so a cut removes at least one byte and may leave none.
    if (round % 10 == 0)
      damaged.resize(place);
    else
      damaged[place] ^= static_cast<std::uint8_t>(1 << bit);
    // Both files are put back each time, so no round builds on what the recovery before it may
    // have written.
    engine::replaceFile(file, damaged);
    engine::replaceFile(file.string() + ".previous", previous);
    run(folder.path, [&] {
      PlayerProgress::recoverDamaged();
      for (const auto& [key, text] : last) {
        const std::string found = Preferences::getText(key);
        EXPECT_TRUE(found == text || found == before.at(key) || differInOneLetter(found, text))
            << key << " is " << found << " after bit " << bit << " of byte " << place;
      }
      EXPECT_FALSE(Preferences::takeLossNotice());
    });
  }
}
