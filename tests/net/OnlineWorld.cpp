/*
 * Drives the game frame by frame against a test server, on game time that the test hands out.
 * start() has to load the settings before it creates the world, then runs frames until the menu is
 * reached. The waiting functions alternate between testing their condition and calling frame(),
 * which moves the clock and reapplies the test's switches to objects that may have been replaced
 * since. The UTC count is static, so it runs on from one world to the next.
 */
#include "tests/net/OnlineWorld.hpp"

#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/config/SettingsFile.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/net/discovery/GatewayList.hpp"
#include "tools/races/RaceDirector.hpp"

#include <chrono>

void OnlineWorld::takeSettings() {
  SettingsFile::read(server.writeSettings(settingsFolder.path, host, gatewaySuffix));
  RaceDirector::skipTheIntroduction();
}

bool OnlineWorld::start(const std::filesystem::path& dataFolder) {
  takeSettings();
  const auto adjust = [](engine::ApplicationSettings& settings) {
    settings.utcClock = [] { return utcTicks.load(); };
    if (std::getenv("PICTURES")) settings.display = engine::ApplicationSettings::Display::Offscreen;
  };
  if (dataFolder.empty())
    world.emplace(adjust);
  else
    world.emplace(dataFolder, adjust);
  hurryUntil([] { return GameWorld::inMenu() && !Loading::instance; });
  return GameWorld::inMenu();
}

void OnlineWorld::frame(float seconds) {
  // Ten million ticks make a second, so a step of 0.25 adds 2,500,000.
  utcTicks += static_cast<std::int64_t>(seconds * 1e7);
  world->application.setFixedFrameTime(seconds);
  world->frames();
  world->application.setFixedFrameTime(GameWorld::frameTime);
  GameWorld::answerAgeGate();
  // Also for those that a soft restart makes.
  if (NetworkClient::instance) {
    client().manualThreading = threaded;
    // Just the value 5000 is raised; a limit that a test has set to something else stays.
    if (client().handshakeTimeout == 5000) client().handshakeTimeout = 60'000;
  }
  if (PacketHandler::instance && session().gatewayList) session().gatewayList->tryAlternatePorts = false;
  if (ResLoad::instance && !downloadsGhosts)
    ResLoad::instance->GeneralConfigs->BooleanFlags2 |=
        engine::toInt(GeneralConfigsAsset::BOOLEANFLAGS2::DisableGhostDataDownload);
}

bool OnlineWorld::waitFor(const Condition& condition) {
  using namespace std::chrono_literals;
  // Idle means that no connection, attempt or balancer query is open. A game without a client or a
  // gateway list counts as idle too.
  const auto isIdle = [] {
    if (!NetworkClient::instance || !session().gatewayList) return true;
    const auto* const balancer = session().gatewayList->connection();
    return !client().connected && !client().hasAttempts() && (!balancer || balancer->waiting().empty());
  };
  for (const auto end = std::chrono::steady_clock::now() + 60s; !condition(); std::this_thread::sleep_for(500us)) {
    if (std::chrono::steady_clock::now() > end) return false;
    frame(isIdle() ? 0.25f : 0.00002f);
  }
  return true;
}

bool OnlineWorld::waitUntilLoggedIn() {
  return waitFor([] { return PacketHandler::instance && session().isLoggedIn(); });
}

bool OnlineWorld::waitForError(std::string_view text) {
  return waitFor([&] { return world->logged(text); });
}

bool OnlineWorld::roundTrip() {
  // Shared with the callback, which may still be called after waitFor has given up and this
  // function has returned.
  const auto answered = std::make_shared<bool>();
  return session().sendPing(
             0, [answered](std::int64_t) { *answered = true; }, true) &&
         waitFor([&] { return *answered; });
}

float OnlineWorld::hurryUntil(const Condition& condition) {
  float seconds = 0;
  while (seconds < 100 && !condition()) {
    // A start counts frames rather than seconds.
    const float step = GameWorld::inMenu() && !Loading::instance ? 0.25f : 0.01f;
    frame(step);
    seconds += step;
  }
  return seconds;
}

void OnlineWorld::hurryFor(float seconds) {
  // Rounds up to whole quarters: 0.3 runs two frames, which is 0.5 seconds.
  for (; seconds > 0; seconds -= 0.25f) frame(0.25f);
}

bool OnlineWorld::isShown(std::string_view text) {
  return std::ranges::any_of(engine::Scenes::findAll<engine::Label>(), [text](engine::Ref<engine::Label> label) {
    return label->object().activeInHierarchy() && label->text() == text;
  });
}
