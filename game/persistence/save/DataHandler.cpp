/*
 * Applies the game's own rules to the player's saved values: settings, unlocks, currency, the free
 * shop item, the nickname and daily counters. Nearly all of it reads and writes numbered values
 * and flags through `userData`, which the base class creates and owns; the selected gadget goes to
 * the preferences instead. The base class decides when a session opens, closes or is saved, and
 * calls the Impl functions here for the game's part. Limits, prices and unlock keys come from the
 * assets that ResLoad holds, so these must be loaded before the functions that use them run.
 */
#include "game/persistence/save/DataHandler.hpp"

#include "engine/base/Random.hpp"
#include "engine/base/Registration.hpp"
#include "engine/content/Preferences.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/config/SettingsBase.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/track/ThemeInfoAsset.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/net/packets/PacketSaveDataOlvex.hpp"
#include "game/net/session/PacketHandler.hpp"
#include "game/opponents/ghosts/Multiplayer.hpp"
#include "game/persistence/tables/SaveData.hpp"
#include "game/presentation/characters/Character.hpp"
#include "game/presentation/characters/CharacterInfoAsset.hpp"
#include "game/services/analytics/Analytics.hpp"
#include "game/ui/tutorials/TutorialSystem.hpp"
#include "game/util/Tools.hpp"
#include "game/util/bytes/StringToLongPacker.hpp"
#include "game/util/time/Stamps.hpp"

#include <algorithm>

COMPONENT(DataHandler, DataHandlerBase);

namespace {

// Dereferences both pointers unchecked, so ResLoad must exist and have its configs before a caller
// gets here.
const GeneralConfigsAsset& configs() { return *ResLoad::instance->GeneralConfigs; }

}  // namespace

// Keeps a plain pointer of the derived type beside the object that the base class owns. The
// pointer is valid only as long as the base class keeps that object.
std::unique_ptr<UserDataBase> DataHandler::CreateUserData() {
  auto created = std::make_unique<UserData>();
  userData = created.get();
  return created;
}

void DataHandler::onCreate() {
  // Must run first: it calls CreateUserData, which sets `userData`.
  DataHandlerBase::onCreate();
  if (instance) Log::WriteError("multiple instances of DataHandler");
  // A second instance is logged but still takes over, so the newest one wins.
  instance = this;
}

// --- the session

void DataHandler::OpenSessionImpl(DateTime userDateTime, DateTime previousLogin) {
  // Remembers the total at the start, from which CloseSessionImpl works out the runs of this
  // session.
  runCountSessionStart = static_cast<std::int32_t>(userData->getStat(RUNTIMESTAT::CountRuns));
  if (Main::instance) {
    Main::instance->onLowMemoryTime = 0;
    Main::instance->onLowMemoryCount = 0;
  }
  // Compares calendar days, not hours: a login at 23:50 followed by one at 00:10 starts a new
  // active day, while 00:10 followed by 23:50 does not. If the clock was set back to an earlier
  // day, the session counts towards the current day.
  if (previousLogin.date() < userDateTime.date()) {
    const std::int32_t activeDays = userData->modifyInt(IntValues::ActiveDaysAfterInstall, 1);
    userData->setInt(IntValues::SessionsCurrentDay, 1);
    if (Analytics::Instance) {
      using Property = Analytics::USER_PROPERTY;
      Analytics::Instance->SetUserPropertyInt(Property::active_days_after_install, activeDays);
      Analytics::Instance->SetUserPropertyInt(Property::days_after_install, getDaysSinceFirstLaunch());
    }
  } else {
    userData->modifyInt(IntValues::SessionsCurrentDay, 1);
  }
  if (Analytics::Instance) Analytics::Instance->StartSession();
}

void DataHandler::CloseSessionImpl(bool applicationQuit) {
  // The runs since OpenSessionImpl: with 40 at the start and 43 now, this is 3. The base class
  // saves the statistics before it calls this function, so the last runs are included.
  const auto runs = static_cast<std::int32_t>(userData->getStat(RUNTIMESTAT::CountRuns)) - runCountSessionStart;
  if (Analytics::Instance)
    Analytics::Instance->CloseSession(applicationQuit, RuntimeStatisticsBase::Get(RUNTIMESTAT::CountRuns) + runs);
}

