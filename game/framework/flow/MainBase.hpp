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

// Why the application is paused although the player has not left it.
ENUM(IgnoreApplicationPauseReason, std::int32_t, None, GooglePlayLogin, FacebookLogin, ShowAd)

// The central component, of which there is one until the program ends. It sets the frame clock that all game code
// reads, runs calls for other threads, holds the state of the application, and changes scenes. The game's `Main`
// overrides the virtual functions. Use it on the main thread only, unless a comment says otherwise.
class MainBase : public engine::Behaviour {
public:
  static inline engine::Ref<MainBase> instance;

  // --- the frame clock

  static inline float deltaTime = 0;  // seconds, scaled
  static inline std::int32_t deltaTimeMillis = 0;
  static inline float unscaledDeltaTime = 0;  // seconds, unscaled, at most 1
  static inline std::int32_t unscaledDeltaTimeMillis = 0;
  static inline std::uint8_t byteFrameCounter = 1;  // 1 to 127, never 0
  // Limits of `deltaTime`; they are multiplied by the time scale.
  static inline float maxDeltaTime = std::numeric_limits<float>::infinity();
  static inline float minDeltaTime = 0;
  // Updates the clock. Called in every frame by this class, or by LoadingBase while there is no instance.
  static void FirstUpdate();

  // --- other threads

  // Can be called from any thread. At most 10,000 calls can wait; more are dropped. Each frame runs at most 6 of them,
  // in their order.
  static void CallOnMainThread(std::function<void()> call);
  // Can be called from any thread.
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
  // The selected account; null until the database is loaded.
  static inline std::shared_ptr<Quennet::Database::AccountData> account;
  // Null until DataHandler has created the save data.
  static UserDataBase* UserDataInstance();
  static std::int32_t SecondsSinceEpoch();
  static std::int32_t SecondsSinceEpochNow();

  engine::Ref<Quennet::Skills::SkillExecuter> skillExecuter;
  engine::Ref<Quennet::Skills::SkillExecuter> skillExecuterNoKill;  // ClearRunValues does not end its skills
  engine::MersenneTwister RandomGenerator;
  std::uint32_t randomSessionNumber = 0;
  std::string currentCulture;  // such as "en-US"
  void GetCurrentCultureString();

  // While this is enabled, for a limited time, a pause of the application does not count as the player leaving.
  void ignoreApplicationPause(bool enable, IgnoreApplicationPauseReason reason);
  bool ignoresApplicationPause() const { return _ignoreApplicationPauseTime > 0; }

  // Adds a small job. The jobs take turns, and one of them runs per frame.
  void AddSlowOutOfOrderLambdaJob(JobQueue::Callback callback);
  void slowDownTime(float value, float speed);

  // --- the error dialog; its only button ends the program

  void ShowErrorMessage(bool show, bool isRecoverable, std::string_view headerText, std::string_view msgText);
  // For a start that has failed. The player can only quit.
  void ShowStartFailed();
  // The same, if the database or an archive cannot be used.
  void ShowStorageFailed();
  // For damaged progress of which there is no intact copy.
  void ShowProgressLost();
  // Asks the player to be patient. Call it with false when the delay is over.
  void ShowTakingLonger(bool show);
  void ErrorMessageButtonClicked();
  bool errorMessageActive = false;
  // These show the same dialog until the last load that took too long has finished.
  void AsyncLoadStuck();
  void StuckAsyncLoadFinished();

  // --- error reports

  // Sets a text on the state of the game, which is added to every error report. Can be called from any thread.
  static void SetErrorLogMetaData(std::string key, std::string value);
  // Connects the logger with these texts and with the server, until this object is destroyed.
  static void SetCustomMetadataCallback();

  // --- adverts

  void WatchAd(AdPlacement adPlacement, AdType adType, std::string arg, bool keepPausedAfterClose);
  // Only logs an error, because interstitial adverts are never shown.
  void WatchInterstitialAd(AdType adType);
  void FailedToStartAd(bool clearCurrentAd);
  bool IsAdAvailable();
  bool HasEnoughTimePassedSincePreviousAd() const;
  bool IsInterstitialAdAvailable() const { return false; }
  engine::Ref<AdEventListenerBase> AdEventListener();
  bool _isAdAvailable = false;  // set by the ad listener
  // Kept until the next request replaces it.
  std::shared_ptr<AdToWatch> currentAdToWatch;

  // --- changing scenes

  // Changes from the menu to the race. In any other state, only logs an error.
  void loadLevel();
  void ReloadLevel();
  // Loads a scene while the loading screen is shown, and ends when the scene is active.
  static engine::Routine LoadScene(std::string scene, bool clearRunValues);
  // True if no fade to black is running.
  static bool ReadyToActivateScene();
  // Fades out the black loading canvas if it is visible.
  static void LiftLoadingScreen();
  bool menuIsLoading = false;
  bool runValueCleanOngoing = false;

  // --- virtual functions for the game; the comments describe the defaults

  virtual void loadMenu();
  virtual engine::Routine MenuLoading(bool clearRunValues);
  virtual void OnIgnoreApplicationPauseStuck(IgnoreApplicationPauseReason) {}
  virtual engine::Routine InitLoad_ConsentScreen(std::int32_t viewType);
  virtual void Ads_CheckAgeAndPerzonalizedAds(std::int32_t /*userAge*/, bool /*consentGiven*/) {}
  virtual void DisableSceneObjects();                  // deactivates all root objects of the active scene
  virtual engine::RoutineHandle LevelLoading_Start();  // closes all screens
  virtual engine::RoutineHandle LevelLoading_Done();
  virtual void LevelCleanup() {}
  virtual void ClearRunValues();  // ends all skills, and all routines of the shared scheduler
  virtual void RunValueClearer_Done() {}
  virtual void MenuLoading_LevelStands() {}                            // called when no level is loading any more
  virtual engine::RoutineHandle MenuLoading_LoadingScreenActivated();  // closes all screens, without their animations
  virtual bool MenuLoading_UseLoadingScreenScene();                    // true if the start is over
  virtual engine::RoutineHandle MenuLoading_Done();
  virtual void AdClosed();
  virtual void InterstitialAdClosed();
  virtual void HandleEscapeButton() {}
  virtual bool CanHandleEscapeButtonNow();
  // Adds to the text on the loading state in error reports.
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

  // For the error dialog.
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

  engine::RoutineHandle levelLoad;  // change from the menu to a level, or the reload of a level

  bool errorMessageRecoverable = false;
  std::int32_t asyncLoadsStuckCount = 0;

  float _ignoreApplicationPauseTime = 0;  // seconds until a pause counts again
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
