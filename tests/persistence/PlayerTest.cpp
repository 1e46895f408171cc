/*
 * Checks what DataHandler answers about switches, characters, sites, currencies, the free shop
 * item, ads and the nickname against the raw slots of the store. A test fills the hand-made assets
 * on `resources` and writes slots through `store()`, asks `data`, and reads back with `stored()`
 * what the call has written. Nothing here calls `start()`, so the handler is made in the
 * constructor and the values live in memory for the length of a test.
 */
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/track/ThemeInfoAsset.hpp"
#include "game/opponents/ghosts/Multiplayer.hpp"
#include "game/presentation/characters/CharacterInfoAsset.hpp"
#include "game/util/Tools.hpp"
#include "tests/persistence/TestGame.hpp"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace {

// What the player owns and has chosen, with a little configuration and without a database.
class PlayerTest : public testing::Test, public TestGame {
protected:
  PlayerTest() {
    resources = engine::SceneObject::create("Resources")->addComponent<ResLoad>();
    resources->setEnabled(false);  // loads nothing
    resources->GeneralConfigs = engine::createAsset<GeneralConfigsAsset>();
    resources->characterInfoAsset = engine::createAsset<CharacterInfoAsset>();
    resources->themeInfoAsset = engine::createAsset<ThemeInfoAsset>();
    resources->multiplayer = engine::createAsset<Multiplayer>();
    data = engine::SceneObject::create("Data")->addComponent<DataHandler>();
  }
  GeneralConfigsAsset& configs() { return *resources->GeneralConfigs; }
  std::int32_t stored(IntValues value) { return store().getInt(value); }

  engine::Ref<ResLoad> resources;
};

TEST_F(PlayerTest, KeepsSwitches) {
  struct Switch {
    IntValueFlag off;
    bool (DataHandler::*get)() const;
    void (DataHandler::*set)(bool);
  };
  // The slots record what is switched off, so with an empty store all three getters answer true.
  for (const auto& [off, get, set] : {
           Switch{IntValueFlag::MusicMuted, &DataHandler::isMusicEnabled, &DataHandler::setMusicEnabled},
           Switch{IntValueFlag::SoundsMuted, &DataHandler::isEffectSoundsEnabled, &DataHandler::setEffectSoundsEnabled},
           Switch{IntValueFlag::NotificationsDisabled,
               &DataHandler::IsNotificationsEnabled,
               &DataHandler::setNotificationsEnabled},
       }) {
    SCOPED_TRACE(engine::nameOf(off));
    EXPECT_TRUE((*data.*get)());
    (*data.*set)(false);
    EXPECT_FALSE((*data.*get)());
    EXPECT_TRUE(store().getIntFlag(off));
    (*data.*set)(true);
    EXPECT_TRUE((*data.*get)());
  }
}

TEST_F(PlayerTest, RepairsTheSelectedCharacter) {
  // Reading repairs: an id outside the accepted range gives Mabbet and writes 1 back to the slot.
  // 53 is still taken as it is, 54 no longer.
  for (const std::int32_t unknown : {0, 54, -1}) {
    store().setInt(IntValues::CurrentCharacter, unknown);
    EXPECT_EQ(data->SelectedCharacter(), Character::Mabbet);
    EXPECT_EQ(stored(IntValues::CurrentCharacter), 1);
  }
  store().setInt(IntValues::CurrentCharacter, 53);
  EXPECT_EQ(data->SelectedCharacter(), Character::Mabbet_Colour10_);
  EXPECT_EQ(DataHandler::GetCharacterString(Character::Mabbet, AccessoryType::Cape), "Mabbet_Cape");
}

TEST_F(PlayerTest, KnowsWhatIsUnlocked) {
  // The first entry has no unlock value and is open from the start. The third has none either but
  // copies from Tessaline, so the one flag opens both and "100" becomes "111".
  resources->characterInfoAsset->Characters = {{.Character = Character::Mabbet},
      {.Character = Character::Tessaline, .UnlockSaveValue = IntValueFlag::Character_TessalineUnlocked},
      {.Character = Character::RoboKid_unused, .CopyValuesFrom = Character::Tessaline}};
  const auto unlocked = [this] {
    std::string characters;
    for (int character = 1; character <= 3; ++character)
      characters += data->IsCharacterUnlocked(Character(character)) ? '1' : '0';
    return characters;
  };
  EXPECT_EQ(unlocked(), "100");
  store().setIntFlag(IntValueFlag::Character_TessalineUnlocked, true);
  EXPECT_EQ(unlocked(), "111");

  // Bit n of `LinkedSites` stands for site n: 0b1000 is site 3, so unlocking site 1 sets flags 30
  // and 32 and leaves 31 of site 2 alone.
  resources->themeInfoAsset->SiteInfos = {{},
      {.UnlockValue = IntValueFlag(30), .LinkedSites = SiteFlags(0b1000)},
      {.UnlockValue = IntValueFlag(31)},
      {.UnlockValue = IntValueFlag(32)}};
  data->UnlockSite(Site{1});
  EXPECT_TRUE(store().getIntFlag(IntValueFlag(30)));
  EXPECT_FALSE(store().getIntFlag(IntValueFlag(31)));
  EXPECT_TRUE(store().getIntFlag(IntValueFlag(32)));
}

