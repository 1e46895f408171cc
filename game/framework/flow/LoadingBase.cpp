/*
 * Takes the program from its first scene to the home screen. _Awake prepares the progress weights
 * and keeps the needed objects across scenes, _Start checks that the required instances exist, and
 * InitLoad then works through the phases in order, ending each with LoadDone. The order matters:
 * the save is read from the open database, the age check reads the save, and the init scene comes
 * from the archives. Meanwhile _Update draws the bar from the present phase and the time spent in
 * it, and logo_show plays the logo beside it. If a required part fails to load, InitLoad ends
 * early.
 */
#include "game/framework/flow/LoadingBase.hpp"

#include "engine/animation/ClipPlayer.hpp"
#include "engine/app/Application.hpp"
#include "engine/base/Files.hpp"
#include "engine/base/Registration.hpp"
#include "engine/content/Archive.hpp"
#include "engine/content/UnusedAssets.hpp"
#include "engine/graphics/Camera.hpp"
#include "engine/time/Time.hpp"
#include "engine/ui/Controls.hpp"
#include "engine/ui/Touches.hpp"
#include "game/framework/config/FeatureOnOffAssetBase.hpp"
#include "game/framework/config/SettingsBase.hpp"
#include "game/framework/config/SettingsFile.hpp"
#include "game/framework/core/CrashCapture.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/framework/flow/StallTimer.hpp"
#include "game/framework/input/DummyEventSystemBase.hpp"
#include "game/framework/input/InputHandlerBase.hpp"
#include "game/framework/resources/ResLoadBase.hpp"
#include "game/net/session/NetworkPacketHandler.hpp"
#include "game/persistence/database/Database.hpp"
#include "game/persistence/save/DataHandler.hpp"
#include "game/persistence/tables/SaveData.hpp"
#include "game/presentation/audio/AudioHandler.hpp"
#include "game/presentation/audio/AudioSystem.hpp"
#include "game/services/analytics/Analytics.hpp"
#include "game/ui/events/EventHandlerBase.hpp"
#include "game/ui/text/Loc.hpp"
#include "game/util/Tools.hpp"

#include <algorithm>
#include <numeric>
#include <stdexcept>

using engine::nextFrame;
using engine::Time;
using Quennet::Database::KeyValueDevice;

COMPONENT(LoadingBase, engine::Behaviour);

namespace {

// Relies on the slider lying exactly two levels below the canvas object. A change to that
// hierarchy must be matched here, because the result is both kept across scenes and destroyed.
engine::SceneObject& canvasOf(const engine::Slider& slider) { return slider.transform().parent()->parent()->object(); }

}  // namespace

// --- before the first frame

void LoadingBase::_Awake() {
  _instance = this;
  CrashCapture::instance->setCapturesExceptions(true);
  Log::ExceptionsToLog = Log::maxReports;
  MyMainCamera = &transform();
  MainBase::ActiveCamera = getComponent<engine::Camera>();
  // Must run before the first LoadDone, which adds these weights to the bar.
  UpdateLoadInfos();
  engine::keepAcrossScenes(&canvasOf(*LoadingSlider));
  engine::keepAcrossScenes(&object());
}

void LoadingBase::_Start() {
  DummyEventSystemBase::create();
  CurrentProgress = LoadProgress::Start;
  MainBase::mainThread = std::this_thread::get_id();

  // InitLoad uses these objects without checking them again, so the start must not go on if one is
  // missing.
  const bool complete = DataHandlerBase::_instance && SettingsBase::_instance &&
                        DataHandlerBase::_instance->userDataBase && Analytics::Instance;
  if (!complete) {
    if (MainBase::instance)
      MainBase::instance->ShowStartFailed();
    else
      MainBase::quit();
    return;
  }
  engine::setLogHook(Log::HandleLog);
  startRoutine(InitLoad());
  writeLicenseNotice();
}

// Writes the licences of the libraries in the program to the data folder, for users who look there.
void LoadingBase::writeLicenseNotice() {
  if (!LicenseFileAndroid && !LicenseFileiOS) return;
  // The text always comes from the Android asset, so having only the iOS one counts as an error,
  // while having neither is silently accepted.
  if (!LicenseFileAndroid) {
    Log::WriteError("No License file found for Android! ");
    return;
  }
  try {
    const std::filesystem::path file = engine::System::persistentFolder() / "license.txt";
    const std::string& text = LicenseFileAndroid->text;
    // Compares the bytes first, so the file is replaced only if its content differs.
    if (engine::readFile(file) != std::vector<std::uint8_t>(text.begin(), text.end())) engine::replaceFile(file, text);
  } catch (const std::exception& exception) {
    Log::WriteError(std::string("License file load failed! ") + exception.what());
  }
}

// --- the progress bar

