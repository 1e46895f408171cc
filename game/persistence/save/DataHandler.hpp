#pragma once

#include "game/persistence/save/DataHandlerBase.hpp"
#include "game/persistence/save/UserData.hpp"

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Enums {
enum class AccessoryType : std::uint8_t;
enum class Character : std::uint8_t;
}  // namespace Enums
namespace Quennet::Base {
enum class GLOBALTYPE : std::int16_t;
}
namespace Structs {
struct Value;
}
enum class Site : std::uint8_t;

// The game's save data: settings, unlocks, likes and offers. Each function is a small rule on the stored values.
class DataHandler : public DataHandlerBase {
public:
  using AccessoryType = Enums::AccessoryType;
  using Character = Enums::Character;
  using GLOBALTYPE = Quennet::Base::GLOBALTYPE;

  static inline engine::Ref<DataHandler> instance;

  UserData* userData = nullptr;
  UserData* getUserData() const { return userData; }

  // --- settings

  bool isMusicEnabled() const;
  void setMusicEnabled(bool enabled);
  bool isEffectSoundsEnabled() const;
  void setEffectSoundsEnabled(bool enabled);
  bool IsNotificationsEnabled() const { return IsNotificationPersmissionGiven(); }
  void setNotificationsEnabled(bool enabled);

  // --- characters, gadget and sites

  // If the stored character does not exist, selects and returns the hero.
  Character SelectedCharacter();
  void setSelectedCharacter(Character character);
  bool IsCharacterUnlocked(Character character) const;
  bool IsCharacterAvailable(Character) const { return true; }
  static std::string GetCharacterString(Character character);
  // For example "Mabbet_Cape".
  static std::string GetCharacterString(Character character, AccessoryType accessory);
  std::string SelectedGadget() const;
  void setSelectedGadget(std::string_view gadget);
  bool IsSiteUnlocked(Site) const { return true; }
  // Also unlocks the sites that are linked to `site`.
  void UnlockSite(Site site);

  // --- what the player has

  std::int32_t CurrentLikesAmount() const;
  bool HasNoAds() const;
  std::int32_t HasFreeRevievesCount() const;
  std::int32_t MaxEnergy() const;
  bool ShouldInterstitialBeShown() const;
  void IncreaseSuperHeroCount();
  std::int32_t GetSuperHeroCount() const;

  // Only likes are stored here. Any other resource is logged, and its amount is 0.
  std::int32_t GetResourceAmount(GLOBALTYPE resource) const;
  static IntValues CurrencySaveValue(GLOBALTYPE resource);
  bool CheckIfEnoughResource(const Structs::Value& currency) const;
  bool CheckIfEnoughResources(const std::vector<Structs::Value>& resources) const;
  // Always fails: likes are spent only through `TrySpendCurrencies`.
  bool TrySpendLikes(std::int32_t /*amount*/) const { return false; }
  bool TrySpendCurrency(const Structs::Value& currency);
  // Spends all of `resources`, or nothing if the player has too little of one.
  bool TrySpendCurrencies(const std::vector<Structs::Value>& resources);

  // --- the free item of the shop

  // Draws a free item unless one is waiting. Returns true if an item had been drawn before.
  bool checkFreeItemAvailability();
  // Gives the player the content of the item. Likes are on the disk when it returns. If that fails, gives nothing and
  // returns false.
  bool HandlePurchase(std::int32_t itemIndex);

  // --- nickname

  // Returns two words. Draws them if none are stored.
  std::string UserNickname();
  std::array<std::string, 2> RandomizeNicknameParts() const;
  // Stores the first eight characters of each part.
  void SetUserNickname(std::string_view firstPart, std::string_view secondPart);

  // --- called after save data was loaded, and every day

  void checkUserData();
  // Returns true if the tutorial is done. Otherwise makes sure that there is a TutorialSystem, which drives it.
  bool CheckTutorial();
  void CheckDailyUserDataVales();

  void onCreate() override;

protected:
  std::unique_ptr<UserDataBase> CreateUserData() override;
  void OpenSessionImpl(DateTime userDateTime, DateTime previousLogin) override;
  void CloseSessionImpl(bool applicationQuit) override;
  void savePlayerData_sendToServer(std::int32_t version, const Bytes& saveData, std::int32_t timestamp) override;

private:
  std::int32_t runCountSessionStart = 0;  // the runs in the lifetime statistics when the session opened
};
