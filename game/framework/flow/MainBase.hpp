#pragma once

#include "engine/base/Random.hpp"
#include "engine/scene/Behaviour.hpp"
#include "engine/time/Scheduler.hpp"
#include "game/framework/core/JobQueue.hpp"
#include "game/framework/core/Quitting.hpp"
#include "game/framework/flow/RuntimeStatisticsBase.hpp"

#include <atomic>
#include <cstdint>
#include <functional>
#include <limits>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <thread>
#include <vector>

class AdEventListenerBase;
class LocalNotificationsControllerBase;
class UserDataBase;
enum class AdPlacement : std::uint8_t;
enum class AdType : std::uint8_t;
struct AdToWatch;

namespace engine {
class EventSystem;
class Label;
}  // namespace engine
namespace Quennet::Database {
class AccountData;
}
namespace Quennet::Skills {
class SkillExecuter;
}

namespace Quennet::Base {

// Why the application is paused although the player has not left.
ENUM(IgnoreApplicationPauseReason, std::int32_t, None, GooglePlayLogin, FacebookLogin, ShowAd)

// The main behaviour: one for the whole run of the application. It sets the frame clock that all game code reads, takes
// calls from other threads, holds the state of the application, and moves between the scenes. The game's Main fills in
// the virtual operations. Main thread only, where nothing else is said.
class MainBase : public engine::Behaviour {
public:
  static inline engine::Ref<MainBase> instance;

  // --- the frame clock

  static inline float deltaTime = 0;  // seconds, scaled
  static inline std::int32_t deltaTimeMillis = 0;
  static inline float unscaledDeltaTime = 0;  // seconds of real time, at most 1
  static inline std::int32_t unscaledDeltaTimeMillis = 0;
  static inline std::uint8_t byteFrameCounter = 1;  // 1 to 127, never 0
  // Limits of deltaTime, times the time scale.
  static inline float maxDeltaTime = std::numeric_limits<float>::infinity();
  static inline float minDeltaTime = 0;
  // Advances the clock: by the frame step, and by the loader as long as there is no main behaviour.
  static void FirstUpdate();

  // --- other threads

  // Any thread. At most 10,000 calls wait, a further one is lost; at most 6 run in a frame, in their order.
  static void CallOnMainThread(std::function<void()> call);
  // Any thread.
  static bool IsMainThread() { return std::this_thread::get_id() == mainThread; }
  static inline std::atomic<std::thread::id> mainThread = std::this_thread::get_id();

  // --- the state of the application

  GAMESTATE gameState() const { return RuntimeStatisticsBaseValues->gameState(); }
  void SetGameState(GAMESTATE state);
  std::unique_ptr<RuntimeStatisticsBase> RuntimeStatisticsBaseValues;
  static constexpr bool& quitting = programIsQuitting;
  static void quit();
  void doApplicationReload();

  static inline engine::Ref<engine::Camera> ActiveCamera;
  static void SetActiveCamera(engine::Ref<engine::Camera> camera) { ActiveCamera = camera; }
  static inline engine::Ref<engine::EventSystem> DummyEventSystemInstance;
  // The selected account; none before the database is loaded.
  static inline std::shared_ptr<Quennet::Database::AccountData> account;
  // None until the data handler has made it.
  static UserDataBase* UserDataInstance();
  static std::int32_t SecondsSinceEpoch();
  static std::int32_t SecondsSinceEpochNow();

  engine::Ref<Quennet::Skills::SkillExecuter> skillExecuter;
  engine::Ref<Quennet::Skills::SkillExecuter> skillExecuterNoKill;  // its skills survive ClearRunValues
  engine::MersenneTwister RandomGenerator;
  std::uint32_t randomSessionNumber = 0;
  std::string currentCulture;  // "en-US"
  void GetCurrentCultureString();

  // While the window is open, a pause and the resume after it are not taken for the player's leaving.
  void ignoreApplicationPause(bool enable, IgnoreApplicationPauseReason reason);
  bool ignoresApplicationPause() const { return _ignoreApplicationPauseTime > 0; }

  // One small job a frame, in turn.
  void AddSlowOutOfOrderLambdaJob(JobQueue::Callback callback);
  void slowDownTime(float value, float speed);

  // --- the error dialog, whose one button quits

  void ShowErrorMessage(bool show, bool isRecoverable, std::string_view headerText, std::string_view msgText);
  // The start cannot go on: only the quit is left.
  void ShowStartFailed();
  // Likewise, because the database or an archive cannot be used.
  void ShowStorageFailed();
  // Saved progress was damaged, and there was no good copy of it.
  void ShowProgressLost();
  // Something takes longer than it should: asks for patience until it is over.
  void ShowTakingLonger(bool show);
  void ErrorMessageButtonClicked();
  bool errorMessageActive = false;
  // Loads that take too long show the dialog until the last of them has finished.
  void AsyncLoadStuck();
  void StuckAsyncLoadFinished();

  // --- error reports

  // A text on the state of the game that goes with every report. Any thread.
  static void SetErrorLogMetaData(std::string key, std::string value);
  // Lends the logger these texts, their refresher and the way to the server, until the main behaviour goes.
  static void SetCustomMetadataCallback();