void LoadingBase::SetLoadInfoValues() {
  using enum LoadProgress;
  // Only the proportions matter for the bar. These estimates add up to 23870 ms, so with nothing
  // else estimated AssetBundlesLoaded gets 15000 / 23870, about 63% of the bar. A phase with 0
  // takes no room on it.
  constexpr std::pair<LoadProgress, std::int32_t> estimates[] = {
      {LoadDatabase1, 300},
      {LoadDatabase2, 120},
      {UserDataLoaded, 50},
      {TranslationsLoaded, 100},
      {AgeGateDone, 0},
      {AnalyticsStarted, 0},
      {ConnectedToServer, 300},
      {AssetBundlesLoaded, 15000},
      {InitSceneLoadDone, 1500},
      {InitSceneActivated, 3500},
      {MainMenuActivated, 3000},
  };
  for (const auto& [phase, millis] : estimates) loadInfo(phase).estimatedMillis = millis;
}

void LoadingBase::UpdateLoadInfos() {
  SetLoadInfoValues();
  const auto add = [](std::int32_t sum, const LoadProgressInfo& info) { return sum + info.estimatedMillis; };
  const auto sum = static_cast<float>(std::accumulate(loadInfos.begin(), loadInfos.end(), 0, add));
  for (LoadProgressInfo& info : loadInfos) info.weight = static_cast<float>(info.estimatedMillis) / sum;
}

LoadingBase::LoadProgressInfo& LoadingBase::loadInfo(LoadProgress progress) {
  // A negative value becomes a huge index in this conversion, so the check below sends it to entry
  // 0, just like a value past the end.
  const auto index = static_cast<std::size_t>(engine::toInt(progress));
  return loadInfos[index < loadInfos.size() ? index : 0];
}

// Moves the bar through the part of the present phase within the estimated time, then waits at the end of this part.
void LoadingBase::_Update() {
  // In seconds. A frame that blocks for 3 seconds counts as 0.2, so the bar doesn't jump. LoadDone
  // reads the same counter, so its measured times are capped per frame, too.
  constexpr float mostOfAFrame = 0.2f;
  if (LoadingSlider) {
    currentProgressElapsed += std::min(Time::unscaledFrameTime(), mostOfAFrame);
    if (CurrentProgress == LoadProgress::MainMenuActivated) {
      LoadingSlider->setValue(1);
    } else {
      // CurrentProgress is the last finished phase, so the work now going on belongs to the one
      // after it. This needs enum values without gaps.
      const auto next = static_cast<LoadProgress>(engine::toInt(CurrentProgress) + 1);
      const float seconds = static_cast<float>(GetEstimateLoadTime(next)) / 1000;
      // After 0.15 of an estimated 0.3 seconds the fraction is 0.5, and past the estimate it stays
      // at 1. An estimate of 0 gives 0 and avoids a division by zero.
      const float fraction = seconds > 0 ? std::min(currentProgressElapsed / seconds, 1.0f) : 0;
      LoadingSlider->setValue(SliderValue + GetProgressIncrement(next) * fraction);
    }
  }
  if (!MainBase::instance) MainBase::FirstUpdate();
}

// Ends the given phase. Call it once per phase and in enum order, because each call adds the
// weight of the phase to SliderValue, the point from which _Update draws the next part.
void LoadingBase::LoadDone(LoadProgress progress) {
  LoadProgressInfo& info = loadInfo(progress);
  info.actualMillis = static_cast<std::int32_t>(currentProgressElapsed * 1000);
  currentProgressElapsed = 0;
  CurrentProgress = progress;
  SliderValue += info.weight;
}

void LoadingBase::PrintActualLoadTimes() {
  std::string text = "load times";
  for (std::size_t i = 1; i < loadInfos.size(); ++i)
    text +=
        "\n" + engine::nameOf(static_cast<LoadProgress>(i)) + " millis " + std::to_string(loadInfos[i].actualMillis);
  Log::WriteDebug(text);
}

// True with at least three fingers on the screen.
bool LoadingBase::CheckDebugWindowOnlyMode() { return engine::touches().size() > 2; }

void LoadingBase::DestroyLoadingCanvas() {
  if (LoadingSlider) engine::destroy(&canvasOf(*LoadingSlider));
  // _Update and logo_show test this reference, so clearing it stops the first from moving the bar
  // and ends the wait of the second.
  LoadingSlider = {};
}

// --- the start