void DataHandler::savePlayerData_sendToServer(std::int32_t version, const Bytes& saveData, std::int32_t timestamp) {
  if (!PacketHandler::instance) return;
  // The hash covers the data together with its version, so both must be the same values that go
  // into the packet.
  PacketSaveDataOlvex packet{.version = version,
      .timestamp = timestamp,
      .generationCount = userData->generationCount,
      .saveData = saveData,
      .hash = Quennet::Database::UpdateSaveData::GenerateHash(saveData, version)};
  PacketHandler::instance->sendPacket_SaveData(packet, true);
}

// --- settings

bool DataHandler::isMusicEnabled() const { return !userData->getIntFlag(IntValueFlag::MusicMuted); }
// The flag holds the opposite of the setting, so a cleared flag means that music is on. Sounds and
// notifications are stored in the same way.
void DataHandler::setMusicEnabled(bool enabled) { userData->setIntFlag(IntValueFlag::MusicMuted, !enabled); }
bool DataHandler::isEffectSoundsEnabled() const { return !userData->getIntFlag(IntValueFlag::SoundsMuted); }
void DataHandler::setEffectSoundsEnabled(bool enabled) { userData->setIntFlag(IntValueFlag::SoundsMuted, !enabled); }
void DataHandler::setNotificationsEnabled(bool enabled) {
  userData->setIntFlag(IntValueFlag::NotificationsDisabled, !enabled);
}

// --- characters, gadget and sites

Character DataHandler::SelectedCharacter() {
  const std::int32_t stored = userData->getInt(IntValues::CurrentCharacter);
  // Valid characters lie strictly between 0 and COUNT. Anything else, such as a number from a
  // build with more characters, is replaced in the save data too, so the next call finds a valid
  // one.
  if (stored > 0 && stored < engine::toInt(Character::COUNT)) return static_cast<Character>(stored);
  setSelectedCharacter(Character::Mabbet);
  return Character::Mabbet;
}

void DataHandler::setSelectedCharacter(Character character) {
  if (userData->getInt(IntValues::CurrentCharacter) != engine::toInt(character))
    userData->setInt(IntValues::CurrentCharacter, engine::toInt(character));
}

bool DataHandler::IsCharacterUnlocked(Character character) const {
  // A variant of a character has no unlock of its own: the flag of its original type decides for
  // it.
  const Character original = ResLoad::instance->GetCharacterOriginalType(character);
  // Mabbet needs no flag, which guarantees that SelectedCharacter can fall back to a character the
  // player may use.
  return original == Character::Mabbet ||
         userData->getIntFlag(ResLoad::instance->characterInfoAsset->GetCharacterUnlockSaveValue(original));
}

std::string DataHandler::GetCharacterString(Character character) { return engine::nameOf(character); }
std::string DataHandler::GetCharacterString(Character character, AccessoryType accessory) {
  std::string text = GetCharacterString(character);
  if (accessory != AccessoryType::None) text += "_" + engine::nameOf(accessory);
  return text;
}

std::string DataHandler::SelectedGadget() const { return engine::Preferences::getText("SelectedGadget"); }
void DataHandler::setSelectedGadget(std::string_view gadget) { engine::Preferences::setText("SelectedGadget", gadget); }

void DataHandler::UnlockSite(Site site) {
  const ThemeInfoAsset& themes = *ResLoad::instance->themeInfoAsset;
  userData->setIntFlag(themes.GetUnlockValue(site), true);
  // Looks at the first 16 sites at most, and at fewer if the asset lists fewer.
  const auto sites = static_cast<std::int32_t>(std::min<std::size_t>(themes.SiteInfos.size(), 16));
  // Only the links of `site` itself are followed. If A links to B and B links to C, unlocking A
  // leaves C as it was.
  for (std::int32_t linked = 0; linked < sites; ++linked)
    if (Tools::flagContains(themes.GetLinkedSites(site), Tools::intToFlag(linked)))
      userData->setIntFlag(themes.GetUnlockValue(static_cast<Site>(linked)), true);
}

// --- what the player has

