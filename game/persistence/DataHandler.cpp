/*
 * Gives the game named access to the player's save data, and handles the start and end of a
 * session. Most methods translate a question or a change into a numbered value or flag of
 * `userData`, which CreateUserData has to set before any of them is called. The selected gadget is
 * the exception, as it is kept in the engine's preferences. Opening a session notes the run count
 * from which closing it works out the runs played. Analytics and the packet handler are optional:
 * without them the reports and uploads are left out.
 */
#include "game/persistence/DataHandler.hpp"

#include "engine/base/Registration.hpp"
#include "engine/content/Preferences.hpp"
#include "game/framework/GlobalTypes.hpp"
#include "game/framework/Log.hpp"
#include "game/framework/MainBase.hpp"
#include "game/net/PacketHandler.hpp"
#include "game/net/PacketSaveDataOlvex.hpp"
#include "game/persistence/SaveData.hpp"
#include "game/presentation/Character.hpp"
#include "game/services/Analytics.hpp"
#include "game/ui/TutorialSystem.hpp"
#include "game/util/StringToLongPacker.hpp"
#include "game/util/Tools.hpp"

COMPONENT(DataHandler, DataHandlerBase);

// The caller becomes the owner; `userData` is a plain pointer to the same object and is valid only
// as long as the caller keeps it.
std::unique_ptr<UserDataBase> DataHandler::CreateUserData() {
  auto created = std::make_unique<UserData>();
  userData = created.get();
  return created;
}

void DataHandler::onCreate() {
  DataHandlerBase::onCreate();
  if (instance) Log::WriteError("multiple instances of DataHandler");
  // A second instance is logged but still takes the place of the first.
  instance = this;
}

// --- the session