engine::Routine LoadingBase::InitLoad() {
  using enum LoadProgress;
  const engine::Ref<MainBase> main = MainBase::instance;
  const engine::Ref<DataHandlerBase> dataHandler = DataHandlerBase::_instance;
  const engine::Ref<SettingsBase> settings = SettingsBase::_instance;
  startRoutine(logo_show());
  co_await nextFrame;

  currentProgressElapsed = 0;
  LoadingSlider->object().setActive(true);
  const engine::Ref<engine::SceneObject> databaseObject = engine::SceneObject::create("db");
  engine::keepAcrossScenes(databaseObject);
  const engine::Ref<Database> database = databaseObject->addComponent<Database>();
  database->applicationQuitExternalControl = true;  // DataHandler closes the database after the last save
  co_await database->load1();
  LoadDone(LoadDatabase1);
  co_await database->load2();
  LoadDone(LoadDatabase2);

  co_await LoadUserSaveFromDatabase();
  dataHandler->CheckPluginUserIdInitialized();
  LoadDone(UserDataLoaded);
  Log::SetCustomMetaData();

  co_await LoadTranslations();
  if (!Loc::instance) {
    main->ShowStartFailed();
    co_return;
  }
  LoadDone(TranslationsLoaded);

  UserDataBase& userData = *dataHandler->userDataBase;
  // An age of 0 means that none has been stored yet. Game time stands still until the consent
  // screen is finished, and saveChanged passes the change on to saveDataLoaded further down.
  if (userData.getInt(IntValues::UserAge) == 0) {
    Main::SetTimescale(0, false);
    saveChanged = true;
    co_await main->InitLoad_ConsentScreen(0);
    Main::SetTimescale(1, false);
  }
  LoadDone(AgeGateDone);
  Log::SetCustomMetaData();
  // Counted before the save below, so that the new value is part of it.
  userData.modifyInt(IntValues::LaunchCount, 1);

  // This routine runs on `main`, because it continues after this object was destroyed.
  const auto analyticsReady = std::make_shared<JobQueueJobs::IntReference>();
  // The counter is shared between this routine and the one on `main`, so it stays alive until both
  // have let go of it.
  main->startRoutine(settings->InitErrorTrackingPlugins(userData.guidString, true, analyticsReady));
  while (analyticsReady->Value == 0) co_await nextFrame;
  LoadDone(AnalyticsStarted);
  dataHandler->savePlayerData({.asyncSave = true, .sendToServer = true});

  // Started before connecting and awaited afterwards, so that both run side by side and the slower
  // one sets the waiting time.
  const engine::RoutineHandle archives = startRoutine(ResLoadBase::LoadBuiltinAssetBundles());
  co_await connect();
  LoadDone(ConnectedToServer);
  co_await archives;
  if (!ResLoadBase::bundledScenes->myBundle) co_return;  // the error dialog is already open
  LoadDone(AssetBundlesLoaded);
  engine::unloadUnusedAssets(engine::Unloading::Stale);

  // Detached first, so that the audio object can outlive its former parent when the scene changes.
  AudioHandler::Instance->MyTransform->setParent({});
  engine::keepAcrossScenes(&AudioHandler::Instance->object());

  // Loading and activation are separate phases on the bar. The first wait therefore ends at 0.9,
  // and only after allowActivation does the second one wait for done.
  engine::SceneLoad loadScene = ResLoadBase::LoadBundledSceneAsync("init");
  while (loadScene.progress() < 0.9f) co_await nextFrame;
  LoadDone(InitSceneLoadDone);
  loadScene.allowActivation();
  while (!loadScene.done()) co_await nextFrame;
  engine::unloadUnusedAssets(engine::Unloading::Stale);
  co_await nextFrame;

  // Read from an archive, so this can't come before the wait for the archives above.
  const auto features = ResLoadBase::LoadBundleAsset<FeatureOnOffAssetBase>("XFiles/Features", ".asset", 0);
  if (!features) {
    main->ShowStartFailed();
    co_return;
  }
  SettingsFile::applyTo(*features);
  InputHandlerBase::instance->Warmup();
  const engine::Ref<ResLoadBase> resLoad = ResLoadBase::_instance;
  co_await resLoad->ShaderWarmup.WarmupShaders();
  while (!InitSceneAllDone()) co_await nextFrame;
  // From here on the database goes wherever this parent goes. ApplicationReload has to detach it
  // before it deactivates the old objects.
  databaseObject->transform().setParent(&resLoad->transform());
  co_await ApplySettingsFromDatabase();
  settings->saveDataLoaded(true, saveChanged);
  LoadDone(InitSceneActivated);

  const float extraSeconds = settings->featuresAssetBase->SplashScreenExtraTime;
  if (extraSeconds > 0.1f) co_await engine::realSeconds(extraSeconds);
  co_await main->startRoutine(main->MenuLoading(false));
  co_await nextFrame;
  engine::unloadUnusedAssets(engine::Unloading::Stale);
  Log::SetCustomMetaData();
  co_await LoadingDone();

  _instance = {};
  LoadDone(MainMenuActivated);
  if (printLoadTimes) PrintActualLoadTimes();
  LoadDone(Done);
  engine::destroy(&object());
  DestroyLoadingCanvas();
  // Does nothing for a player who has finished the tutorial. For others the loading screen is
  // lifted here only if no run has started.
  if (!userData.getIntFlag(IntValueFlag::TutorialDone) && !startFirstRun()) MainBase::LiftLoadingScreen();
}