std::int32_t DataHandler::CurrentLikesAmount() const { return userData->getInt(IntValues::Likes); }
bool DataHandler::HasNoAds() const { return userData->getIntFlag(IntValueFlag::No_Ads_Bought); }
std::int32_t DataHandler::HasFreeRevievesCount() const { return userData->getInt(IntValues::FreeRevivesCount); }
// A bought maximum can only help. With 5 in the configs, a stored 0 gives 5 and a stored 8 gives
// 8; if the configs later rise to 10, both give 10.
std::int32_t DataHandler::MaxEnergy() const {
  return std::max(userData->getInt(IntValues::MissionMaxEnergy), configs().MissionEnergyMax);
}
bool DataHandler::ShouldInterstitialBeShown() const {
  const std::int32_t runsBetween = configs().RunCountForForcedAd_Android;
  // A setting of 0 or less puts no runs between ads. Otherwise, with the last ad at run 10 and a
  // setting of 3, the answer is yes from run 13 on. The sum is made in 64 bits so that it cannot
  // overflow.
  return runsBetween <= 0 || userData->getStat(RUNTIMESTAT::CountRuns) >=
                                 std::int64_t{userData->getInt(IntValues::AdWatchedOnRunNumber)} + runsBetween;
}
void DataHandler::IncreaseSuperHeroCount() { userData->modifyInt(IntValues::SuperHero_Count, 1); }
std::int32_t DataHandler::GetSuperHeroCount() const { return userData->getInt(IntValues::SuperHero_Count); }

std::int32_t DataHandler::GetResourceAmount(GLOBALTYPE resource) const {
  return userData->getInt(CurrencySaveValue(resource));
}

// Maps a resource to the place where its amount is stored. A new currency needs its case here, or
// reads and spending will go to IntValues::None.
IntValues DataHandler::CurrencySaveValue(GLOBALTYPE resource) {
  if (resource == GLOBALTYPE::Currency_Likes) return IntValues::Likes;
  Log::WriteError("Unknow resource type. " + engine::nameOf(resource));
  return IntValues::None;
}

bool DataHandler::CheckIfEnoughResource(const Value& currency) const {
  return GetResourceAmount(currency.Type) >= currency.Amount;
}
// An empty list passes, because there is nothing the player could lack.
bool DataHandler::CheckIfEnoughResources(const std::vector<Value>& resources) const {
  return std::all_of(resources.begin(), resources.end(), [this](auto& value) { return CheckIfEnoughResource(value); });
}

bool DataHandler::TrySpendCurrency(const Value& currency) {
  if (currency.Type == GLOBALTYPE::Currency_Likes) return TrySpendLikes(currency.Amount);
  if (!CheckIfEnoughResource(currency)) return false;
  userData->modifyInt(CurrencySaveValue(currency.Type), -currency.Amount);
  return true;
}

bool DataHandler::TrySpendCurrencies(const std::vector<Value>& resources) {
  // The whole list is checked before the first deduction, because the loop below has no way to
  // take a deduction back.
  if (!CheckIfEnoughResources(resources)) return false;
  for (const Value& value : resources) {
    userData->modifyInt(CurrencySaveValue(value.Type), -value.Amount);
    // Keeps a running total of what was spent, which grows by the same amount as the balance
    // shrinks.
    if (value.Type == GLOBALTYPE::Currency_Likes) userData->modifyInt(IntValues::TotalLikesSpent, value.Amount);
  }
  return true;
}

// --- the free item of the shop

bool DataHandler::checkFreeItemAvailability() {
  const auto& items = configs().shop.PossibleFreeItems;
  const std::int32_t index = userData->getInt(IntValues::Shop_FreeItemIndex);
  // Read before a new item is drawn, and returned unchanged. The call that draws the very first
  // item therefore returns false, and later calls return true.
  const bool chosen = index >= 0;
  // The server may have shortened the table since the draw.
  const bool waits = chosen && index < std::ssize(items) && userData->getInt(IntValues::Shop_FreeItemTimer) != 0;
  // The test for an empty table also protects the remainder below from a division by zero.
  if (waits || items.empty()) return chosen;

  // The remainder is always a valid index: with 5 items, a random 17 gives 17 % 5 = 2.
  const std::size_t drawn = MainBase::instance->RandomGenerator.next() % items.size();
  userData->setInt(IntValues::Shop_FreeItemIndex, static_cast<std::int32_t>(drawn));
  // The item's own number of hours sets the stored time. A timer of 0 means that no item waits,
  // and checkUserData relies on this as well.
  userData->setInt(IntValues::Shop_FreeItemTimer,
      Stamps::hoursAfter(Tools::getSecondsSinceEpochNow(), items[drawn].availabilityInHours));
  return chosen;
}

