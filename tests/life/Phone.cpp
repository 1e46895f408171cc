/*
 * Runs the game inside this process, frame by frame, and checks it after each one. Time passes
 * through `wait`, which calls `frame` and then brings absences, changes of the server and the
 * sitting's end. Taps, the back key and typing wait too, so any of them may throw or end the
 * process. Late in a frame LastInFrame calls `endOfFrame`, which moves the diary's clocks and
 * keeps the books. These clocks count fixed frame lengths and not real time.
 */
#include "tests/life/Phone.hpp"

#include "engine/base/Registration.hpp"
#include "engine/time/Time.hpp"
#include "game/meta/progress/UnclaimedWinnings.hpp"
#include "game/net/connection/NetworkClient.hpp"
#include "game/net/discovery/GatewayList.hpp"
#include "game/net/session/PacketHandler.hpp"
#include "game/util/time/DateTime.hpp"

#include <fcntl.h>
#include <sys/inotify.h>
#include <chrono>
#include <csignal>
#include <thread>

using namespace std::chrono_literals;

// Has the last word in every frame.
class LastInFrame : public engine::Behaviour {
public:
  std::function<void()> call;
  void onLateFrame() override { call(); }
};
COMPONENT(LastInFrame, engine::Behaviour);

namespace {

constexpr double longestStandstill = 90;  // seconds

// All that a lost connection may log; the last, when an absence has cut into the login.
constexpr std::string_view connectionErrors[] = {"no gateway found",
    "no gateway available?",
    "no connection open. Cannot send data",
    "could not calculate connect time -2"};

bool showsRewards(GUIPANEL screen) {
  using enum GUIPANEL;
  constexpr GUIPANEL screens[] = {UiCanvas_RaceRewardScreen,
      UiCanvas_GetChest,
      UiCanvas_GetSkin,
      UiCanvas_GetGadget,
      UiCanvas_GetCurrency,
      UiCanvas_GetStat,
      UiCanvas_GetThemeKey};
  return std::ranges::count(screens, screen) > 0 || UnclaimedWinnings::Likes() > 0;
}

// The product is taken in double, because a float keeps only 24 bits and would round the many
// ticks of a long absence. Fractions of a tick are dropped.
std::int64_t ticksOf(float seconds) { return static_cast<std::int64_t>(double{seconds} * DateTime::ticksPerSecond); }

}  // namespace

// The members up to startedAt must be initialised before game, whose settings lambda reads them.
// The seed differs from sitting to sitting and is the same when the life is repeated: seed 1,
// sitting 3 gives 1003.
Phone::Phone(const std::filesystem::path& folder, Diary& diary_)
    : diary(diary_),
      dataFolder(folder / "data"),
      dice{std::mt19937(diary.seed * 1000 + diary.sittings)},
      frameTime(1.0f / static_cast<float>(diary.sitting.framesPerSecond)),
      startedAt(diary.secondsPlayed),
      game(PlayedGame::WithTutorial, dataFolder, [&](engine::ApplicationSettings& settings) {
        SettingsFile::read(folder / "settings.json");
        SettingsFile::take(R"({"features": {"SplashScreenExtraTime": 1.2}})");  // as shipped
        if (diary.sitting.againstRecordedRuns)
          SettingsFile::take(R"({"features": {"spawnOnlyBotsInMultiplayer": false}})");
        settings.fixedFrameTime = frameTime;
        settings.randomSeed = dice.numbers();
        settings.utcClock = [this] { return diary.utcTicks.load(); };
        settings.lateOrder.push_back("LastInFrame");
      }) {
  diary.books.open(diary);
  const auto last = engine::SceneObject::create("Last in frame")->addComponent<LastInFrame>();
  last->call = [this] { endOfFrame(); };
  // Without this a change of scene would destroy the object, and with it the clocks and the
  // bookkeeping.
  engine::keepAcrossScenes(&last->object());
  nextAbsence = aWhile();
  nextServerChange = aWhile();
}

void Phone::tell(std::string_view what) const {
  const int whole = static_cast<int>(diary.secondsPlayed);
  std::fprintf(stderr, "== %d:%02d:%02d %s\n", whole / 3600, whole / 60 % 60, whole % 60, std::string(what).c_str());
}

// --- time

