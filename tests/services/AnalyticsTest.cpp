/*
 * Follows analytics from the game's calls to the lines in a file or the calls on a service, and
 * checks what is stored between runs. Most tests start a ServedGame, let it settle, drop the
 * events of the start with newEvents() and compare the text of what comes next. Module settings
 * and preferences are shared state, so tests that change how the module starts do so before
 * settling. Restarts are played in other processes that may end without a shutdown, and the
 * session tests use a clock that moves only when told to.
 */
#include "game/services/analytics/Analytics.hpp"

#include "engine/content/Archive.hpp"
#include "engine/content/Preferences.hpp"
#include "game/framework/config/Settings.hpp"
#include "game/framework/core/CrashCapture.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/services/ads/module/AdsModuleSettings.hpp"
#include "game/services/analytics/Cohort.hpp"
#include "game/services/analytics/EventAnalyticsWrapper.hpp"
#include "game/services/analytics/LevelCompleteRecorder.hpp"
#include "game/services/analytics/OfferScreen.hpp"
#include "game/services/analytics/ProjectAnalyticsTracker.hpp"
#include "game/services/analytics/module/AnalyticsModule.hpp"
#include "game/services/analytics/module/AnalyticsModuleSettings.hpp"
#include "game/services/analytics/module/AnalyticsModuleTracker.hpp"
#include "tests/services/ServedGame.hpp"
#include "tests/support/TestWorld.hpp"

#include <thread>

