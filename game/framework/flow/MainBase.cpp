/*
 * Drives the frame step of the whole game and holds the services that other code reaches through
 * one instance. Each step first settles the time scale and the frame times, then handles the back
 * key, the limit for ignored pauses, the calls requested by other threads and one slow job. Setup
 * must create the statistics before it sets the first state, and sets the instance before it
 * installs the reporter, whose functions use it. The rest keeps shared state in balance: the error
 * dialog, the count of stuck loads, and the pause around an advert, which each way of ending it
 * must undo.
 */
#include "game/framework/flow/MainBase.hpp"

#include "engine/app/Application.hpp"
#include "engine/base/Hash.hpp"
#include "engine/base/Registration.hpp"
#include "engine/graphics/Graphics.hpp"
#include "engine/scene/Scenes.hpp"
#include "engine/time/Clocks.hpp"
#include "engine/time/Scheduler.hpp"
#include "engine/time/Time.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Touches.hpp"
#include "game/devtools/skills/SkillExecuter.hpp"
#include "game/framework/config/SettingsBase.hpp"
#include "game/framework/core/CrashCapture.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/ApplicationReload.hpp"
#include "game/framework/flow/LocalNotificationsController.hpp"
#include "game/framework/input/InputHandlerBase.hpp"
#include "game/framework/resources/ResLoadBase.hpp"
#include "game/net/session/NetworkPacketHandler.hpp"
#include "game/persistence/save/DataHandlerBase.hpp"
#include "game/presentation/audio/AudioSystem.hpp"
#include "game/services/ads/AdEventListenerBase.hpp"
#include "game/services/ads/AdRewardActionHelper.hpp"
#include "game/services/ads/AdToWatch.hpp"
#include "game/services/ads/module/AdsModule.hpp"
#include "game/services/analytics/Analytics.hpp"
#include "game/ui/events/EventHandlerBase.hpp"
#include "game/ui/screens/GUIPanelsBase.hpp"
#include "game/util/Tools.hpp"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <deque>
#include <mutex>

using engine::Time;

namespace Quennet::Base {

COMPONENT(MainBase, engine::Behaviour);
OPERATION(MainBase, ErrorMessageButtonClicked);

namespace {

// In seconds, so 50 steps per second. Restored when slow motion ends.
constexpr float normalPhysicsStep = 0.02f;

// Returns whole milliseconds. The remainder is kept in `fraction` and added in the next frame.
std::int32_t wholeMillis(float seconds, float& fraction) {
  const float milliseconds = seconds * 1000;
  const float whole = std::trunc(milliseconds);
  // Frames of 16.7 ms give 16, 17 and 17. The remainder is 0.7 after the first, then 1.4, of which
  // 1 is paid out and 0.4 kept, then 1.1. The sum is 50, where plain truncation would give 48 and
  // let the millisecond clock fall behind.
  const float rest = fraction + (milliseconds - whole);
  const float extra = std::trunc(rest);
  fraction = rest - extra;
  return static_cast<std::int32_t>(whole + extra);
}

// The two clocks need separate remainders, because they advance by different amounts when the time
// scale is not 1.
float deltaTimeMillisFraction = 0;
float unscaledDeltaTimeFraction = 0;

// The calls that other threads have requested.
class CallList {
public:
  // When the list is full, a new call is dropped without a message, so a caller can't rely on its
  // call being run.
  static constexpr std::size_t mostWaiting = 10'000;