void Phone::wait(float duration) {
  // Counts whole frames: at 20 frames a second 0.12 seconds take three, and a duration of 0 takes
  // none.
  for (const double end = seconds() + duration; seconds() < end;) {
    frame();
    if (timeIsUp()) meetTheEnd();
    if (seconds() >= nextAbsence) {
      const bool isLong = diary.lacks(Experience::LongAbsence) || dice.oneIn(2);
      // A short absence lasts up to 280 seconds, a long one from 6 minutes to 90, or in one of
      // three cases to 5000 minutes. It is noted only after `leave` returns, thus when the game
      // has survived it.
      leave(!isLong ? dice.between(2, 280) : 60 * dice.between(6, dice.oneIn(3) ? 5000 : 90));
      diary.note(isLong ? Experience::LongAbsence : Experience::ShortAbsence);
      nextAbsence = seconds() + aWhile();
    }
    if (seconds() >= nextServerChange) {
      const bool goesDown = diary.lacks(Experience::ServerDown) || dice.oneIn(2);
      changeServer(diary.server != ServerState::Up ? ServerState::Up
                   : goesDown                      ? ServerState::Down
                                                   : ServerState::Silent);
      // Trouble of either kind leads back to Up first, and lasts half as long on average as the
      // time between troubles.
      nextServerChange = seconds() + aWhile() / (diary.server == ServerState::Up ? 1 : 2);
    }
  }
}

void Phone::frame() {
  letTheNetworkWork();
  game.frames();
  if (mishap) throw *mishap;
  expectNoErrors();
  // Checked after the errors, so those of the last frame still count.
  if (game.application.isQuitting()) throw Closed{};
  if (seconds() >= lastLook + 1) expectMovement();
}

void Phone::endOfFrame() {
  // waitFor in the test's process reads this as the sign of life.
  ++diary.frames;
  diary.utcTicks += ticksOf(frameTime);
  diary.secondsPlayed += frameTime;
  try {
    if (!mishap) diary.books.keep(diary);
  } catch (const Mishap& found) {
    mishap = found;
  }
}

void Phone::expectNoErrors() {
  for (const std::string& error : game.errors())
    if (std::ranges::none_of(connectionErrors, [&](std::string_view known) { return error.starts_with(known); }))
      throw Mishap("an error was logged: " + error);
  game.forgetErrors();
}

void Phone::expectMovement() {
  lastLook = seconds();
  std::string now = situation();
  // A runner's way counts in steps of ten: from 47 to 52 the number changes from 4 to 5. So a long
  // run on one screen is no standstill.
  if (const auto runner = RaceDirector::player()) now += std::to_string(static_cast<int>(runner->Position().z / 10));
  if (std::exchange(lastSituation, now) != now) lastMovement = seconds();
  if (seconds() - lastMovement > longestStandstill) throw Mishap("he is stuck");
  if (const std::string dialog = GameWorld::shownError(); !dialog.empty()) throw Mishap("the game says: " + dialog);
}

// --- what befalls it

// Frames pass a hundred times as fast as on a phone: a server that is there gets the time to answer.
void Phone::letTheNetworkWork() {
  const engine::Ref<PacketHandler> session = PacketHandler::instance;
  const bool isLoggedIn = session && session->isLoggedIn();
  if (isLoggedIn && !wasLoggedIn) {
    tell("is logged in");
    diary.note(Experience::Login);
  }
  wasLoggedIn = isLoggedIn;
  if (!session || !session->gatewayList || diary.server != ServerState::Up) return;
  const NetworkClient& client = *NetworkClient::instance;
  const auto* const balancer = session->gatewayList->connection();
  if (isLoggedIn ? session->ghostDataDownloadOngoing
                 : client.connected || client.hasAttempts() || (balancer && !balancer->waiting().empty()))
    std::this_thread::sleep_for(2ms);
}

// The server lives in the test's process. This side asks and blocks until waitFor, which looks
// about every 2 ms, has written the new state back.
void Phone::changeServer(ServerState state) {
  tell("the server is " + engine::nameOf(state));
  diary.wantedServer = state;
  while (diary.server != state) std::this_thread::sleep_for(1ms);
  if (state != ServerState::Up)
    diary.note(state == ServerState::Down ? Experience::ServerDown : Experience::ServerSilent);
}

