/*
 * Checks how Loc turns tab-separated tables into texts, how lines from the server override them
 * and how labels follow the loaded language. Most cases use the small table below; one goes
 * through the shipped table. Loc is a single shared instance, so tests reset it where they need a
 * fresh one. loadLang picks the column, and loadLangOverrides must follow it for the overrides to
 * match that language.
 */
#include "game/ui/text/Loc.hpp"
#include "tests/support/ProgramFolder.hpp"

#include "engine/content/Archive.hpp"
#include "engine/content/TextAsset.hpp"
#include "engine/ui/Label.hpp"
#include "game/ui/text/LocalizationUIElement.hpp"
#include "game/ui/text/TextIds.hpp"
#include "tests/support/TestErrors.hpp"
#include "tests/support/TestWorld.hpp"

#include <gtest/gtest.h>

using ID = Loc::ID;

namespace {

// The first two lines name the languages, in English and natively. From the third on, line n holds
// id n - 3, so txt_chests is id 1. "\\n" is two characters here and becomes a line break in the
// text. The last line must stay without a line break, as an added one makes the table broken.
const std::string table =
    "id\tEnglish\tGerman\r\n"
    "id\tEnglish\tDeutsch\r\n"
    "loc_none\t\t\r\n"
    "txt_chests\tChests\tTruhen\r\n"
    "txt_open_for\tOpen\\nfor\tÖffnen\\nfür\r\n"
    "txt_free\tFree\tGratis";

ID id(int line) { return static_cast<ID>(line); }

}  // namespace

TEST(Loc, GivesTextsInTheLoadedLanguage) {
  // Without an instance the text is empty; with a table but no language loaded it is the id's
  // name.
  EXPECT_EQ(Loc::getString(id(1)), "");
  TestErrors errors;
  Loc& loc = Loc::instantiate(table);
  EXPECT_EQ(Loc::getString(id(1)), "txt_chests");

  loc.loadLang(loc.getLangId("English"));
  EXPECT_EQ(Loc::getString(id(2)), "Open\nfor");
  loc.loadLang(loc.getLangIDNative("Deutsch"));
  EXPECT_EQ(Loc::getString(ID::loc_none), "");
  EXPECT_EQ(Loc::getString(id(1)), "Truhen");
  EXPECT_EQ(Loc::getString(id(2)), "Öffnen\nfür");
  EXPECT_EQ(Loc::getString(id(3)), "Gratis");
  // An id past the last row gives its name and no error.
  EXPECT_EQ(Loc::getString(ID::txt_customize), "txt_customize");
  EXPECT_EQ(errors.take(), "");

  // Languages count from 1 and there are two, so 3 is refused and German stays loaded.
  loc.loadLang(3);
  EXPECT_EQ(errors.take(), "lang id not available 3\n");
  EXPECT_EQ(loc.loadedLang(), 2);
  EXPECT_TRUE(loc.setActiveLang("ENGLISH"));
  EXPECT_EQ(loc.getLangName(loc.loadedLang()) + loc.getLangName(0), "English?");
}

TEST(Loc, FollowsTheDevice) {
  engine::ApplicationSettings settings;
  settings.language = "de";
  const TestWorld world(settings);
  EXPECT_EQ(Loc::instantiate(table).getSystemLanguageId(), 2);
  Loc::instance.reset();
  // German is not offered here, so the first column is taken, French, even though English is
  // there.
  EXPECT_EQ(Loc::instantiate("\tFrench\tEnglish\n\tFrançais\tEnglish\n\t\t").getSystemLanguageId(), 1);
}

TEST(Loc, BrokenTablesGiveNames) {
  TestErrors errors;
  for (const std::string& broken : {table + "\n", table + "\nkey\tonly English"}) {
    Loc::instance.reset();
    Loc::instantiate(broken).loadLang(2);
    EXPECT_EQ(errors.take(), "translation file is broken\n");
    // One bad row spoils the whole table: this text falls back to its name although its own row is
    // intact.
    EXPECT_EQ(Loc::getString(id(1)), "txt_chests");
  }
}