void DataHandler::OpenSessionImpl(DateTime userDateTime, DateTime previousLogin) {
  // CloseSessionImpl subtracts this starting value from the count at the end.
  runCountSessionStart = static_cast<std::int32_t>(userData->getStat(RUNTIMESTAT::CountRuns));
  // The year is compared first, because the day of the year starts again: from 31 December to 1
  // January the day falls from 365 to 1, yet it is a new day. If the clock was set back, the
  // session counts towards the same day.
  const bool newDay =
      previousLogin.year() < userDateTime.year() ||
      (previousLogin.year() == userDateTime.year() && previousLogin.dayOfYear() < userDateTime.dayOfYear());
  if (newDay) {
    const std::int32_t activeDays = userData->modifyInt(IntValues::ActiveDaysAfterInstall, 1);
    // Set rather than increased, so this session is the first of the new day.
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
  // The lifetime count grows when finished counters are added to the save data. If it went from 40
  // to 43 and the runtime counter stands at 2, the session reports 3 + 2 = 5 runs.
  const auto runs = static_cast<std::int32_t>(userData->getStat(RUNTIMESTAT::CountRuns)) - runCountSessionStart;
  if (Analytics::Instance)
    Analytics::Instance->CloseSession(applicationQuit, RuntimeStatisticsBase::Get(RUNTIMESTAT::CountRuns) + runs);
}

void DataHandler::savePlayerData_sendToServer(std::int32_t version, const Bytes& saveData, std::int32_t timestamp) {
  // Without a packet handler the data is not sent, and the caller is not told.
  if (!PacketHandler::instance) return;
  // The generation is that of the live data at this moment, while the bytes are those passed in.
  // The hash covers the bytes together with the version.
  PacketSaveDataOlvex packet{.version = version,
      .timestamp = timestamp,
      .generationCount = userData->generationCount,
      .saveData = saveData,
      .hash = Quennet::Database::UpdateSaveData::GenerateHash(saveData, version)};
  PacketHandler::instance->sendPacket_SaveData(packet, true);
}

// --- settings

bool DataHandler::isMusicEnabled() const { return !userData->getIntFlag(IntValueFlag::MusicMuted); }
// The flags for music, sounds and notifications store the opposite of the setting, so a flag that
// was never set means enabled.
void DataHandler::setMusicEnabled(bool enabled) { userData->setIntFlag(IntValueFlag::MusicMuted, !enabled); }
bool DataHandler::isEffectSoundsEnabled() const { return !userData->getIntFlag(IntValueFlag::SoundsMuted); }
void DataHandler::setEffectSoundsEnabled(bool enabled) { userData->setIntFlag(IntValueFlag::SoundsMuted, !enabled); }
void DataHandler::setNotificationsEnabled(bool enabled) {
  userData->setIntFlag(IntValueFlag::NotificationsDisabled, !enabled);
}

// --- characters and gadget

Character DataHandler::SelectedCharacter() {
  // A stored 0 or a number outside the enumeration is replaced by Mabbet in the save data too, so
  // this getter can write and is not const.
  const std::int32_t stored = userData->getInt(IntValues::CurrentCharacter);
  if (stored > 0 && stored < engine::toInt(Character::COUNT)) return static_cast<Character>(stored);
  setSelectedCharacter(Character::Mabbet);
  return Character::Mabbet;
}

void DataHandler::setSelectedCharacter(Character character) {
  // Selecting the same character again leaves the save data untouched.
  if (userData->getInt(IntValues::CurrentCharacter) != engine::toInt(character))
    userData->setInt(IntValues::CurrentCharacter, engine::toInt(character));
}

std::string DataHandler::GetCharacterString(Character character) { return engine::nameOf(character); }
std::string DataHandler::GetCharacterString(Character character, AccessoryType accessory) {
  std::string text = GetCharacterString(character);
  // Without an accessory the result equals that of the overload above; otherwise the two names are
  // joined by an underscore.
  if (accessory != AccessoryType::None) text += "_" + engine::nameOf(accessory);
  return text;
}

// Lives in the preferences, so it is not part of the save data that is sent to the server.
std::string DataHandler::SelectedGadget() const { return engine::Preferences::getText("SelectedGadget"); }
void DataHandler::setSelectedGadget(std::string_view gadget) { engine::Preferences::setText("SelectedGadget", gadget); }

// --- what the player has

std::int32_t DataHandler::CurrentLikesAmount() const { return userData->getInt(IntValues::Likes); }
bool DataHandler::HasNoAds() const { return userData->getIntFlag(IntValueFlag::No_Ads_Bought); }
std::int32_t DataHandler::HasFreeRevievesCount() const { return userData->getInt(IntValues::FreeRevivesCount); }
void DataHandler::IncreaseSuperHeroCount() { userData->modifyInt(IntValues::SuperHero_Count, 1); }
std::int32_t DataHandler::GetSuperHeroCount() const { return userData->getInt(IntValues::SuperHero_Count); }

// For a resource other than likes this logs an error and returns 0, because `IntValues::None`
// reads as 0.
std::int32_t DataHandler::GetResourceAmount(GLOBALTYPE resource) const {
  return userData->getInt(CurrencySaveValue(resource));
}

IntValues DataHandler::CurrencySaveValue(GLOBALTYPE resource) {
  if (resource == GLOBALTYPE::Currency_Likes) return IntValues::Likes;
  Log::WriteError("Unknow resource type. " + engine::nameOf(resource));
  return IntValues::None;
}

// --- nickname

void DataHandler::SetUserNickname(std::string_view firstPart, std::string_view secondPart) {
  // The name is split over two numbers, so both are written each time; otherwise a part of the old
  // name would remain.
  userData->setLong(LongValues::UserNickname_FirstPart, StringToLongPacker::pack(firstPart));
  userData->setLong(LongValues::UserNickname_SecondPart, StringToLongPacker::pack(secondPart));
}

// --- after save data was loaded, and every day

bool DataHandler::CheckTutorial() {
  // Returns whether the tutorial is done. If not, it makes sure that the main object has a
  // TutorialSystem, and adds no second one when called again.
  if (userData->getIntFlag(IntValueFlag::TutorialDone)) return true;
  engine::SceneObject& main = MainBase::instance->object();
  if (!main.getComponent<TutorialSystem>()) main.addComponent<TutorialSystem>();
  return false;
}

// Leaves out `SessionsCurrentDay`, which OpenSessionImpl restarts itself.
void DataHandler::CheckDailyUserDataVales() {
  for (const IntValues value :
      {IntValues::DailyFailCount, IntValues::DailyHomeOpenedCount, IntValues::DailyLaunchCount})
    userData->setInt(value, 0);
  userData->setIntFlag(IntValueFlag::DailyFirstBootDone, false);
}