// As on a phone no frame runs meanwhile, and the first one afterwards is as long as the absence.
void Phone::leave(float duration) {
  tell("is away for " + std::to_string(static_cast<int>(duration)) + " s, from " + situation());
  engine::Application& application = game.application;
  application.focus(false);
  application.pause(true);
  // One frame in which the game can act on the pause, before the clock leaps or the kill comes.
  frame();
  if (dice.oneIn(4)) application.notifyLowMemory();
  diary.utcTicks += ticksOf(duration);
  diary.secondsAway += duration;
  if (diary.sitting.ending == Ending::KilledWhileAway && timeIsUp()) {
    // Set before the signal, for nothing runs after it and play would take an unannounced kill for
    // a failure.
    diary.expectsKill = true;
    raise(SIGKILL);
  }
  application.pause(false);
  application.focus(true);
  // For a single frame the game is told the whole duration; endOfFrame still adds the usual
  // frameTime to the diary.
  application.setFixedFrameTime(duration);
  frame();
  application.setFixedFrameTime(frameTime);
}

// Called after each frame once the time is up, so a later moment fixed in killAt must survive from
// call to call. Quits leaves the ending to Player; Closed takes effect when the next frame finds
// the application quitting.
void Phone::meetTheEnd() {
  switch (diary.sitting.ending) {
    case Ending::Quits: return;
    case Ending::Closed: return game.application.quit();
    case Ending::Killed: killAt = seconds(); break;
    case Ending::KilledWhileAway: return leave(dice.between(10, 10'000));
    case Ending::KilledAmongRewards:
      if (!killAt && showsRewards(topScreen())) killAt = seconds() + dice.between(0, dice.oneIn(2) ? 3 : 20);
      break;
    case Ending::KilledWhileSaving:
      if (!killAt) killAtNextWrite();
      break;
  }
  if (!killAt || seconds() < *killAt) return;
  tell("is killed in " + situation());
  diary.expectsKill = true;
  raise(SIGKILL);
}

// The system itself sends the signal, from within the call that touches the file.
void Phone::killAtNextWrite() {
  const struct {
    const char *when, *file;
    std::uint32_t event;
  } moments[] = {
      {"a file is made", "", IN_CREATE},
      {"a file is written", "", IN_MODIFY},
      {"the database is half written", "db.sqlite", IN_MODIFY},
      {"the database has committed", "", IN_DELETE},
  };
  const auto& moment = moments[dice.below(std::size(moments))];
  tell(std::string("will be killed when ") + moment.when);
  diary.expectsKill = true;
  killAt = seconds() + 120;  // if nothing is written
  // The descriptor stays open on purpose: the watch lasts only as long as it does.
  const int watch = inotify_init();
  inotify_add_watch(watch, (dataFolder / moment.file).c_str(), moment.event);
  fcntl(watch, F_SETOWN, getpid());
  fcntl(watch, F_SETFL, O_ASYNC);
  // O_ASYNC alone would send SIGIO; this makes the kernel send SIGKILL, which cannot be caught,
  // right at the event.
  fcntl(watch, F_SETSIG, SIGKILL);
}

// --- eyes and fingers

GUIPANEL Phone::topScreen() {
  const engine::Ref<GUIPanels> screens = GUIPanels::instance;
  if (!screens || screens->activePanelCount() == 0 || screens->loadingPanelsCount() > 0) return GUIPANEL::None;
  return screens->GetLatestPanel()->panelType;
}

std::string Phone::situation() {
  if (!Main::instance || !GUIPanels::instance || !EventHandlerBase::_instance) return "the start";
  std::string text =
      engine::nameOf(Main::instance->gameState()) + " [" + GUIPanels::instance->ActivePanelsDebug() + "]";
  if (const auto only = EventHandlerBase::_instance->onlyAllowInputId; only != Quennet::Input::ID::None)
    text += " only " + engine::nameOf(only);
  return text;
}

void Phone::tap(const Control& control) {
  tell("taps " + control.name + " " + control.argument + " in " + situation());
  game.application.plantTouch({engine::TouchPhase::Began, control.position});
  // The finger stays down for at least one frame, and an absence or the end may come meanwhile.
  wait(dice.between(0.03f, 0.15f));
  game.application.plantTouch({engine::TouchPhase::Ended, control.position});
  wait(0.1f);
}

void Phone::swipe(SWIPETYPE way) { game.swipe(way); }

void Phone::pressBackKey() {
  tell("presses the back key in " + situation());
  diary.note(Experience::BackKey);
  game.application.plantBackKey();
  wait(0.1f);
}

void Phone::type(std::string_view text) {
  engine::device::addText(text);
  wait(0.3f);
}
