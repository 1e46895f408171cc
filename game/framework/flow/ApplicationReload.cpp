/*
 * Restarts the game as one routine of ordered steps, each of which relies on the one before. It
 * saves first, then waits for the server to answer a ping, and only then drops the connection. The
 * old root objects are collected and deactivated in one step and destroyed in a later one, with
 * the database closed in between. This object and the database are left out of that list, because
 * the routine still needs both. Loading the boot scene then begins the normal start again.
 */
#include "game/framework/flow/ApplicationReload.hpp"

#include "engine/app/Application.hpp"
#include "engine/base/Registration.hpp"
#include "engine/graphics/Camera.hpp"
#include "engine/scene/Scenes.hpp"
#include "engine/scene/Transform.hpp"
#include "engine/time/Clocks.hpp"
#include "engine/time/Routine.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/config/SettingsBase.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/Loading.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/net/connection/NetworkClient.hpp"
#include "game/net/session/NetworkPacketHandler.hpp"
#include "game/persistence/database/Database.hpp"
#include "game/persistence/save/DataHandlerBase.hpp"
#include "game/presentation/cameras/CameraController.hpp"
#include "game/ui/events/EventHandlerBase.hpp"
#include "game/ui/text/Loc.hpp"
#include "game/util/Tools.hpp"

using engine::nextFrame;

COMPONENT(ApplicationReload, engine::Behaviour);

void ApplicationReload::onCreate() {
  if (instance) {
    Log::WriteError("multiple instances of ApplicationReload");
    engine::destroy(&object());
    setEnabled(false);
    return;
  }
  instance = this;
  engine::keepAcrossScenes(&object());
}

void ApplicationReload::onStart() { startRoutine(reload()); }

engine::Routine ApplicationReload::reload() {
  co_await reload_waitLoadingClosed();
  EventHandlerBase::_instance->BlockInput(&object());
  co_await nextFrame;
  // Save now, because unsaved data is lost with the objects that hold it.
  DataHandlerBase::_instance->savePlayerData({.clearRuntimeStats = true, .saveStats = true, .sendToServer = true});
  // Comes after the save, because the save also sends data to the server and the ping inside must
  // follow that data.
  co_await reload_closeNetwork();
  reload_disableSceneObjects();
  co_await nextFrame;
  co_await closeDatabase();
  reload_destroySceneObjects();
  co_await nextFrame;
  reload_loadScene();
  co_await reload_finish();
}

// Waits until no scene is loading. Otherwise the scene would appear after the restart.
engine::Routine ApplicationReload::reload_waitLoadingClosed() {
  while (Loading::instance || MainBase::instance->menuIsLoading ||
         MainBase::instance->gameState() == GAMESTATE::LoadingScreen)
    co_await nextFrame;
}

engine::Routine ApplicationReload::reload_closeNetwork() {
  constexpr float longestWait = 5;
  const engine::Ref<NetworkPacketHandler> session = NetworkPacketHandler::instance;
  if (!session) co_return;

  // The answer to this ping shows that everything sent before has arrived.
  ticksWaitPing = Tools::getTicks();
  const auto answered = [this](std::int64_t ticks) { pingFinished(ticks); };
  // Without networking, or if the ping can't be sent, no answer will come. The value 0 then makes
  // the loop below end before its first wait.
  if (!SettingsBase::_instance->featuresAssetBase->networking || !session->sendPing(ticksWaitPing, answered, true))
    ticksWaitPing = 0;
  // Counts unscaled time, so the limit of 5 seconds also holds while the time scale is 0, as in a
  // pause.
  for (float timeWaitingPing = 0; ticksWaitPing != 0; timeWaitingPing += engine::Time::unscaledFrameTime()) {
    if (timeWaitingPing >= longestWait) {
      Log::WriteError("application reload. Timeout while waiting for ping " + std::to_string(ticksWaitPing));
      ticksWaitPing = 0;
    }
    co_await nextFrame;
  }
  NetworkClient::instance->onHold = true;
  session->disconnect();
  for (int frame = 0; frame < 2; ++frame) co_await nextFrame;
}

void ApplicationReload::pingFinished(std::int64_t ticks) {
  // An answer that comes after the timeout finds 0 here, so it is logged as wrong and changes
  // nothing.
  if (ticks == ticksWaitPing)
    ticksWaitPing = 0;
  else
    Log::WriteError("wrong ping ticks received " + std::to_string(ticks) + " wanted " + std::to_string(ticksWaitPing));
}

// Deactivates all old objects, including those that are kept when scenes change, so that none of them disturbs the new
// start.
void ApplicationReload::reload_disableSceneObjects() {
  // LoadingBase::InitLoad put the database below another object. It must become a root again, or
  // it would be deactivated together with that parent while closeDatabase still waits for its
  // jobs.
  Database::instance->transform().setParent({});
  // Collects roots only, since children go with their parents. The list is kept for
  // reload_destroySceneObjects, which destroys exactly these objects.
  for (const engine::Ref<engine::Transform> any : engine::Scenes::findAll<engine::Transform>())
    if (!any->parent() && any != &transform() && any != &Database::instance->transform())
      listDisableDestroy.push_back(&any->object());
  if (const auto cameras = CameraController::instance; cameras && cameras->mainCamera) {
    cameras->mainCamera->backgroundColor = engine::Color::clear;
    cameras->mainCamera->viewport = {0, 0, 1, 1};
  }
  for (const engine::Ref<engine::SceneObject> old : listDisableDestroy) old->setActive(false);
}

engine::Routine ApplicationReload::closeDatabase() {
  const engine::Ref<Database> database = Database::instance;
  while (!database->allJobsDone()) co_await nextFrame;
  // The database leaves its closing to others, as InitLoad set applicationQuitExternalControl, so
  // it must be closed here before its object is destroyed.
  database->OnApplicationQuitExternal();
  engine::destroy(&database->object());
}

void ApplicationReload::reload_destroySceneObjects() {
  for (const engine::Ref<engine::SceneObject> old : listDisableDestroy) engine::destroy(old);
  // InitLoad takes a missing Loc as the sign that the translations failed to load. An instance
  // left from before the restart would hide such a failure.
  Loc::instance = nullptr;
  // The reload may have been started during a pause, or below the error dialog.
  engine::Time::setTimeScale(1);
  engine::Clocks::hold(false);
}

void ApplicationReload::reload_loadScene() {
  engine::Scenes::load(engine::Application::instance().settings().bootScene);
}

engine::Routine ApplicationReload::reload_finish() {
  for (int frame = 0; frame < 3; ++frame) co_await nextFrame;
  engine::destroy(&object());
}
