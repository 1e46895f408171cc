/*
 * Adds the game's own behaviour to the frame step and the hooks of MainBase. Setup and onDestroy
 * form a pair around the handler for low memory, and the frame step hands on to the base class.
 * The consent screen is a routine that waits on a flag, which CloseConsentScreen clears from
 * outside. For error reports, the base class calls back into this class to collect the state of
 * the level, the player and the save data, and then to send the result through Analytics.
 */
#include "game/framework/flow/Main.hpp"

#include "engine/app/Application.hpp"
#include "engine/base/Registration.hpp"
#include "engine/content/Archive.hpp"
#include "engine/content/Template.hpp"
#include "engine/content/UnusedAssets.hpp"
#include "engine/graphics/Camera.hpp"
#include "engine/scene/Transform.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/LoadingScreenBase.hpp"
#include "game/framework/flow/MainCameraSetter.hpp"
#include "game/framework/flow/RenderTimeCollector.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/framework/resources/ResLoadBase.hpp"
#include "game/level/LevelController.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/meta/saves/JsonSaveObject.hpp"
#include "game/persistence/save/DataHandler.hpp"
#include "game/presentation/world/CurveController.hpp"
#include "game/services/ads/module/AdsModule.hpp"
#include "game/services/analytics/Analytics.hpp"
#include "game/services/consent/AgeGate.hpp"
#include "game/util/gameplay/GameUtil.hpp"
#include "game/util/gameplay/Gval.hpp"

#include <algorithm>
#include <cmath>

using engine::nextFrame;
using engine::Time;

COMPONENT(Main, MainBase);
COMPONENT(MainCameraSetter, engine::Behaviour);

void MainCameraSetter::onCreate() { MainBase::SetActiveCamera(getComponent<engine::Camera>()); }

// --- creation

void Main::Setup() {
  // The base class goes first. During this call it also calls CreateRuntimeStatistics below, which
  // sets RuntimeStatisticsValues.
  MainBase::Setup();
  instance = this;
  PlayerProgress::recoverDamaged();
  // The handler holds a plain `this`, so onDestroy must remove it before the object is gone.
  lowMemoryHandler = engine::Application::instance().addLowMemoryHandler([this] { onLowMemory(); });
}

void Main::onDestroy() {
  engine::Application::instance().removeLowMemoryHandler(lowMemoryHandler);
  MainBase::onDestroy();
}

std::unique_ptr<RuntimeStatisticsBase> Main::CreateRuntimeStatistics() {
  auto statistics = std::make_unique<RuntimeStatistics>();
  // Keeps a pointer of the derived type, while the ownership goes to the base class with the
  // return value. The pointer is valid only as long as the base class keeps the object.
  RuntimeStatisticsValues = statistics.get();
  return statistics;
}

void Main::onStart() {
  maxDeltaTime = Time::maximumFrameTime();
  if (engine::Preferences::takeLossNotice()) ShowProgressLost();
}

void Main::onFrame() {
  _Update();
  if (!CurveController::Instance) CurveController::Reset();
}

// --- services for screens and races

void Main::SetTimescale(float timeScale, bool killSlomo) {
  if (GameUtil::SlowMotionHandle.isRunning()) {
    if (!killSlomo) return;
    GameUtil::SlowMotionHandle.kill();
  }
  Time::setTimeScale(timeScale);
}

void Main::OpenURL(std::string_view url, bool /*allowExternalBrowser*/) { engine::System::openUrl(url); }

// Shuffle uses the result as an index, so it must be below `count`. `count` must be at least 1 and
// fit into an int.
std::size_t Main::randomIndex(std::size_t count) {
  return static_cast<std::size_t>(engine::Random::range(0, static_cast<int>(count)));
}

void Main::GenerateNames(std::int32_t amount) { opponentNames.assign(static_cast<std::size_t>(amount), {}); }

void Main::GenerateSkinIndex(std::int32_t amount) {
  constexpr std::int32_t skins = engine::toInt(SkinID::COUNT);
  const std::int32_t equipped = engine::toInt(PlayerProgressModule::instance()->skinsProgress->value.equipped);
  // An equipped value outside the range excludes no skin, so all of them count as others.
  const std::int32_t others = equipped >= 0 && equipped < skins ? skins - 1 : skins;
  skinIndexes.clear();
  // Collects all other skins even if fewer are needed, so that the shuffle gives each a chance.
  // With 5 skins, skin 2 equipped and an amount of 3, the list is 0, 1, 3, 4, and three of them
  // remain after the shuffle. With an amount of 6 it starts again: 0, 1, 3, 4, 0, 1.
  for (std::int32_t skin = 0; std::ssize(skinIndexes) < std::max(amount, others); skin = (skin + 1) % skins)
    if (skin != equipped) skinIndexes.push_back(skin);
  Shuffle(skinIndexes);
  skinIndexes.resize(static_cast<std::size_t>(amount));
}

void Main::SendAdWatchedAnalyticsAppsFlyer() {
  const UserDataBase& userData = *UserDataInstance();
  Analytics::Instance->SetUserPropertyInt(Analytics::USER_PROPERTY::ads_watched,
      userData.getInt(IntValues::AdsWatchedCount) + userData.getInt(IntValues::InterstitialAdsWatchedCount));
}