  // --- adverts

  void WatchAd(AdPlacement adPlacement, AdType adType, std::string arg, bool keepPausedAfterClose);
  // Interstitials are never shown: it only logs.
  void WatchInterstitialAd(AdType adType);
  void FailedToStartAd(bool clearCurrentAd);
  bool IsAdAvailable();
  bool HasEnoughTimePassedSincePreviousAd() const;
  bool IsInterstitialAdAvailable() const { return false; }
  engine::Ref<AdEventListenerBase> AdEventListener();
  bool _isAdAvailable = false;  // written by the ad listener
  // Stays until the next request replaces it.
  std::shared_ptr<AdToWatch> currentAdToWatch;

  // --- between the scenes

  // From the menu into the race; elsewhere it only logs.
  void loadLevel();
  void ReloadLevel();
  // Loads a scene behind the loading screen and waits until it stands.
  static engine::Routine LoadScene(std::string scene, bool clearRunValues);
  // No fade to black is running.
  static bool ReadyToActivateScene();
  bool menuIsLoading = false;
  bool runValueCleanOngoing = false;

  // --- what the game adds; the base does what is said here

  virtual void loadMenu();
  virtual engine::Routine MenuLoading(bool clearRunValues);
  virtual void OnIgnoreApplicationPauseStuck(IgnoreApplicationPauseReason) {}
  virtual engine::Routine InitLoad_ConsentScreen(std::int32_t viewType);
  virtual void Ads_CheckAgeAndPerzonalizedAds(std::int32_t /*userAge*/, bool /*consentGiven*/) {}
  virtual void DisableSceneObjects();                  // deactivates all roots of the active scene
  virtual engine::RoutineHandle LevelLoading_Start();  // closes all screens
  virtual engine::RoutineHandle LevelLoading_Done();
  virtual void LevelCleanup() {}
  virtual void ClearRunValues();  // ends all skills and all routines of the shared scheduler
  virtual void RunValueClearer_Done() {}
  virtual void MenuLoading_LevelStands() {}  // at once, or when a level that was on its way has come
  virtual engine::RoutineHandle MenuLoading_LoadingScreenActivated();  // closes all screens at once
  virtual bool MenuLoading_UseLoadingScreenScene();                    // once the loader of the start is gone
  virtual engine::RoutineHandle MenuLoading_Done();
  virtual void AdClosed();
  virtual void InterstitialAdClosed();
  virtual void HandleEscapeButton() {}
  virtual bool CanHandleEscapeButtonNow();
  // Adds to the text on the loading state that goes with error reports.
  virtual void SetCustomMetadata(std::string&) {}
  virtual void SendErrorMessageToServerImpl(std::int32_t /*problemId*/,
      std::string_view /*message*/,
      std::string_view /*stack*/,
      const std::vector<std::string>& /*metadataNames*/,
      const std::vector<std::string>& /*metadataValues*/) {}

  void onCreate() override { Setup(); }
  void onFrame() override { _Update(); }
  void onDestroy() override;

  FIELDS(LocalNotificationControllerBase,
      errorMessageHolder,
      errorMsgHeaderText,
      errorMsgText,
      skillExecuter,
      skillExecuterNoKill)

protected:
  virtual std::unique_ptr<RuntimeStatisticsBase> CreateRuntimeStatistics();
  virtual void Setup();
  void _Update();

  // The error dialog.
  engine::Ref<engine::SceneObject> errorMessageHolder;
  engine::Ref<engine::Label> errorMsgHeaderText;
  engine::Ref<engine::Label> errorMsgText;

private:
  void easeTimeScale();
  void advanceShaderClock();
  void checkBackKey();
  void countDownIgnoredPause();
  void CheckSlowOutOfOrderJobs();
  static void CheckCallOnMainThread();
  void resumeAfterAd(std::string_view caller);
  engine::Routine LevelLoading();
  engine::Routine LevelEntering();
  engine::Routine LevelReloading();
  engine::Routine LevelSceneLoading();

  engine::Ref<LocalNotificationsControllerBase> LocalNotificationControllerBase;

  engine::RoutineHandle levelLoad;  // from the menu, or again

  bool errorMessageRecoverable = false;
  float timescaleWhenErrorMessageActivated = 1;
  std::int32_t asyncLoadsStuckCount = 0;

  float _ignoreApplicationPauseTime = 0;  // seconds that are left of the window
  IgnoreApplicationPauseReason _ignoreApplicationPauseReason = IgnoreApplicationPauseReason::None;

  float customTime = 0;
  std::int32_t _adStarted = 0;

  bool slowTime = false;
  float slowTimeDuration = 0;
  float slowTimeValue = 1;
  float fixedTimeValue = 0.02f;
  float slowDownSpeed = 50;

  std::size_t slowOutOfOrderJobsIndex = 0;
  std::vector<JobQueue::Job> slowOutOfOrderJobs;

  std::unique_ptr<engine::Scheduler> schedulerNoKill;
};

}  // namespace Quennet::Base

using Quennet::Base::IgnoreApplicationPauseReason;
using Quennet::Base::MainBase;