namespace {

using engine::Preferences;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::StartsWith;
namespace Module = YModules::Analytics;

ProjectAnalyticsTracker& gameTracker() {
  return *engine::Builtin::load<ProjectAnalyticsTracker>("Analytics/GameTracker");
}
Module::AnalyticsModuleSettings& moduleSettings() {
  // Held, or what a test changes before the module has taken them would be unloaded with them.
  static const auto settings = engine::Builtin::load<Module::AnalyticsModuleSettings>("Analytics/Settings");
  return *settings;
}

// An event reads as its name, a blank and a JSON object, so parsing begins at the first blank.
engine::JsonValue propertiesOf(const std::string& event) { return engine::parseJson(event.substr(event.find(' '))); }

// As a kill: nothing is told of the end.
[[noreturn]] void die() { std::_Exit(testing::Test::HasFailure()); }

// --- the game's events

TEST(AnalyticsOfTheGame, ARaceOfThreeRoundsIsOneEventAndThreeRunsInTheStatistics) {
  ServedGame game;
  game.settle();
  game.newEvents();
  std::int32_t jumps[3], allJumps = 0, collisions = 0;
  Texts places;
  for (const std::int32_t round : {1, 2, 3}) {
    ASSERT_TRUE(game.startRace({.round = round}));
    game.seconds(0.5f);
    game.hold();
    game.seconds(0.5f);
    game.release();
    RaceDirector::startAutopilot();
    ASSERT_TRUE(game.until([] { return RunWorld::level().runEndedCalled; }, 120));
    // Read before the result is reached and kept for each round, because the event reports the
    // rounds separately while the record of the race holds their sum.
    allJumps += jumps[round - 1] = RuntimeStatisticsBase::Get(RUNTIMESTAT::CountJump);
    collisions += RuntimeStatisticsBase::Get(RUNTIMESTAT::Collisions);
    places.push_back(std::to_string(RaceModule::Instance()->position));
    ASSERT_TRUE(game.director.reachResult());
  }
  const std::int32_t likes = RaceModule::Instance()->likesCurrent;
  // The rounds themselves send nothing; the one event leaves only when the run is ended from the
  // result panel below.
  EXPECT_THAT(game.newEvents(), IsEmpty());
  EventHandlerBase::_instance->DefaultBehaviour(Quennet::Input::ID::Button_RaceFinished_EndRun);
  game.seconds(3);

  const Texts events = game.newEvents();
  ASSERT_THAT(events, ElementsAre(StartsWith("GAME_RACE_COMPLETED ")));
  const engine::JsonValue sent = propertiesOf(events[0]);
  Texts names, expected;
  for (const engine::JsonValue& parameter : sent.items) names.push_back(parameter.name);
  // Builds the names in the order in which they must be sent: sixteen for each of three rounds and
  // five totals, 53 in all. Some names have no leading underscore, which gives
  // round1boost_times_used beside round1_position.
  for (const std::string round : {"round1", "round2", "round3"})
    for (const char* const name : {"_position",
             "_adswatched",
             "_run_duration",
             "_avgfps",
             "_likes",
             "_end_reason",
             "_falls",
             "_helicopterperc_time",
             "boost_times_used",
             "energy_refills",
             "energy_times_empty",
             "_attempts",
             "_jumps",
             "_wallruns",
             "_trambolines",
             "_loadingtime"})
      expected.push_back(round + name);
  expected.insert(
      expected.end(), {"total_game_duration", "total_likes", "total_adswatched", "map_id", "total_race_attempts"});
  // Stops the test on a mismatch, because the lookups below dereference what find() returns and
  // need these names to be there.
  ASSERT_EQ(names, expected);
  for (const int round : {0, 1, 2}) {
    const auto value = [&](const char* name) { return sent.find("round" + std::to_string(round + 1) + name)->text; };
    EXPECT_EQ(value("_position"), places[round]);
    EXPECT_EQ(value("_jumps"), std::to_string(jumps[round]));
    EXPECT_EQ(value("_avgfps"), "60");
    EXPECT_NE(value("boost_times_used"), "0");
    EXPECT_GT(std::stoi(value("_run_duration")), 15);
    EXPECT_THAT(value("_end_reason"), testing::AnyOf("win", "lose"));
  }
  EXPECT_EQ(sent.find("total_likes")->text, std::to_string(likes));
  EXPECT_THAT(events[0], HasSubstr(R"("total_race_attempts": [["map1",1])"));
  EXPECT_EQ(game.userProperty("total_rounds_played"), "3");
  EXPECT_EQ(game.userProperty("total_collisions"), std::to_string(collisions));

  // The three rounds ran on the same race, so its record counts three attempts and their jumps and
  // collisions added up.
  const LevelRecord record = LevelCompleteRecorder::Instance()->Get(1);
  EXPECT_EQ(record.attempts, 3);
  EXPECT_GT(allJumps, 0);
  EXPECT_EQ(record.total_jumps, allJumps);
  EXPECT_EQ(record.total_collisions, collisions);
  EXPECT_EQ(record.FpsMedian(), 60);
  Texts recorded;
  // A place is stored once with its count, and this insert unfolds it again: value "1" with count
  // 2 becomes two entries "1". Grouping loses the order of the rounds, so the comparison below
  // ignores it.
  for (const ValueCount& place : record.positions) recorded.insert(recorded.end(), place.count, place.value);
  EXPECT_THAT(recorded, testing::UnorderedElementsAreArray(places));
  EXPECT_THAT(game.errors(), IsEmpty());
}

TEST(AnalyticsOfTheGame, ARaceGivenUpHasEmptyLaterRounds) {
  ServedGame game;
  ASSERT_TRUE(game.startRace());
  game.newEvents();
  GUIPanels::instance->ShowGUIPanel(GUIPANEL::UiCanvas_QuitRaceConfirmation);
  EventHandlerBase::_instance->DefaultBehaviour(Quennet::Input::ID::Button_RaceFinished_QuitRun);
  // Rounds that were never run still have their parameters, with null as the end reason and 0 as
  // the position, so the event keeps its shape.
  EXPECT_THAT(game.newEvents(),
      ElementsAre(testing::AllOf(HasSubstr(R"("round1_end_reason": "give up")"),
          HasSubstr(R"("round2_end_reason": null)"),
          HasSubstr(R"("round3_position": 0)"))));
  EXPECT_EQ(game.userProperty("total_giveup"), "1");
}

// Stands in for a panel that also describes an offer. ScreenShown gets it as the panel, and the
// offer values in the expected event are the ones returned here.
struct ShownSpecialOffer : GUIPanel, OfferScreen {
  ShownOffer shownOffer() const override {
    return {"pack", true, GUIPANEL::UiCanvas_Home, GeneralConfigsAsset::IAPPlacement::GameStart_Autom};
  }
};

TEST(AnalyticsOfTheGame, SendsItsCatalogue) {
  ServedGame game;
  game.frames(2);
  Analytics& analytics = *Analytics::Instance;
  analytics.RatemePopup(Analytics::RATEME_RESULT::rate);  // too early, and lost
  game.settle();
  EXPECT_THAT(game.newEventNames(), testing::Not(testing::Contains("RATEME_POPUP_PRESSED")));

  const ShownSpecialOffer screen;
  analytics.ScreenShown(GUIPANEL::UiCanvas_OfferView, {}, screen, {});
  // The empty placement at the end of this offer is written as "None".
  analytics.OfferPopupPressed("close", {"pack", false, GUIPANEL::UICanvas_SpecialOffer, {}}, 2);
  // Opening the popup sends nothing; only the close that follows shows up in the list below.
  analytics.RatemePopup(Analytics::RATEME_RESULT::open);
  analytics.RatemePopup(Analytics::RATEME_RESULT::close);
  // These flags are sent as numbers, so true and false become 1 and 0. The third to fifth
  // arguments are not all visible in the event, which has only registered and config_loaded beside
  // the time.
  analytics.ConnectedToServer(120, true, false, true, true);
  // Metadata names and values are paired by position. "two" has no value, so only metadata_one is
  // sent. The quotes and the newline check the escaping.
  analytics.ErrorMessage(2, "a \"b\"\n", "stack", {"one", "two"}, {"1"});
  // An empty tier produces no event, so the list ends with the error message.
  analytics.TrackVictoryRoadTierUnlocked({});
  EXPECT_THAT(game.newEvents(),
      ElementsAre(R"(OFFER_POPUP_SHOWN {"ad_available": 1, "offer_type": "pack", "triggered": true, "from": "Home", )"
                  R"("placement": "GameStart_Autom", "afterload": true})",
          R"(OFFER_POPUP_PRESSED {"reason": "close", "offer_type": "pack", "triggered": false, "buy_attempt_count": 2, )"
          R"("from": "UICanvas_SpecialOffer", "placement": "None", "afterload": false})",
          R"(RATEME_POPUP_PRESSED {"result": "close"})",
          R"(SERVER_CONNECTION_OK {"elapsed": 120, "registered": 1, "config_loaded": 0})",
          R"(DIAGNOSTICS_ERROR_MESSAGE {"problem_id": 2, "message": "a \"b\"\n", "stacktrace": "stack", )"
          R"("metadata_one": "1"})"));
  EXPECT_EQ(game.userProperty("media_source"), "Organic");
  EXPECT_EQ(game.userProperty("config"), analytics.ConfigNumberString);