TEST(Loc, TextsOfTheServerComeFirst) {
  TestErrors errors;
  Loc::instance.reset();
  Loc& loc = Loc::instantiate(table);
  loc.loadLang(1);
  const auto replace = [&](const std::string& text) {
    loc.setLangOverridesText(text);
    loc.loadLangOverrides();
    return Loc::getString(id(1)) + " " + Loc::getString(id(3));
  };

  // The later of two lines for one id wins, and spaces around the number are ignored.
  EXPECT_EQ(replace("3\tOld\tAlt\n 3 \tGift\\n!\tGeschenk\n"), "Chests Gift\n!");
  // Another text in the same run is read by its own lines, and so is another language.
  EXPECT_EQ(replace("1\tBoxes\tKisten"), "Boxes Free");
  loc.loadLang(2);
  loc.loadLangOverrides();
  EXPECT_EQ(Loc::getString(id(1)), "Kisten");
  EXPECT_EQ(replace(""), "Truhen Gratis");
  EXPECT_EQ(errors.take(), "");

  // What was read before the fault stays, but for a line without a text in this language.
  EXPECT_EQ(replace("1\ta\tb\n5000\tc\td\n3\te\tf"), "b Gratis");
  EXPECT_EQ(errors.take(), "bad line number 5000 index 6 len 20 sLine 5000\t\n");
  EXPECT_EQ(replace("1\ta\tb\nx\tc\td"), "b Gratis");
  EXPECT_EQ(errors.take(), "int parse failed x\t index 6 len 11\n");
  EXPECT_EQ(replace("1\ta\tb\n3\tonly English"), "Truhen Gratis");
  EXPECT_NE(errors.take().find("translation file is broken"), std::string::npos);
}

// What players read: every text in every language, with the same places for what the game fills in.
TEST(Loc, ShippedTableIsWhole) {
  engine::ApplicationSettings settings;
  settings.contentFolder = contentFolder();
  const TestWorld world(settings);
  TestErrors errors;
  Loc::instance.reset();
  Loc& loc = Loc::instantiate(engine::Builtin::load<engine::TextAsset>("translations")->text);
  ASSERT_EQ(loc.languageCount(), 2);
  // Lists each placeholder once and in a fixed order, so the languages may order or repeat them
  // differently.
  const auto places = [](const std::string& text) {
    std::string found;
    for (const char* place : {"{0}", "{1}", "{2}"})
      if (text.find(place) != std::string::npos) found += place;
    return found;
  };
  for (const auto& [name, value] : engine::enumTable<ID>().entries()) {
    if (value == 0 || value == engine::toInt(ID::LAST)) continue;
    loc.loadLang(1);
    const std::string english = Loc::getString(static_cast<ID>(value));
    loc.loadLang(2);
    const std::string german = Loc::getString(static_cast<ID>(value));
    // A text that is missing comes back as the id's name, hence the comparison with name.
    EXPECT_TRUE(!english.empty() && !german.empty() && english != name && places(english) == places(german)) << name;
  }
  EXPECT_EQ(errors.take(), "");
}

TEST(Loc, LabelsChangeWithTheLanguage) {
  TestWorld world;
  Loc::instance.reset();
  Loc& loc = Loc::instantiate(table);
  loc.loadLang(1);
  const auto make = [](ID text) {
    const auto label = engine::SceneObject::create("Label")->addComponent<engine::Label>();
    label->setText("own");
    label->object().addComponent<LocalizationUIElement>()->id = text;
    return label;
  };
  const auto translated = make(id(1)), own = make(ID::loc_none);
  LocalizationUIElement::refreshAll();
  translated->object().getComponent<LocalizationUIElement>()->refresh(true);
  EXPECT_EQ(translated->text(), "Chests");

  // refreshAll must reach inactive labels too, while loc_none leaves a label its own text.
  translated->object().setActive(false);
  loc.loadLang(2);
  LocalizationUIElement::refreshAll();
  EXPECT_EQ(translated->text() + " " + own->text(), "Truhen own");
}