TEST_F(PlayerTest, SpendsLikesOnlyWithAList) {
  store().setInt(IntValues::Likes, 100);
  // Likes go through the list call alone, and a list is paid whole or not at all: the unknown
  // crystal keeps the 10 likes from being taken, and 101 is more than the 100 there are.
  EXPECT_FALSE(data->TrySpendCurrency({GLOBALTYPE::Currency_Likes, 10}));
  EXPECT_FALSE(data->TrySpendCurrencies({{GLOBALTYPE::Currency_Likes, 10}, {GLOBALTYPE::Currency_Crystal, 1}}));
  EXPECT_TRUE(logged("Unknow resource type. Currency_Crystal"));
  EXPECT_FALSE(data->TrySpendCurrencies({{GLOBALTYPE::Currency_Likes, 101}}));
  EXPECT_EQ(data->CurrentLikesAmount(), 100);
  EXPECT_TRUE(data->TrySpendCurrencies({{GLOBALTYPE::Currency_Likes, 60}}));
  EXPECT_EQ(data->CurrentLikesAmount(), 40);
  EXPECT_EQ(stored(IntValues::TotalLikesSpent), 60);
}

TEST_F(PlayerTest, AlwaysHasAFreeItemWaiting) {
  configs().MissionEnergyMax = 5;
  configs().shop.PossibleFreeItems = {{.itemValues = {{GLOBALTYPE::Reward_IncreaseMaxEnergy, 8},
                                           {GLOBALTYPE::Reward_NoAds, 0},
                                           {GLOBALTYPE::Reward_FreeRevive, 3}},
      .availabilityInHours = 2}};
  EXPECT_TRUE(data->checkFreeItemAvailability());
  // Two hours are 7200 seconds. The clock stands still between the call and this line, so the
  // times are equal to the second; asking again an hour later must not move the timer.
  const std::int32_t timer = Tools::getSecondsSinceEpochNow() + 7200;
  EXPECT_EQ(stored(IntValues::Shop_FreeItemTimer), timer);
  pass(3600);
  EXPECT_TRUE(data->checkFreeItemAvailability());
  EXPECT_EQ(stored(IntValues::Shop_FreeItemTimer), timer);

  EXPECT_EQ(data->MaxEnergy(), 5);
  data->HandlePurchase(stored(IntValues::Shop_FreeItemIndex));
  EXPECT_EQ(data->MaxEnergy(), 8);
  EXPECT_TRUE(data->HasNoAds());
  EXPECT_EQ(data->HasFreeRevievesCount(), 1);
  // With -1 no item is waiting. The call answers false but starts a new wait from now, an hour
  // after the first one, hence 3600 more.
  store().setInt(IntValues::Shop_FreeItemIndex, -1);
  EXPECT_FALSE(data->checkFreeItemAvailability());
  EXPECT_EQ(stored(IntValues::Shop_FreeItemTimer), timer + 3600);

  store().setInt(IntValues::Shop_FreeItemIndex, 7);  // of a longer table
  data->HandlePurchase(7);
  EXPECT_TRUE(data->checkFreeItemAvailability());
  EXPECT_EQ(stored(IntValues::Shop_FreeItemIndex), 0);
}

TEST_F(PlayerTest, ShowsInterstitialsEverySoManyRuns) {
  EXPECT_TRUE(data->ShouldInterstitialBeShown());
  configs().RunCountForForcedAd_Android = 3;
  // With an ad on run 10 and a distance of 3, run 12 is too early (2 runs) and run 13 is due.
  store().setInt(IntValues::AdWatchedOnRunNumber, 10);
  store().setStat(RUNTIMESTAT::CountRuns, 12);
  EXPECT_FALSE(data->ShouldInterstitialBeShown());
  store().setStat(RUNTIMESTAT::CountRuns, 13);
  EXPECT_TRUE(data->ShouldInterstitialBeShown());
}

TEST_F(PlayerTest, GetsANickname) {
  // One word to draw from makes the drawn name predictable. The second half is cut to eight
  // characters: Runners12 becomes Runners1.
  resources->multiplayer->nickParts = {{"Swift"}};
  EXPECT_EQ(data->UserNickname(), "Swift Swift");
  data->SetUserNickname("Quick", "Runners12");
  EXPECT_EQ(data->UserNickname(), "Quick Runners1");
  data->SetUserNickname("Quick", "");
  EXPECT_EQ(data->UserNickname(), "Swift Swift") << "half a name is none";
}

}  // namespace