// For a new player, the home screen starts the first run at once. Returns false if the menu stays open: an earlier
// start may have left a lesson, which blocks all other events, or a prize, whose screen is open instead of home.
bool LoadingBase::startFirstRun() {
  // It isn't enough that the event was accepted: if it only opened a screen in the menu, the state
  // is still MainMenu and the result is false.
  return EventHandlerBase::_instance->DefaultBehaviour(Quennet::Input::ID::Button_Menu_FreeRun) &&
         MainBase::instance->gameState() != GAMESTATE::MainMenu;
}

engine::Routine LoadingBase::connect() {
  const engine::Ref<NetworkPacketHandler> session = NetworkPacketHandler::instance;
  if (!session) co_return;
  if (!SettingsBase::_instance->featuresAssetBase->networking) {
    // With networking off, the session object is removed and the reference cleared, so that later
    // checks of the instance find no session.
    engine::destroy(&session->object());
    NetworkPacketHandler::instance = {};
    co_return;
  }
  session->startConnecting();
  while (ForcedOnline() && !session->canSendPackets()) co_await nextFrame;
}

// Waits at least one frame, even if the job ends at once. If it takes too long, the player sees a
// notice, which is removed at the end only if the timer had passed.
engine::Routine LoadingBase::LoadUserSaveFromDatabase() {
  const auto job = Quennet::Database::makeJob<Quennet::Database::ReadSaveData>(MainBase::account->accountId);
  Database::instance->executeAsync(job);
  StallTimer stuck(10, 600);
  do {
    if (stuck.passes()) {
      Log::WriteError("Load save data stuck");
      MainBase::instance->ShowTakingLonger(true);
    }
    co_await nextFrame;
  } while (!job->isDone());
  co_await nextFrame;  // in this frame DataHandler takes over the loaded data
  if (stuck.passed()) MainBase::instance->ShowTakingLonger(false);
}

engine::Routine LoadingBase::ApplySettingsFromDatabase() { co_await nextFrame; }

// Reports failure only by leaving Loc::instance empty, which InitLoad checks afterwards. This
// covers a missing table, a table without languages and an exception while reading it.
engine::Routine LoadingBase::LoadTranslations() {
  const engine::AssetLoad load = engine::Builtin::loadAsync("translations", engine::classInfo<engine::TextAsset>());
  StallTimer stuck(5, 150);
  while (!load.done()) {
    if (stuck.passes()) MainBase::instance->ShowTakingLonger(true);
    co_await nextFrame;
  }
  if (stuck.passed()) MainBase::instance->ShowTakingLonger(false);
  const auto table = engine::assetCast<engine::TextAsset>(load.asset());
  if (!table) co_return;
  try {
    if (Loc::instantiate(table->text).languageCount() == 0) throw std::runtime_error("no languages");
    const std::int32_t chosen =
        Loc::instance->getLangId(SettingsBase::_instance->GetSettingDevice(KeyValueDevice::Lang));
    // Only an id above 0 counts as the player's choice. With 0 or less, the language of the system
    // is used.
    SettingsBase::_instance->langIndexChanged(chosen > 0 ? chosen : Loc::instance->getSystemLanguageId());
  } catch (const std::exception& exception) {
    // The instance may already be set when the error is thrown, as with a table that has no
    // languages, so it must be cleared here.
    Loc::instance = nullptr;
    Log::WriteError(
        std::string("Load translation exception ") + exception.what() + "\nstack " + engine::currentExceptionStack());
  }
  engine::Builtin::unload(table);
}

// Only switches sound off, and leaves it alone where the player has it enabled. The empty handle
// means that there is no further routine to wait for.
engine::RoutineHandle LoadingBase::LoadingDone() {
  if (!DataHandler::instance->isMusicEnabled()) AudioSystem::instance->enableMusic(false);
  if (!DataHandler::instance->isEffectSoundsEnabled()) AudioSystem::instance->enabledSounds(false);
  return {};
}

// --- the logo

engine::Routine LoadingBase::logo_show() {
  const engine::Ref<engine::ClipPlayer> animation = logos->getComponent<engine::ClipPlayer>();
  if (!animation) co_return;
  // Loading::CheckLocalizedLogo acts only while this is set. Without a ClipPlayer the routine has
  // already returned, so that function never reaches its own use of the player.
  logoAnimationOngoing = true;
  // Also ends when the loading canvas is destroyed, even if the clip is still playing.
  animation->play();
  while (LoadingSlider && animation->isPlaying()) co_await nextFrame;
  logoAnimationOngoing = false;
}