bool DataHandler::HandlePurchase(std::int32_t itemIndex) {
  const auto& items = configs().shop.PossibleFreeItems;
  // The index comes from the caller and the table may have changed size, so it is checked before
  // any value is given.
  if (itemIndex < 0 || itemIndex >= std::ssize(items)) {
    Log::WriteError("free item index oob " + std::to_string(itemIndex));
    return false;
  }
  for (const Value& value : items[itemIndex].itemValues) {
    switch (value.Type) {
      case GLOBALTYPE::Reward_NoAds: userData->setIntFlag(IntValueFlag::No_Ads_Bought, true); break;
      case GLOBALTYPE::Reward_IncreaseMaxEnergy:
        // Raises the maximum but never lowers it, so a smaller reward after a larger one changes
        // nothing.
        if (userData->getInt(IntValues::MissionMaxEnergy) < value.Amount)
          userData->setInt(IntValues::MissionMaxEnergy, value.Amount);
        break;
      // Sets the count instead of adding to it: a second reward before the first is used still
      // leaves one revive.
      case GLOBALTYPE::Reward_FreeRevive: userData->setInt(IntValues::FreeRevivesCount, 1); break;
      case GLOBALTYPE::Currency_Likes: {
        PlayerProgress::ResourcesPlayerProgress& resources = *PlayerProgressModule::instance()->resources;
        resources.value.Modify("LIKE", value.Amount);
        resources.Save();
        // Success leaves only the switch, and the loop goes on with the next value. If the flush
        // fails, the lines below take the likes back, so that a later attempt does not add them
        // twice.
        if (engine::Preferences::flush()) break;
        resources.value.Modify("LIKE", -value.Amount);
        resources.Save();
        return false;
      }
      case GLOBALTYPE::Reward_UnlockAllCharacters: Log::WriteError("Unhandled Reward_UnlockAllCharacters"); break;
      default: break;
    }
  }
  return true;
}

// --- nickname

std::string DataHandler::UserNickname() {
  const std::int64_t first = userData->getLong(LongValues::UserNickname_FirstPart);
  const std::int64_t second = userData->getLong(LongValues::UserNickname_SecondPart);
  // Both halves must be there. If either is 0, a whole new name is drawn and stored, replacing the
  // half that exists.
  if (first != 0 && second != 0) return StringToLongPacker::unpack(first) + " " + StringToLongPacker::unpack(second);
  const std::array words = RandomizeNicknameParts();
  SetUserNickname(words[0], words[1]);
  return words[0] + " " + words[1];
}

std::array<std::string, 2> DataHandler::RandomizeNicknameParts() const {
  const std::vector<String_5_Array>& words = ResLoad::instance->multiplayer->nickParts;
  // The two draws are independent, so both words may be the same. `at` throws if the index is
  // outside the list, which includes an empty list.
  const auto draw = [&] { return words.at(engine::Random::range(0, static_cast<int>(words.size()))).value.ToString(); };
  return {draw(), draw()};
}

void DataHandler::SetUserNickname(std::string_view firstPart, std::string_view secondPart) {
  userData->setLong(LongValues::UserNickname_FirstPart, StringToLongPacker::pack(firstPart));
  userData->setLong(LongValues::UserNickname_SecondPart, StringToLongPacker::pack(secondPart));
}

// --- after save data was loaded, and every day

void DataHandler::checkUserData() {
  // Without a tutorial, the flag is set as if the player had finished it, so that other code that
  // checks the flag does not wait for it.
  if (SettingsBase::_instance->featuresAssetBase->showTutorial)
    CheckTutorial();
  else
    userData->setIntFlag(IntValueFlag::TutorialDone, true);
  if (userData->getInt(IntValues::Shop_FreeItemTimer) == 0) checkFreeItemAvailability();
}

bool DataHandler::CheckTutorial() {
  if (userData->getIntFlag(IntValueFlag::TutorialDone)) return true;
  engine::SceneObject& main = MainBase::instance->object();
  // Adds the component only if it is absent, so repeated calls do not start a second tutorial.
  if (!main.getComponent<TutorialSystem>()) main.addComponent<TutorialSystem>();
  return false;
}

// Does not look at the date: it resets the values each time, so the caller must make sure that a
// new day has begun.
void DataHandler::CheckDailyUserDataVales() {
  for (const IntValues value :
      {IntValues::DailyFailCount, IntValues::DailyHomeOpenedCount, IntValues::DailyLaunchCount})
    userData->setInt(value, 0);
  userData->setIntFlag(IntValueFlag::DailyFirstBootDone, false);
}