  void add(std::function<void()> call) {
    const std::lock_guard lock(mutex);
    if (calls.size() >= mostWaiting) return;
    calls.push_back(std::move(call));
    waiting = true;
  }
  // Returns an empty function if no call is waiting.
  std::function<void()> take() {
    // A call that is added just after this check is found the next time. Only one thread may take
    // calls: a second one could remove the last call between the check and the lock, and front()
    // would then read an empty list.
    if (!waiting) return {};
    const std::lock_guard lock(mutex);
    std::function<void()> call = std::move(calls.front());
    calls.pop_front();
    waiting = !calls.empty();
    // The caller runs the function after the lock is released, so a call may itself request
    // further calls without a deadlock.
    return call;
  }

private:
  std::mutex mutex;
  std::deque<std::function<void()>> calls;
  std::atomic<bool> waiting = false;  // avoids locking the mutex if nothing is waiting
};

// Never destroyed, because threads may call until the program ends.
CallList& callOnMainThreadList() {
  static auto* const list = new CallList;
  return *list;
}

// The texts that are added to every error report.
std::map<std::string, std::string> errorReportingMetaDatas;

// Gives one line "key: value" for each entry, in the order of the keys, with no line break at the
// end.
std::string errorReportingMetaDatasString() {
  std::string text;
  for (const auto& [key, value] : errorReportingMetaDatas)
    text.append(text.empty() ? "" : "\n").append(key).append(": ").append(value);
  return text;
}

void refreshMetadata() {
  MainBase& main = *MainBase::instance;
  std::string loading;
  // The override appends its own parts first, and the common parts follow in the same text.
  main.SetCustomMetadata(loading);
  loading += "mL" + std::to_string(main.menuIsLoading) + " gs" + std::to_string(engine::toInt(main.gameState())) +
             " q" + std::to_string(MainBase::quitting) + " cu-" + main.currentCulture;
  MainBase::SetErrorLogMetaData("loading", std::move(loading));
  if (GUIPanelsBase::_instance) MainBase::SetErrorLogMetaData("panels", GUIPanelsBase::_instance->ActivePanelsDebug());
}

void sendErrorMessageToServer(std::string_view message, std::string_view stack) {
  // Depends only on the stack, so errors from the same place share a number even if their messages
  // differ. Errors without a stack all get 0.
  const std::int32_t problemId = stack.empty() ? 0 : engine::hash(stack);
  std::vector<std::string> names, values;
  for (const auto& [key, value] : errorReportingMetaDatas) {
    names.push_back(key);
    values.push_back(value);
  }
  // Added to the copies and not to the map, so the frame does not stay behind as a permanent
  // entry.
  names.push_back("frame");
  values.push_back(std::to_string(Log::FrameCount));
  MainBase::instance->SendErrorMessageToServerImpl(problemId, message, stack, names, values);
}

constexpr Log::Reporter reporter = {
    MainBase::IsMainThread,
    MainBase::CallOnMainThread,
    refreshMetadata,
    errorReportingMetaDatasString,
    sendErrorMessageToServer,
};

}  // namespace

// --- creation

void MainBase::Setup() {
  // Must come before SetGameState, which passes the state on to this object.
  RuntimeStatisticsBaseValues = CreateRuntimeStatistics();
  SetGameState(GAMESTATE::Init);
  instance = this;
  engine::keepAcrossScenes(&object());
  if (skillExecuter) {
    // Routines on the shared scheduler are ended by ClearRunValues.
    skillExecuter->routineScheduler = &engine::Scheduler::shared();
    skillExecuter->isPersistent = true;
  }
  if (skillExecuterNoKill) {
    // A scheduler of its own keeps these routines out of reach of ClearRunValues, which ends only
    // those of the shared one.
    schedulerNoKill = std::make_unique<engine::Scheduler>();
    skillExecuterNoKill->routineScheduler = schedulerNoKill.get();
    skillExecuterNoKill->isPersistent = true;
  }
  const auto randomNumber = [] { return static_cast<std::uint32_t>(engine::Random::range(INT32_MIN, INT32_MAX)); };
  RandomGenerator = engine::MersenneTwister(randomNumber());
  randomSessionNumber = randomNumber();
  GetCurrentCultureString();
  SetCustomMetadataCallback();
}

void MainBase::SetCustomMetadataCallback() { Log::setReporter(&reporter); }

// The reporter's functions use the instance, so Log must not call them once this object is gone.
void MainBase::onDestroy() { Log::setReporter(nullptr); }

std::unique_ptr<RuntimeStatisticsBase> MainBase::CreateRuntimeStatistics() {
  return std::make_unique<RuntimeStatisticsBase>();
}

void MainBase::GetCurrentCultureString() {
  const engine::System::Locale locale = engine::System::locale();
  currentCulture = locale.language.empty() ? "??" : locale.language;
  if (!locale.country.empty()) currentCulture += "-" + locale.country;
}

// --- the frame step

void MainBase::_Update() {
  // The order matters. The time scale is eased before FirstUpdate reads it, and the frame times
  // are ready before the back key, the waiting calls and the jobs run code that may use them.
  easeTimeScale();
  advanceShaderClock();
  FirstUpdate();
  checkBackKey();
  if (ResLoadBase::_instance) ResLoadBase::_instance->FirstUpdate();
  countDownIgnoredPause();
  CheckCallOnMainThread();
  CheckSlowOutOfOrderJobs();
}

// Only stores the targets. easeTimeScale approaches them in the following frames.
void MainBase::slowDownTime(float value, float speed) {
  slowTimeValue = value;
  slowDownSpeed = speed;
  fixedTimeValue = 0.001f;
  slowTime = true;
}

void MainBase::easeTimeScale() {
  if (!slowTime) return;
  // Counted in real time, so the slowed clock does not lengthen the slow motion.
  slowTimeDuration -= Time::unscaledFrameTime();
  const float step = Time::frameTime() * slowDownSpeed;
  // With scale 1, target 0.2, speed 10 and a frame of 0.02 seconds, `step` is 0.2. The scale moves
  // by a tenth of the way to 0.92, and the physics step by a fifth, from 0.02 to 0.0162.
  Time::setTimeScale(engine::lerp(Time::timeScale(), slowTimeValue, step * 0.5f));
  Time::setPhysicsStep(engine::lerp(Time::physicsStep(), fixedTimeValue, step));
  // Slow motion ends when the scale is within 0.1 of its target and the duration has run out.
  // Normal time then returns at once, without easing.
  if (std::abs(Time::timeScale() - slowTimeValue) >= 0.1f || slowTimeDuration >= 0) return;
  Time::setTimeScale(1);
  Time::setPhysicsStep(normalPhysicsStep);
  slowTime = false;
}

void MainBase::advanceShaderClock() {
  constexpr float period = 100;
  constexpr std::int32_t shader_id_customTime = engine::Graphics::propertyId("_CustomTime");
  customTime += Time::frameTime();
  // Keeps the value small, since a float loses precision as it grows. Subtracting instead of
  // setting 0 keeps the part beyond the period: 100.01 becomes 0.01.
  if (customTime >= period) customTime -= period;
  engine::Graphics::setGlobalFloat(shader_id_customTime, customTime);
}

void MainBase::FirstUpdate() {
  ++Log::FrameCount;
  const int next = byteFrameCounter + 1;
  // Runs from 1 to 127 and then continues with 1, so it skips 0: after 127, `next` is 128, which
  // gives 0 + 1.
  byteFrameCounter = static_cast<std::uint8_t>(next % 128 + next / 128);

  const float scale = Time::timeScale();
  // The limits shrink with the time scale. With a scale of 0.5 and a maximum of 0.1, a frame
  // counts for at most 0.05 seconds. A stopped clock gives exactly 0.
  deltaTime = scale == 0 ? 0 : std::max(std::min(Time::frameTime(), scale * maxDeltaTime), scale * minDeltaTime);
  deltaTimeMillis = wholeMillis(deltaTime, deltaTimeMillisFraction);
  // A long stall counts as one second at most, so timers don't jump ahead.
  unscaledDeltaTime = std::min(Time::unscaledFrameTime(), 1.0f);
  unscaledDeltaTimeMillis = wholeMillis(unscaledDeltaTime, unscaledDeltaTimeFraction);
}

void MainBase::checkBackKey() {
  if (!engine::backKeyWentDown()) return;
  // Something else has already used the input of this frame. WatchAd, for example, raises this
  // counter.
  if (InputHandlerBase::instance && InputHandlerBase::instance->inputUsedForFrame > 0) return;
  if (EventHandlerBase::_instance)
    EventHandlerBase::_instance->EventReceivedTarget(Quennet::Input::ID::Button_Back, "", &object());
}

void MainBase::countDownIgnoredPause() {
  if (_ignoreApplicationPauseTime <= 0) return;
  // One frame takes off at most a second. A long time during which no frames run therefore hardly
  // uses up the limit.
  _ignoreApplicationPauseTime -= std::min(Time::unscaledFrameTime(), 1.0f);
  if (_ignoreApplicationPauseTime > 0) return;
  // The reason is reset before the handler runs, so a new reason set by the handler is not
  // overwritten.
  OnIgnoreApplicationPauseStuck(std::exchange(_ignoreApplicationPauseReason, IgnoreApplicationPauseReason::None));
}

void MainBase::CallOnMainThread(std::function<void()> call) { callOnMainThreadList().add(std::move(call)); }

void MainBase::CheckCallOnMainThread() {
  // Spreads a burst over several frames: 20 waiting calls need 4. A call that is added by a
  // running one may still run in this frame, within the limit.
  constexpr int mostInAFrame = 6;
  for (int i = 0; i < mostInAFrame; ++i) {
    const std::function<void()> call = callOnMainThreadList().take();
    if (!call) return;
    // An exception from one call must not end the frame step or keep the other calls from running.
    try {
      call();
    } catch (const std::exception& exception) {
      const std::string stack = engine::currentExceptionStack();
      Log::WriteError(std::string("Call on main thread exception ") + exception.what() + "\n" + stack);
    }
  }
}

void MainBase::AddSlowOutOfOrderLambdaJob(JobQueue::Callback callback) {
  slowOutOfOrderJobs.push_back(std::make_shared<JobQueueJobs::MethodCall>(std::move(callback)));
}

// Gives one job one update per frame, in turn. When a job is done, `next` goes back by one,
// because its successor moves into its place. If that was the last job, the index lies just past
// the end, so the next frame runs no job and sets it to 0. Jobs added during an update go to the
// end, so the index used for erasing stays right.
void MainBase::CheckSlowOutOfOrderJobs() {
  const std::size_t count = slowOutOfOrderJobs.size();
  std::size_t next = slowOutOfOrderJobsIndex + 1;
  if (slowOutOfOrderJobsIndex < count) {
    // A copy, because the job may add other jobs.
    const JobQueue::Job job = slowOutOfOrderJobs[slowOutOfOrderJobsIndex];
    try {
      job->LastStatus = job->Update(nullptr);
    } catch (const std::exception& exception) {
      Log::WriteException(exception);
      // A job that throws counts as done and is removed. Otherwise it would get another turn and
      // could throw again.
      job->LastStatus = JobQueue::JobBase::UPDATE_STATUS::Done;
    }
    if (job->IsDone()) slowOutOfOrderJobs.erase(slowOutOfOrderJobs.begin() + static_cast<std::ptrdiff_t>(--next));
  }
  slowOutOfOrderJobsIndex = next < count ? next : 0;
}

// --- the state of the application

void MainBase::SetGameState(GAMESTATE state) {
  // Setting the present state again must not cancel the player's touches.
  if (state == gameState()) return;
  RuntimeStatisticsBaseValues->SetGameState(state);
  // A touch that began in the old state should not act in the new one.
  if (InputHandlerBase::instance) InputHandlerBase::instance->IgnoreAllCurrentTouches();
}

void MainBase::quit() {
  quitting = true;
  if (instance) instance->menuIsLoading = true;  // stops all changes of scenes
  engine::Application::instance().quit();
}

void MainBase::doApplicationReload() {
  engine::SceneObject::create("Application reload")->addComponent<ApplicationReload>();
}

// Null as long as there is no data handler or it has no user data, so callers must check it.
UserDataBase* MainBase::UserDataInstance() {
  return DataHandlerBase::_instance ? DataHandlerBase::_instance->userDataBase.get() : nullptr;
}

std::int32_t MainBase::SecondsSinceEpoch() { return Tools::getSecondsSinceEpoch(); }
std::int32_t MainBase::SecondsSinceEpochNow() { return Tools::getSecondsSinceEpochNow(); }

void MainBase::ignoreApplicationPause(bool enable, IgnoreApplicationPauseReason reason) {
  if (enable) {
    // The limit in seconds after which countDownIgnoredPause gives up waiting. An advert gets more
    // time than other reasons.
    _ignoreApplicationPauseTime = reason == IgnoreApplicationPauseReason::ShowAd ? 120.0f : 30.0f;
    _ignoreApplicationPauseReason = reason;
    return;
  }
  _ignoreApplicationPauseTime = 0;
  if (SettingsBase::_instance->featuresAssetBase->networking && NetworkPacketHandler::instance)
    NetworkPacketHandler::instance->sendPing(0, nullptr, true);
}

// --- the error dialog

void MainBase::ShowErrorMessage(bool show, bool isRecoverable, std::string_view headerText, std::string_view msgText) {
  // While the dialog is active, a further request is ignored if the active error is final or the
  // new one is recoverable. Repeated reports therefore don't hold the clocks again.
  if (show && errorMessageActive && (!errorMessageRecoverable || isRecoverable)) return;
  errorMessageActive = show;
  errorMessageRecoverable = isRecoverable;
  // Without the dialog object nothing can be shown to the player, so the program ends instead.
  if (!errorMessageHolder) {
    quit();
    return;
  }
  engine::Clocks::hold(show);  // a pause may begin or end below the dialog
  const bool visible = errorMessageHolder->activeSelf();
  if (show && !visible) {
    errorMsgHeaderText->setText(headerText);
    errorMsgText->setText(msgText);
    errorMessageHolder->setActive(true);
  } else if (!show && visible) {
    errorMessageHolder->setActive(false);
  }
}

void MainBase::ShowStartFailed() {
  ShowErrorMessage(true, false, "ERROR", "Something went wrong. Please restart your game");
}

void MainBase::ShowStorageFailed() {
  ShowErrorMessage(
      true, false, "ERROR", "Something went wrong. Please restart your game and ensure enough free disk space");
}

void MainBase::ShowProgressLost() {
  ShowErrorMessage(
      true, false, "ERROR", "Your saved progress was damaged and could not be recovered. Please restart your game");
}

void MainBase::ShowTakingLonger(bool show) {
  ShowErrorMessage(show, true, "", "Something is taking longer than usual. Please wait or restart your game");
}

void MainBase::ErrorMessageButtonClicked() { quit(); }

void MainBase::AsyncLoadStuck() {
  // Only the first stuck load opens the dialog. With two stuck loads it stays open until both have
  // finished.
  if (asyncLoadsStuckCount <= 0) {
    asyncLoadsStuckCount = 0;
    ShowTakingLonger(true);
  }
  ++asyncLoadsStuckCount;
}

void MainBase::StuckAsyncLoadFinished() {
  // The count never stays below 0, so an extra call can't upset the next pair.
  if (--asyncLoadsStuckCount > 0) return;
  asyncLoadsStuckCount = 0;
  ShowTakingLonger(false);
}

void MainBase::SetErrorLogMetaData(std::string key, std::string value) {
  // The map has no lock, so only the main thread may change it. The texts are moved into the call,
  // because it runs after this function has returned.
  if (!IsMainThread())
    return CallOnMainThread([key = std::move(key), value = std::move(value)] { SetErrorLogMetaData(key, value); });
  // Must come before the next line, which moves the value away.
  CrashCapture::instance->setMetadata(key, value);
  errorReportingMetaDatas[key] = std::move(value);
}

// --- adverts

engine::Ref<AdEventListenerBase> MainBase::AdEventListener() { return AdEventListenerBase::Instance(); }

bool MainBase::HasEnoughTimePassedSincePreviousAd() const {
  // The absolute value also lets time pass if the clock was set back: a start at 1000 and a
  // present time of 400 count as 600 seconds. The subtraction uses 64 bits, so it can't overflow.
  const auto passed = std::abs(static_cast<std::int64_t>(SecondsSinceEpoch()) - _adStarted);
  return static_cast<float>(passed) >= SettingsBase::_instance->generalAssetsSettings->delayBetweenAds;
}

bool MainBase::IsAdAvailable() {
  return AdEventListener()->object().activeInHierarchy() && HasEnoughTimePassedSincePreviousAd() && _isAdAvailable;
}

void MainBase::WatchAd(AdPlacement adPlacement, AdType adType, std::string arg, bool keepPausedAfterClose) {
  // Counts the click even if no advert is available.
  Analytics::Instance->AdClicked(adPlacement, adType);
  if (!IsAdAvailable()) return;
  // Set before the advert is shown, so an attempt that fails also starts the waiting time again.
  _adStarted = SecondsSinceEpoch();
  if (adType != AdType::video) Log::WriteError("Unhandled adType " + engine::nameOf(adType));
  currentAdToWatch = std::make_shared<AdToWatch>(adPlacement, adType, std::move(arg), keepPausedAfterClose);
  if (InputHandlerBase::instance) ++InputHandlerBase::instance->inputUsedForFrame;
  Log::SetCustomMetaData();
  DataHandlerBase::_instance->savePlayerData();

  // Must be set before any of the ways to end the advert, because resumeAfterAd refuses to resume
  // a game that is not marked as paused.
  currentAdToWatch->gamePaused = true;
  Time::setTimeScale(0);
  if (AudioSystem::instance) AudioSystem::instance->pauseSounds();
  ignoreApplicationPause(true, IgnoreApplicationPauseReason::ShowAd);
  if (AdsModule::ShowRewardedVideo("DefaultRewardedVideo")) return;
  // No event will follow that could end the pause.
  ignoreApplicationPause(false, IgnoreApplicationPauseReason::ShowAd);
  // The advert is not cleared here, because the next line still needs it.
  FailedToStartAd(false);
  AdRewardActionHelper::Withhold(*currentAdToWatch);
}

void MainBase::resumeAfterAd(std::string_view caller) {
  if (!currentAdToWatch->gamePaused) {
    Log::WriteError(std::string(caller) + " game not paused for ad");
    return;
  }
  // With keepPausedAfterClose the time scale is left as it is, and other code must start the clock
  // again. The sounds resume in both cases.
  if (!currentAdToWatch->keepPausedAfterClose) Time::setTimeScale(1);
  if (AudioSystem::instance) AudioSystem::instance->unpauseSounds();
}

void MainBase::AdClosed() {
  // Unlike InterstitialAdClosed, this keeps currentAdToWatch, so it can still be read after the
  // advert has closed.
  if (currentAdToWatch)
    resumeAfterAd("AdClosed");
  else
    Log::WriteError("AdClosed currentAdToWatch null");
}

void MainBase::InterstitialAdClosed() {
  if (currentAdToWatch)
    resumeAfterAd("InterstitialAdClosed");
  else
    Log::WriteError("InterstitialAdClosed currentAdToWatch null");
  currentAdToWatch = nullptr;
}

void MainBase::FailedToStartAd(bool clearCurrentAd) {
  if (currentAdToWatch) resumeAfterAd("FailedToStartAd");
  if (clearCurrentAd) currentAdToWatch = nullptr;
}

void MainBase::WatchInterstitialAd(AdType adType) {
  if (adType != AdType::interstitial) Log::WriteError("Unhandled adType " + engine::nameOf(adType));
  Log::WriteError("Tried to show interstitial ad when ad was not available");
}

// --- defaults of virtual functions

engine::Routine MainBase::InitLoad_ConsentScreen(std::int32_t) { co_return; }

void MainBase::DisableSceneObjects() {
  // Disabling the roots is enough, since their children are inactive in the hierarchy with them.
  for (const engine::Ref<engine::SceneObject> root : engine::Scenes::roots()) root->setActive(false);
}

void MainBase::ClearRunValues() {
  // Skills are ended before the scheduler that runs their routines is emptied.
  // RunValueClearer_Done comes last, so routines it starts are not ended here.
  if (skillExecuter) skillExecuter->KillAllSkills();
  engine::Scheduler::shared().killAll();
  RunValueClearer_Done();
}

bool MainBase::CanHandleEscapeButtonNow() {
  // The key is refused while a panel is loading or the scene changes. quit() also sets
  // menuIsLoading, so it has no effect then either.
  return EventHandlerBase::_instance && GUIPanelsBase::_instance &&
         GUIPanelsBase::_instance->ongoingPanelLoad == GUIPANEL::None && !menuIsLoading;
}

}  // namespace Quennet::Base
