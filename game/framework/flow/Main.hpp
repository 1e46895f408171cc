#pragma once

#include "game/framework/flow/MainBase.hpp"
#include "game/level/track/GameMode.hpp"
#include "game/net/session/ClientConfigIntValues.hpp"
#include "game/ui/notifications/NotificationLog.hpp"
#include "game/ui/screens/GUIPANEL.hpp"

class AgeGate;
class RuntimeStatistics;
enum class Site : std::uint8_t;

// The game's own part of MainBase. It also holds values that the menu, the next race and the screens share.
class Main : public MainBase {
public:
  static inline engine::Ref<Main> instance;

  RuntimeStatistics* RuntimeStatisticsValues = nullptr;  // the object is owned by the base class
  NotificationLog notificationLog;
  ClientConfigIntValues ccIntValues;

  // --- the next level

  std::uint32_t LevelGenerationSeed = 0;  // 0: the level chooses a random seed
  GameMode StartingGameMode{};
  float StartingLevelGenZPos = 0;  // start of the first block, in metres
  bool GameStarting = false;       // the start of a race is being prepared

  // --- opponents of the next level, by their index

  std::vector<std::string> opponentNames;
  std::vector<std::int32_t> skinIndexes;
  // Creates empty names, which are filled in later.
  void GenerateNames(std::int32_t amount);
  // All skins are different if there are enough, and none is the player's.
  void GenerateSkinIndex(std::int32_t amount);
  template <class T> static void Shuffle(std::vector<T>& list) {
    for (std::size_t n = list.size(); n > 1; --n) std::swap(list[randomIndex(n)], list[n - 1]);
  }

  // --- changing scenes

  using MainBase::loadMenu;
  // Returns to the menu. When it is open, the state `Game` starts a race with `arg`. Other states open the screen with
  // the number `arg`, or the home screen if `arg` is empty.
  void loadMenu(std::string arg, GAMESTATE overrideState);
  void loadMenuMissionCompleted();
  // Returns a random site that the mode of play and the save data allow. Bit n of `allowedSites` stands for site n; 0
  // allows all sites.
  Site GetRandomStartingSite(std::int32_t allowedSites);
  // Destroyed when the loading screen covers the change to the menu.
  std::vector<engine::Ref<engine::Transform>> LoadingScreenObjects;
  void DestroyLoadingScreenObjects();
  // Destroys the player's character and its shadow.
  static void DestroyCharacter();

  // --- services for screens and races

  // Does nothing during slow motion, unless `killSlomo` ends it.
  static void SetTimescale(float timeScale, bool killSlomo);
  static void OpenURL(std::string_view url, bool allowExternalBrowser);
  void SendAdWatchedAnalyticsAppsFlyer();

  // The number of low-memory warnings since the program started, and the time in seconds when the game last reacted to
  // one.
  std::int32_t onLowMemoryCount = 0;
  double onLowMemoryTime = 0;

  // --- the screen for age and consent

  engine::Ref<AgeGate> ageGate;  // null if the screen is not open
  bool waitingAgeGate = false;   // true from the request until the screen is closed
  // `viewType` 0 asks for age and consent, 1 only for consent. The routine ends when the screen is closed.
  engine::Routine InitLoad_ConsentScreen(std::int32_t viewType) override;
  void CloseConsentScreen();
  void Ads_CheckAgeAndPerzonalizedAds(std::int32_t userAge, bool consentGiven) override;

  // --- overridden functions of the base class

  void onStart() override;
  void onFrame() override;
  void onDestroy() override;
  void OnIgnoreApplicationPauseStuck(IgnoreApplicationPauseReason reason) override;
  void DisableSceneObjects() override;
  engine::RoutineHandle LevelLoading_Start() override;
  engine::RoutineHandle LevelLoading_Done() override;
  void LevelCleanup() override;
  void ClearRunValues() override;
  void RunValueClearer_Done() override;
  void MenuLoading_LevelStands() override;
  engine::RoutineHandle MenuLoading_LoadingScreenActivated() override;
  engine::RoutineHandle MenuLoading_Done() override;
  void HandleEscapeButton() override;
  void SetCustomMetadata(std::string& loadings) override;
  void SendErrorMessageToServerImpl(std::int32_t problemId,
      std::string_view message,
      std::string_view stack,
      const std::vector<std::string>& metadataNames,
      const std::vector<std::string>& metadataValues) override;

protected:
  std::unique_ptr<RuntimeStatisticsBase> CreateRuntimeStatistics() override;
  void Setup() override;

private:
  static std::size_t randomIndex(std::size_t count);
  void onLowMemory();
  engine::Routine LevelLoading_StartRoutine();
  void MoveBrinmoBaseToLoadingScreenObjects();
  void DoMatchmaking();
  void chooseAllowedCharacter();
  GUIPANEL showRequestedScreen(GAMESTATE state, const std::string& arg);
  engine::Routine _WaitMainMenuToLoad(GUIPANEL showNextPanel);

  // What to do when the menu is open.
  GAMESTATE OverrideGameStateOnMenuLoaded = GAMESTATE::MainMenu;
  std::string OverrideGameStateOnMenuLoadedArg;

  std::uint32_t lowMemoryHandler = 0;
};
