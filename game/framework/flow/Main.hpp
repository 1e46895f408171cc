#pragma once

#include "game/framework/flow/MainBase.hpp"
#include "game/level/track/GameMode.hpp"
#include "game/net/session/ClientConfigIntValues.hpp"
#include "game/ui/notifications/NotificationLog.hpp"
#include "game/ui/screens/GUIPANEL.hpp"

class AgeGate;
class RuntimeStatistics;
enum class Site : std::uint8_t;

// The game's main behaviour. It also holds what the menu, the next race and the screens around it share.
class Main : public MainBase {
public:
  static inline engine::Ref<Main> instance;

  RuntimeStatistics* RuntimeStatisticsValues = nullptr;  // the run record, which the base owns
  NotificationLog notificationLog;
  ClientConfigIntValues ccIntValues;

  // --- the next level

  std::uint32_t LevelGenerationSeed = 0;  // 0: the level draws one
  GameMode StartingGameMode{};
  float StartingLevelGenZPos = 0;  // where the first block lies
  bool GameStarting = false;       // the start of a race is being prepared

  // --- its opponents, by their index

  std::vector<std::string> opponentNames;
  std::vector<std::int32_t> skinIndexes;
  // Empty ones, to be filled.
  void GenerateNames(std::int32_t amount);
  // All different as long as there are enough, and none the player's.
  void GenerateSkinIndex(std::int32_t amount);
  template <class T> static void Shuffle(std::vector<T>& list) {
    for (std::size_t n = list.size(); n > 1; --n) std::swap(list[randomIndex(n)], list[n - 1]);
  }

  // --- between the scenes

  using MainBase::loadMenu;
  // Back to the menu. Once it stands: `Game` starts a race with the argument, everything else shows the screen with
  // this number, or the home screen for an empty argument (MenuWithoutHome: no screen).
  void loadMenu(std::string arg, GAMESTATE overrideState);
  void loadMenuMissionCompleted();
  // A random one that the mode of play and the save data allow; bit n of `allowedSites` stands for site n, 0 for all.
  Site GetRandomStartingSite(std::int32_t allowedSites);
  // Destroyed when the loading screen of the menu is up.
  std::vector<engine::Ref<engine::Transform>> LoadingScreenObjects;
  void DestroyLoadingScreenObjects();
  // The player's, with its shadow.
  static void DestroyCharacter();

  // --- services for screens and races

  // Left alone while slow motion runs, unless that is to end.
  static void SetTimescale(float timeScale, bool killSlomo);
  static void OpenURL(std::string_view url, bool allowExternalBrowser);
  void SendAdWatchedAnalyticsAppsFlyer();

  // Warnings of the system in this session, and when the last one was heeded: real seconds since the start.
  std::int32_t onLowMemoryCount = 0;
  double onLowMemoryTime = 0;

  // --- the question for age and consent

  engine::Ref<AgeGate> ageGate;  // while it is shown
  bool waitingAgeGate = false;   // from being asked for until it closes
  // 0: age and consent; 1: consent only. Ends when it is closed.
  engine::Routine InitLoad_ConsentScreen(std::int32_t viewType) override;
  void CloseConsentScreen();
  void Ads_CheckAgeAndPerzonalizedAds(std::int32_t userAge, bool consentGiven) override;

  // --- what the base asks for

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

  // What happens when the menu stands.
  GAMESTATE OverrideGameStateOnMenuLoaded = GAMESTATE::MainMenu;
  std::string OverrideGameStateOnMenuLoadedArg;

  std::uint32_t lowMemoryHandler = 0;
};