  // IsValid() adds what it finds to this list, and both settings assets that the game ships with
  // must pass.
  Texts faults;
  EXPECT_TRUE(moduleSettings().IsValid(faults));
  EXPECT_TRUE(engine::Builtin::load<YModules::Ads::AdsModuleSettings>("Ads/Settings")->IsValid(faults));
}

TEST(AnalyticsOfTheGame, ErrorsAreReportedAndCrashesCapturedUntilTheReportsAreUsedUp) {
  ServedGame game;
  game.settle();
  game.newEvents();
  EXPECT_TRUE(CrashCapture::instance->metadata.contains("loading"));
  for (int error = 0; error < 12; ++error) {
    // Checked before the error of this pass is logged, so the count equals the errors already
    // reported: capture is still on for the last permitted report and off from the pass after it.
    EXPECT_EQ(CrashCapture::instance->capturesExceptions, error < Log::maxReports) << error;
    engine::logError("broken");
  }
  // Of the twelve errors only the first maxReports become events; the others must not reach the
  // analytics.
  EXPECT_EQ(game.newEventNames(), Texts(Log::maxReports, "DIAGNOSTICS_ERROR_MESSAGE"));
}

TEST(AnalyticsOfTheGame, TheFileStaysSmallAndObeysItsSwitch) {
  ServedGame game;
  game.settle();
  // Forty events of 100,000 characters make about 4 MB, well above the 2.3 MB that the file and
  // its .old companion may hold together, so older lines have to be given up.
  for (int event = 0; event < 40; ++event) game.service().logEvent("large", {{"text", std::string(100'000, 'x')}});
  const std::uintmax_t size = std::filesystem::file_size(game.file);
  EXPECT_LT(size + std::filesystem::file_size(game.file.string() + ".old"), 2'300'000u);
  Settings::instance->featuresAssetBase->analytics = false;
  Analytics::Instance->PopupShown("unheard");
  // With the switch off the file must not grow by a single byte, so the size taken before still
  // holds.
  EXPECT_EQ(std::filesystem::file_size(game.file), size);
}

TEST(AnalyticsOfTheGame, ALineThatWasCutOffSwallowsNoOtherEvent) {
  ServedGame game;
  game.settle();
  // Writes half an event without a newline, the state a kill in the middle of a write leaves. The
  // temporary stream closes at the end of the statement, so the text is on disk before the next
  // event is logged.
  std::ofstream(game.file, std::ios::app) << R"({"event": "cut o)";
  game.service().logEvent("next", {});
  std::ifstream lines(game.file);
  std::string last;
  for (std::string line; std::getline(lines, line);) last = line;
  // The new event must begin on a line of its own. Appended directly to the broken text, it would
  // be unreadable too.
  EXPECT_EQ(last, R"({"event": "next", "properties": {}})");
}

TEST(AnalyticsOfTheGame, CrossPromotionStartsForWhoCameByIt) {
  ServedGame game;
  // Stops at the age gate, where the user data can be reached but the start is not over, so that
  // the flag is set before settle() carries on.
  ASSERT_TRUE(game.until([] { return Main::instance && Main::instance->ageGate; }));
  MainBase::UserDataInstance()->setIntFlag(IntValueFlag::CrossPromoInstall, true);
  game.settle();
  // The cast is unchecked and relies on the cross promotion service being the local one in this
  // game.
  const auto& second = static_cast<LocalEventAnalytics&>(*AnalyticsServices::instance().crossPromo);
  EXPECT_EQ(second.userId, MainBase::UserDataInstance()->guidString);
  EXPECT_EQ(textOf(*second.trackingOptions.find("disableADID")), "True");
  EXPECT_THAT(game.errors(), IsEmpty());
}

// --- what waits

TEST(WaitingEvents, OutliveAKillAndAreSentOnce) {
  // One folder serves three runs, so each finds what the run before it left on disk.
  const TestFolder data;
  GameWorld::inAnotherProcess([&] {
    // This attribution gives no answer by itself, so the events of the first run have to wait and
    // its log stays empty.
    SilentAttribution::install();
    ServedGame game(data.path);
    game.settle();
    // Two ways of waiting are tested: "queued" goes through the tracker, "cached" through the
    // wrapper, and both have to be stored before the process dies.
    gameTracker().TrackEvent("queued", {{"number", 3}, {"flag", true}, {"nothing", {}}});
    EventAnalyticsWrapper::Instance().logEvent("cached", {{"number", 4}}, &gameTracker(), true);
    game.frames();
    EXPECT_THAT(game.newEvents(), IsEmpty());
    die();
  });
  GameWorld::inAnotherProcess([&] {
    ServedGame game(data.path);
    game.settle();
    // What waited comes back as text, so 3 is sent as "3" and true as "True", while null stays
    // null. The first run's launch events are sent now as well, ahead of the session that this run
    // starts.
    EXPECT_THAT(game.newEvents(),
        ElementsAre(StartsWith("LAUNCH_FIRST_TIME"),
            StartsWith("LAUNCH_SESSION_STARTED"),
            R"(queued {"number": "3", "flag": "True", "nothing": null})",
            StartsWith("LAUNCH_SESSION_COMPLETED"),
            StartsWith("LAUNCH_SESSION_STARTED"),
            R"(cached {"number": "4"})",
            "INSTALL_PARAMETERS_RECEIVED {}"));
    die();
  });
  ServedGame game(data.path);
  // Drops the lines that the second run left in the file. What is compared below comes from the
  // third start alone, so a queued or cached event sent twice would show up.
  game.newEvents();
  game.settle();
  EXPECT_THAT(game.newEventNames(),
      ElementsAre("LAUNCH_SESSION_COMPLETED", "LAUNCH_SESSION_STARTED", "INSTALL_PARAMETERS_RECEIVED"));
}

TEST(WaitingEvents, AreReadInTheirOldFormAndDroppedWhenDamaged) {
  TestWorld world;
  using Queue = Module::TrackEventCacheDataQueue;
  // The old form names its four lists without the m_ prefix. Loading and saving must turn them
  // into the new names and keep the values, including the marker that stands for null.
  Preferences::setText(Queue::EVENTS_TO_TRACK_KEY,
      R"({"m_data":[{"eventName":"old","eventDataKeys":["a"],"eventDataValues":["1"],"userDataKeys":["b"],)"
      R"("userDataValues":["__ANALYTICS_MODULE_NULL_VALUE"],"endPoint":3}]})");
  Queue::Load().Save();
  EXPECT_EQ(Preferences::getText(Queue::EVENTS_TO_TRACK_KEY),
      R"({"m_data":[{"eventName":"old","m_eventDataKeys":["a"],"m_eventDataValues":["1"],"m_userDataKeys":["b"],)"
      R"("m_userDataValues":["__ANALYTICS_MODULE_NULL_VALUE"],"endPoint":3}]})");
  // Text that breaks off cannot be parsed and yields an empty queue, not an error that stops the
  // start.
  Preferences::setText(Queue::EVENTS_TO_TRACK_KEY, R"({"m_data":[{)");
  EXPECT_EQ(Queue::Load().Count(), 0u);
}

TEST(ConversionData, ExistsWhenItCanBeReadAndDoesNotDenyIt) {
  TestWorld world;
  using Data = Module::InstallConversionData;
  EXPECT_FALSE(Data::Load().exists);
  // A record without the exists field counts as existing, one that says false does not, and
  // neither does one that breaks off. Each text replaces the one before it, and Load() reads it
  // anew.
  for (const auto& [text, exists] : {std::pair(R"({"m_keys":["a"],"m_values":["1"]})", true),
           std::pair(R"({"m_keys":["a"],"m_values":["1"],"exists":false})", false),
           std::pair(R"({"m_keys":[)", false)}) {
    Preferences::setText(Data::PLAYER_PREFS_KEY, text);
    EXPECT_EQ(Data::Load().exists, exists) << text;
  }
}

TEST(ThreadsOfAttribution, EventsLeaveAfterTheWaitAndALateResultStillCounts) {
  SilentAttribution& attribution = SilentAttribution::install();
  ServedGame game;
  // The comma runs the answer to the age gate on every check and passes on only the second value,
  // so the loop ends once the module is initialized.
  ASSERT_TRUE(game.until([] { return GameWorld::answerAgeGate(), AnalyticsModule::isInitialized(); }));
  // The wait for the attribution lasts about ten seconds from the initialization: after 9.9
  // nothing may have been sent, and within another 0.2 the file must exist.
  game.seconds(9.9f);
  EXPECT_THAT(game.newEvents(), IsEmpty());
  ASSERT_TRUE(game.until([&] { return std::filesystem::exists(game.file); }, 0.2f));
  EXPECT_THAT(game.newEventNames(), ElementsAre("LAUNCH_FIRST_TIME")) << "one a frame";
  EXPECT_EQ(game.userProperty("media_source"), "absent");

  // Two results arrive one after the other. The first fixes the media source and the _init
  // properties, the second changes only the _act ones. The cost comes with the second result, so
  // atrib_costAmount_init stays absent while atrib_costAmount_act becomes 1.5.
  for (const char* const network : {"Google Ads Search", "Another"}) {
    AttributionService::Attribution result;
    result.network = network;
    if (result.network == "Another") result.costAmount = 1.5;
    // The result is delivered from another thread while frames run. The join comes before the next
    // pass, so the two results cannot overtake each other.
    std::jthread service([&] { attribution.configuration.attributionChanged(result); });
    game.frames(3);
    service.join();
    game.frames(10);
  }
  EXPECT_EQ(attribution.events, Texts(2, "INSTALL_PARAMETERS_RECEIVED"));
  Analytics::Instance->PopupShown("any");
  EXPECT_EQ(game.userProperty("media_source"), "googleadwords_int");
  EXPECT_EQ(game.userProperty("atrib_network_init"), "Google Ads Search");
  EXPECT_EQ(game.userProperty("atrib_network_act"), "Another");
  EXPECT_EQ(game.userProperty("atrib_costAmount_init"), "absent");
  EXPECT_EQ(game.userProperty("atrib_costAmount_act"), "1.5");
}

// --- the other services

TEST(Adapters, ProgressionIsSentOnceAndOnlyInTheFirstDays) {
  using enum Module::EProgressionEvent;
  SilentAttribution& attribution = SilentAttribution::install();
  ServedGame game;
  moduleSettings().maxWaitForInstallParameters = 0.9f;  // whole seconds count
  game.settle();
  auto& user = engine::Builtin::load<Module::AnalyticsModuleTracker>("Analytics/SessionTracker")->userData();
  user.daysAfterInstall = 3;
  // On day 3 the event is still allowed, but the same one twice must go out once. On day 4 another
  // event is refused although it was never sent.
  for (const auto event : {D3PROGRESSION_TOP_5, D3PROGRESSION_TOP_5}) gameTracker().TrackProgressionEvent(event, {});
  user.daysAfterInstall = 4;
  gameTracker().TrackProgressionEvent(D3PROGRESSION_TOP_20, {});
  EXPECT_THAT(attribution.events, ElementsAre("D3PROGRESSION_TOP_5"));
  // The names already sent are kept in the preferences, so the rule of sending once can hold
  // across restarts.
  EXPECT_EQ(Preferences::getText("PROGRESSION_EVENTS_TRACKED_KEY"), R"({"list":["D3PROGRESSION_TOP_5"]})");
}

// Keeps the callback of the dependency check without calling it, so the test decides when the
// check ends and with what result. Events are noted as the name directly followed by the JSON.
struct SlowAppAnalytics : AppAnalyticsService {
  std::function<void(bool, std::string_view)> answer;
  Texts events;
  void checkDependencies(std::function<void(bool, std::string_view)> given) override { answer = std::move(given); }
  void logEvent(std::string_view name, const EventData& parameters) override {
    events.push_back(std::string(name) + parameters.toJson());
  }
};

TEST(Adapters, AppAnalyticsWaitForTheirDependencies) {
  const auto settings = engine::createAsset<Module::AnalyticsModuleSettings>();
  settings->enableAppAnalyticsAndroid = true;
  for (const bool available : {true, false}) {
    // Each pass needs its own service and adapter, since the answer of the first pass would
    // otherwise decide the second.
    const auto service = std::make_shared<SlowAppAnalytics>();
    AnalyticsServices::instance().app = service;
    const auto adapter = Module::IAppAnalyticsAdapter::create(*settings);
    adapter->Initialize();
    // Tracked before the check has ended, so it must be held back and sent only after a good
    // answer.
    adapter->TrackEvent("early", {{"level id", "12"}, {"word", "12a"}, {"none", {}}});
    EXPECT_THAT(service->events, IsEmpty());
    service->answer(available, "status");
    adapter->TrackEvent("late", {});
    // Blanks in parameter names become underscores. Text that is a whole number is sent as a
    // number, so "12" becomes 12 while "12a" stays text, and a null is replaced by the marker.
    const Texts sent{R"(early{"level_id": 12, "word": "12a", "none": "__ANALYTICS_MODULE_NULL_VALUE"})", "late{}"};
    // If the dependencies are missing, neither the held event nor the later one is sent.
    EXPECT_EQ(service->events, available ? sent : Texts());
  }
}

TEST(Adapters, WithAllServicesOffNothingWaitsAndNothingIsSent) {
  ServedGame game;
  Module::AnalyticsModuleSettings& settings = moduleSettings();
  // The switches must be off before settle(), because the module takes its settings during the
  // start.
  settings.enableEventAnalyticsAndroid = settings.enableAppAnalyticsAndroid = false;
  settings.enableAttributionAndroid = settings.enableSocialAndroid = false;
  game.settle();
  EXPECT_TRUE(AnalyticsModule::isInitialized());
  // The stored queue must not even exist: with no service to send to, a waiting event would never
  // leave it.
  EXPECT_FALSE(Preferences::has("Analytics_Events_To_Track"));
  EXPECT_THAT(game.newEvents(), IsEmpty());
  EXPECT_FALSE(AnalyticsServices::instance().social->isInitialized());
}

TEST(AnalyticsModuleStart, DamagedRecordsAreReplacedAndReported) {
  ServedGame game;
  // Two kinds of damage: "{}" can be parsed but lacks its values, while the other text is not JSON
  // at all. They lead to different messages below.
  Preferences::setText("AnalyticsModule_User_Data", "{}");
  Preferences::setText("AdsModule_Analytics_UserData", "{broken");
  game.settle();
  EXPECT_THAT(game.errors(),
      ElementsAre(HasSubstr("appName is invalid"),
          HasSubstr("Old user, but data is not valid!"),
          HasSubstr("Old user, but serialization failed!")));
  // Each of the three errors becomes an event too, and LAUNCH_FIRST_TIME shows that the player is
  // taken for a new one. The order is left open.
  EXPECT_THAT(game.newEventNames(),
      testing::UnorderedElementsAre("LAUNCH_FIRST_TIME",
          "DIAGNOSTICS_ERROR_MESSAGE",
          "DIAGNOSTICS_ERROR_MESSAGE",
          "DIAGNOSTICS_ERROR_MESSAGE",
          "LAUNCH_SESSION_STARTED",
          "INSTALL_PARAMETERS_RECEIVED"));
}

TEST(AnalyticsModuleStart, WithoutASessionTrackerTheGameGoesOn) {
  ServedGame game;
  // Removes the trackers before the module starts, so it cannot initialize. Tracking an event
  // afterwards may only leave a message in the log.
  moduleSettings().trackers.clear();
  game.settle();
  Analytics::Instance->PopupShown("lost");
  EXPECT_FALSE(AnalyticsModule::isInitialized());
  EXPECT_TRUE(game.logged("Initialize the Analytics Module before tracking any event. Caused by: ProjectAnalyticsTr"));
}

// --- sessions

std::int64_t clockTicks = 0;
// Moves the clock without running a frame, so the game can notice the change only when it next
// reads the time.
void pass(std::int64_t seconds) { clockTicks += seconds * DateTime::ticksPerSecond; }
// The function returned here keeps the pointer and not a copy of the text, so the text must still
// exist when the game starts. The literals used in the tests do.
GameWorld::Adjust startingAt(const char* time) {
  return [time](engine::ApplicationSettings& settings) {
    RaceDirector::skipTheIntroduction();
    clockTicks = DateTime::parse(time)->ticks;
    settings.utcClock = [] { return clockTicks; };
  };
}

// The time passes between pause and resume, with a frame after each, so the game handles both and
// sees the whole gap as absence.
void stayAway(GameWorld& game, std::int64_t seconds) {
  game.application.pause(true);
  game.frames();
  pass(seconds);
  game.application.pause(false);
  game.frames();
}

// Of the session that was completed last.
double sessionTime(const std::filesystem::path& data) {
  // Stays -1 if no session was completed. Later lines overwrite earlier ones, so the last
  // completed session wins.
  double seconds = -1;
  std::ifstream lines(data / "analytics.jsonl");
  for (std::string line; std::getline(lines, line);)
    if (const engine::JsonValue event = engine::parseJson(line); event.find("properties")->find("session_time"))
      seconds = std::stod(event.find("properties")->find("session_time")->text);
  return seconds;
}

TEST(Sessions, EndWithALongPauseAndCountTheirDays) {
  // Starts an hour before midnight, so that a short absence can later cross into another day.
  GameWorld game(startingAt("2025-01-08 23:00:00"));
  ASSERT_TRUE(game.reachMenu());
  game.seconds(2);
  const auto user = [](const char* key) { return textOf(AnalyticsModule::GetUserData(key)); };
  EXPECT_EQ(user("app"), "Brinbrin Run");
  // 8 January 2025 is a Wednesday, day 3. Week 1 ends on Sunday the 5th, so the 8th lies in week
  // 2.
  EXPECT_EQ(user("cohort_day") + " " + user("cohort_weekday") + " " + user("cohort_week_number"), "2025-01-08 3 2");
  // The clock set by hand has not moved yet, so these two seconds come from the frames that ran.
  EXPECT_GE(std::stoi(user("time_spent_in_game")), 2);
  // An absence of 299 seconds continues the session and one of 301 starts a new one.
  stayAway(game, 299);
  EXPECT_EQ(user("session"), "1");

  pass(21);
  stayAway(game, 301);
  EXPECT_EQ(user("session") + " " + user("active_days_after_install"), "2 0");
  // The completed session lasted 299 + 21 = 320 seconds. The short absence counts as part of it,
  // the long one that ended it does not.
  EXPECT_EQ(sessionTime(game.folder), 320);

  // A switch, so it has to be called a second time below. While events are blocked, even 1000
  // seconds away start no new session.
  gameTracker().SwitchBlockEvents();
  stayAway(game, 1000);
  EXPECT_EQ(user("session"), "2") << "as under an advert";
  gameTracker().SwitchBlockEvents();

  // By now it is 23:27:01, and one more hour leads to 00:27:01 on the next day. That is a new
  // active day but not yet 24 hours after the install, hence 1 and 0.
  stayAway(game, 3600);
  EXPECT_EQ(user("session") + " " + user("active_days_after_install") + " " + user("days_after_install"), "3 1 0");
  // Only the days on which the game was played count as active, so a year away adds one there but
  // 365 to the days since the install.
  stayAway(game, 365 * 86'400);
  EXPECT_EQ(user("active_days_after_install") + " " + user("days_after_install"), "2 365");
}

TEST(Sessions, OneThatIsKilledWithoutAPauseEndsAtItsLastEvent) {
  const TestFolder data;
  GameWorld::inAnotherProcess([&] {
    GameWorld game(data.path, startingAt("2025-01-08 10:00:00"));
    ASSERT_TRUE(game.reachMenu());
    // The long absence completes the first session, so the kill hits a second one whose only later
    // event comes 40 seconds in.
    stayAway(game, 1000);
    pass(40);
    Analytics::Instance->PopupShown("last");
    game.seconds(1);
    die();
  });
  GameWorld::earlierRun(
      data.path,
      [&](GameWorld& game) {
        ASSERT_TRUE(game.reachMenu());
        game.seconds(1);
        // The next start completes the killed session. It ends at the last event, after 40
        // seconds, and not at this start nearly two hours later.
        EXPECT_EQ(sessionTime(data.path), 40);
        // The session of this run began at 12:00:00, so quitting after these seven completes it
        // with 7.
        pass(7);
      },
      startingAt("2025-01-08 12:00:00"));
  EXPECT_EQ(sessionTime(data.path), 7) << "the quit completes its own";
}

TEST(Cohorts, TheFirstWeekHoldsNewYearAndWeeksBeginOnMonday) {
  const std::pair<const char*, int> weeks[] = {
      {"2023-01-01", 1}, {"2023-01-02", 2}, {"2024-01-07", 1}, {"2024-01-08", 2}, {"2012-12-31", 54}};
  // Week 1 lasts from New Year to the first Sunday, however short. 1 January 2023 was a Sunday, so
  // the 2nd already begins week 2, while in 2024 week 1 has seven days. In 2012 week 1 was a
  // single Sunday too and the year had 366 days, so 31 December begins week 54.
  for (const auto& [day, week] : weeks) EXPECT_EQ(Cohort::weekOfYear(*DateTime::parse(day)), week) << day;
}

// --- the statistics of runs

TEST(RunStatistics, AreStoredByRace) {
  TestWorld world;
  // Written before the recorder is first used, so that it starts from text it cannot read. It must
  // then hold no records, and asking for an unknown race gives a median of 0.
  Preferences::setText(LevelCompleteRecorder::KEY, "damaged");
  LevelCompleteRecorder& recorder = *LevelCompleteRecorder::Instance();
  EXPECT_EQ(recorder.Get(1).FpsMedian(), 0);
  recorder.Append(1, {58, 12, 3, 4, 5, 1, 10, 2, false});
  // The last value marks a run that was given up. Its fps, jumps and wallruns are counted, so
  // jumps reach 10 + 9 = 19 and wallruns 5 + 2 = 7, but its trophies 99 and place 8 are left out.
  recorder.Append(1, {60, 99, 8, 0, 2, 0, 9, 0, true});
  EXPECT_EQ(Preferences::getText(LevelCompleteRecorder::KEY),
      R"({"levelRecords":[{"level_id":"1","fps":[{"value":"58","count":1},{"value":"60","count":1}],)"
      R"("trophies":[{"value":"12","count":1}],"positions":[{"value":"3","count":1}],"likesCount":[],"attempts":2,)"
      R"("total_giveups":1,"total_collisions":4,"total_wallruns":7,"total_ziplines":1,"total_jumps":19,)"
      R"("total_falls":2}]})");
  // Destroying the recorder forces the next Instance() to read the preferences again. Race 1 must
  // still have its two attempts after race 2 has been added.
  engine::destroyNow(&recorder.object());
  LevelCompleteRecorder::Instance()->Append(2, {});
  EXPECT_EQ(LevelCompleteRecorder::Instance()->Get(1).attempts, 2);
}

TEST(RunStatistics, HaveAveragesAndMedians) {
  struct Case {
    std::vector<ValueCount> fps;
    std::int32_t attempts, average, median;
  };
  // The average divides by the counted values and drops the fraction: 249 / 4 gives 62. The median
  // goes by the attempts: of 58, 60, 61 and 70 the middle two give 60.5, cut to 60. In the third
  // case the average is 330 / 6 = 55, but two attempts take only 30 and 60, so the median is 45.
  // Text that is no number adds 0 and still counts, and "058" is read as 58. The last case sums to
  // 120,000,000,000, too much for 32 bits.
  const Case cases[] = {
      {{{"70", 1}, {"58", 1}, {"61", 1}, {"60", 1}}, 4, 62, 60},
      {{{"058", 1}, {"60", 2}}, 3, 59, 60},
      {{{"30", 1}, {"60", 5}}, 2, 55, 45},  // more values than attempts
      {{{"60", 1}, {"x", 1}}, 3, 30, 0},
      {{{"60", 2'000'000'000}}, 2'000'000'000, 60, 60},
  };
  for (const Case& c : cases) {
    LevelRecord record;
    record.fps = c.fps;
    record.attempts = c.attempts;
    EXPECT_EQ(std::pair(record.FpsAvg(), record.FpsMedian()), std::pair(c.average, c.median)) << c.attempts;
  }
}

}  // namespace