// --- the screen for age and consent

engine::Routine Main::InitLoad_ConsentScreen(std::int32_t viewType) {
  if (viewType > 1) {
    Log::WriteError("Invalid viewType for AgeGate");
    co_return;
  }
  // Set before the loading begins, so that CloseConsentScreen can end the wait even while the
  // asset is loading. In that case no screen is created.
  waitingAgeGate = true;
  const engine::AssetLoad load = engine::Builtin::loadAsync("GUI/AgeGate", engine::classInfo<engine::Template>());
  while (waitingAgeGate && !load.done()) co_await nextFrame;
  if (waitingAgeGate && !ageGate) {  // the screen may exist already, if it was closed and requested again meanwhile
    if (const auto screen = engine::assetCast<engine::Template>(load.asset())) {
      ageGate = engine::instantiate(screen->root())->getComponent<AgeGate>();
      ageGate->Show(static_cast<AgeGate::ViewType>(viewType));
    } else {
      // Without this, the last loop would wait for a screen that nobody can close.
      waitingAgeGate = false;
      Log::WriteError("Failed to load AgeGate");
    }
  }
  while (waitingAgeGate) co_await nextFrame;
}

// Clearing the flag ends the waiting routine, whether it is still loading or already shows the
// screen.
void Main::CloseConsentScreen() {
  if (ageGate) engine::destroy(&ageGate->object());
  ageGate = {};
  waitingAgeGate = false;
}

// AdsModule reads the answer from the save data.
void Main::Ads_CheckAgeAndPerzonalizedAds(std::int32_t, bool) { AdsModule::SetConsent(); }

// --- events from the operating system

void Main::onLowMemory() {
  constexpr double pause = 10;
  // Counts ignored warnings too, because the error report contains the number. After a reaction at
  // 100 seconds, a warning at 105 is only counted, and one at 111 clears the caches again.
  ++onLowMemoryCount;
  if (Time::now() - onLowMemoryTime < pause) return;
  onLowMemoryTime = Time::now();
  // The caches come first, because assets that they still refer to would count as used.
  if (ResLoadBase::_instance) ResLoadBase::_instance->ClearCaches();
  engine::unloadUnusedAssets(engine::Unloading::All);
}

void Main::OnIgnoreApplicationPauseStuck(IgnoreApplicationPauseReason reason) {
  const engine::Ref<LoadingScreenBase> loadingScreen = LoadingScreenBase::_instance;
  // Reached when the time for an advert has run out without an end. The spinner would otherwise
  // stay over the game.
  if (reason == IgnoreApplicationPauseReason::ShowAd && loadingScreen && loadingScreen->transparentLoadingScreenVisible)
    loadingScreen->SetTransparentLoadingScreenVisible(false, LoadingScreenReason::None);
}

// --- error reports

void Main::SetCustomMetadata(std::string& loadings) {
  // The cast cuts off the fraction, so 12.9 becomes "12" and -3.7 becomes "-3". The frame rate is
  // rounded before it gets here, so 59.6 becomes "60".
  const auto whole = [](double value) { return std::to_string(static_cast<std::int64_t>(value)); };
  const engine::Ref<LevelController> level = LevelController::instance;

  SetErrorLogMetaData("block", LevelController::GetCurrentBlockString());
  std::string positions;
  if (Gval::playerTransform) {
    const engine::Vector3 player = Gval::playerTransform->position();
    positions = "p" + whole(player.x) + "," + whole(player.y) + "," + whole(player.z) + " ";
  }
  if (level) positions += "z" + whole(level->zPosForNextBlock) + " ";
  SetErrorLogMetaData("positions", positions);
  if (UserDataInstance())  // null in the first frame
    SetErrorLogMetaData("misc",
        "t" + whole(Time::now()) + " sc" + std::to_string(UserDataInstance()->getInt(IntValues::SessionCount)) + " c" +
            std::to_string(engine::toInt(DataHandler::instance->SelectedCharacter())) + " lm" +
            std::to_string(onLowMemoryCount));

  // With the values 1, 0 and 3 this adds "re10 is3 ". The caller adds its own parts to the same
  // text afterwards.
  if (level)
    loadings += "re" + std::to_string(level->RunEnding) + std::to_string(level->RunGoalReached) + " is" +
                std::to_string(level->InitializeState) + " ";
  if (RenderTimeCollector::instance)
    loadings += "fps" + whole(std::nearbyint(RenderTimeCollector::instance->fps)) + " ";
  loadings += currentAdToWatch ? "ad1 " : "ad0 ";
}

// Reports are dropped as long as Analytics does not exist.
void Main::SendErrorMessageToServerImpl(std::int32_t problemId,
    std::string_view message,
    std::string_view stack,
    const std::vector<std::string>& metadataNames,
    const std::vector<std::string>& metadataValues) {
  if (Analytics::Instance) Analytics::Instance->ErrorMessage(problemId, message, stack, metadataNames, metadataValues);
}
