/*
 * Takes the game through its age question and consent popups, then reads back what the advert,
 * social and event services hold. A scripted phone stands in for the platform: it delivers the
 * advertising identifier from a thread and holds the tracking question back until a test answers
 * it. Where a test uses both the phone and the game, the phone is installed first, so that it is
 * there from the start. The last two tests leave the screens out and step the identifier's
 * routines by hand, so they can change the phone's answers between steps.
 */
#include "engine/content/Preferences.hpp"
#include "engine/ui/Controls.hpp"
#include "game/framework/config/Settings.hpp"
#include "game/persistence/save/DataHandlerBase.hpp"
#include "game/services/ads/outside/LocalAdMediation.hpp"
#include "game/services/analytics/Analytics.hpp"
#include "game/services/consent/AgeGate.hpp"
#include "game/services/consent/module/AdvertisingIdentifier.hpp"
#include "game/services/consent/module/UserConsentModule.hpp"
#include "game/ui/text/Loc.hpp"
#include "tests/services/ServedGame.hpp"
#include "tests/support/TestWorld.hpp"

#include <thread>

namespace {

using namespace YModules::UserConsent;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::MatchesRegex;
using testing::StartsWith;

struct Phone : AdvertisingPlatform {
  // The platform instance owns the phone, so the returned reference is good until another one is
  // installed.
  static Phone& install() { return static_cast<Phone&>(*(instance() = std::make_shared<Phone>())); }

  Reply reply{"the-id", true, ""};
  std::string version = "14.5";
  TrackingAuthorizationStatus status{};
  std::function<void()> question;
  // Joins when it is replaced or destroyed, so two answers do not overlap. As the last member it
  // is destroyed first, while the others still exist.
  std::jthread answering;

  bool requestAdvertisingIdentifier(std::function<void(Reply)> to) override {
    // The thread gets its own copies of the callback and the reply, so a test may change the reply
    // for the next request at once.
    answering = std::jthread(to, reply);
    return true;
  }
  std::string systemVersion() const override { return version; }
  bool advertisingTrackingEnabled() const override { return true; }
  TrackingAuthorizationStatus trackingAuthorizationStatus() const override { return status; }
  // Keeps the callback instead of calling it. A test sets the status and then calls question,
  // which plays the part of the player's answer.
  void requestTrackingAuthorization(std::function<void()> replied) override { question = std::move(replied); }
};

// Dereferences without a check: the object must be in an open scene, with the component on it,
// before this is called.
template <class T> T& found(std::string_view name) { return *engine::Scenes::findByName(name)->getComponent<T>(); }

void tellAge(ServedGame& game, float age) {
  // Main appears before its age gate does, so both are awaited before the slider is looked up.
  ASSERT_TRUE(game.until([] { return Main::instance && Main::instance->ageGate; }));
  game.picture("age-unasked");
  found<engine::Slider>("Slider").setValue(age);
  game.frames();
  game.picture("age");
  game.press("Play");
}

// The options and DO_NOT_SELL are worded as prohibitions and so carry the opposite of the consent.
// With false, disableIDFA must be True, ads_personalized False and the identifier INVALID. With
// true, the identifier must be the one from the installed phone's default reply.
void expectEveryServiceIsTold(bool consent) {
  const std::string yes = consent ? "True" : "False", no = consent ? "False" : "True";
  auto& adverts = found<LocalAdMediation>("__AdsModule__");
  EXPECT_EQ(adverts.consent, consent);
  // Metadata are spelt in lower case, unlike the True and False of the options and user
  // properties.
  EXPECT_EQ(adverts.metadata["DO_NOT_SELL"], consent ? "false" : "true");
  EXPECT_EQ(static_cast<LocalSocial&>(*AnalyticsServices::instance().social).collectsAdvertiserId, consent);
  for (const char* const option : {"disableCity", "disableIDFV", "disableIDFA", "disableADID"})
    EXPECT_EQ(textOf(*ServedGame::service().trackingOptions.find(option)), no) << option;
  EXPECT_EQ(ServedGame::userProperty("ads_personalized"), yes);
  EXPECT_EQ(ServedGame::userProperty("idfa_gaid"), consent ? "the-id" : AAdvertisingIdentifier::INVALID);
}

TEST(Consent, AFirstLaunchLeavesItsEvents) {
  ServedGame game;
  // Sixteen is old enough to be asked about adverts; the test with fifteen presses no second
  // button.
  tellAge(game, 16);
  game.picture("personalized-ads");
  game.press("Accept");
  game.settle();
  // The whole sequence is compared, so an extra, missing or reordered event fails. Patterns stand
  // in where the values depend on the device or the hour, and they must match the entire line.
  EXPECT_THAT(game.newEvents(),
      ElementsAre(
          MatchesRegex(R"(LAUNCH_FIRST_TIME \{"install_mode": .*"installer_name": .*"locale": "en-US", )"
                       R"("supports2DArrayTextures": .*"supportsGPUInstancing": .*"graphicsDeviceVersion": .*)"),
          MatchesRegex(R"(LAUNCH_SESSION_STARTED \{"session_during_day": "1", "push": "None", "launch_count": "1", )"
                       R"("hour": "[0-9]+", "locale": "en-US", "time_since_last": "0"\})"),
          R"(POPUP_POPUP_PRESSED {"age": "16", "type": "age_gate", "result": "accepted"})",
          R"(POPUP_POPUP_SHOWN {"type": "personalized_ads"})",
          "INSTALL_PARAMETERS_RECEIVED {}",
          R"(POPUP_POPUP_PRESSED {"type": "personalized_ads", "result": "accepted"})"));
  EXPECT_THAT(game.errors(), IsEmpty());
}

TEST(ServicesLog, IsQuietUntilAskedAndHasNoColorTags) {
  // Capturing begins before the game is built, so lines written during its start count as well.
  testing::internal::CaptureStderr();
  ServedGame game;
  game.settle();
  EXPECT_THAT(testing::internal::GetCapturedStderr(), testing::Not(testing::HasSubstr("Module]")));

  Log::detailedDebugLevels = Log::DServices;
  testing::internal::CaptureStderr();
  // The text itself looks like a colour tag and must come out whole: the log may not get rid of
  // tags by cutting them out of the finished line.
  Analytics::Instance->PopupShown("a <color= b> c");
  const std::string lines = testing::internal::GetCapturedStderr();
  EXPECT_THAT(lines, StartsWith("[Analytics Module] TrackEvent [EVENT_ANALYTICS]: POPUP_POPUP_SHOWN"));
  EXPECT_THAT(lines, testing::EndsWith("type: a <color= b> c\n"));
}

TEST(FirstLaunch, TellsOfTheInstallationAndTheGraphicsDriver) {
  // The settings have to be changed before the game starts, because the launch event describes
  // them. The callback does that, which the constructor of ServedGame does not offer.
  PlayedGame game(PlayedGame::PastTutorial, {}, [](engine::ApplicationSettings& settings) {
    settings.installMode = "Store";
    settings.installerName = "a.store";
    // Without a display there is no graphics driver to describe, hence the two zeros and the
    // "none" expected below.
    settings.display = engine::ApplicationSettings::Display::None;
  });
  ASSERT_TRUE(game.reachMenu());
  game.seconds(1);
  std::string first;
  // The first line is enough, as the launch event is written ahead of the others.
  std::getline(std::ifstream(game.folder / "analytics.jsonl"), first);
  EXPECT_THAT(first,
      testing::HasSubstr(R"({"install_mode": "Store", "installer_name": "a.store", "locale": "en-US", )"
                         R"("supports2DArrayTextures": "0", "supportsGPUInstancing": "0", )"
                         R"("graphicsDeviceVersion": "none"})"));
}

TEST(AgeGateScreen, ReportsTheLinksThatAreRead) {
  ServedGame game;
  ASSERT_TRUE(game.until([] { return Main::instance && Main::instance->ageGate; }));
  // Tries points 8 units apart over an area of 540 by 960 until a label reports the wanted link
  // there, then taps that point. No position is written down, so the layout may change. The index
  // counts within one label, and the first label that has it wins.
  const auto tapLink = [&](int index) {
    // Lets a changed text or view take effect before the labels are searched.
    game.frames();
    for (const auto label : Main::instance->ageGate->object().getComponentsInChildren<engine::Label>())
      for (engine::Vector2 at; at.y < 960; at.y += 8)
        for (at.x = 0; at.x < 540; at.x += 8)
          if (label->linkIndexAt(at) == index) return game.tap(at);
    FAIL() << "no link " << index;
  };
  tapLink(0);
  tapLink(1);
  tellAge(game, 30);
  // The same index now means another link: on the age view 0 was the terms of service, on this
  // view it is the privacy policy.
  tapLink(0);
  engine::Label& text = found<engine::Label>("Why");
  // This view's text has one link of its own, with index 0, so the added one gets index 1. Its
  // address is unknown to the gate, which must log an error and send no event.
  text.setText(text.text() + " <link=https://example.com/terms>terms</link>");
  tapLink(1);
  game.press("Deny");
  game.settle();

  Texts read;
  // Keeps the events about links that were read and cuts off what precedes "read_", so the age in
  // them does not matter.
  for (const std::string& event : game.newEvents())
    if (event.find(R"("age_gate", "result": "read_)") != event.npos) read.push_back(event.substr(event.find("read_")));
  EXPECT_THAT(read,
      ElementsAre(
          StartsWith("read_terms_of_service"), StartsWith("read_privacy_policy"), StartsWith("read_privacy_policy")));
  EXPECT_THAT(game.errors(), ElementsAre(testing::HasSubstr("Unexpected link 'https://example.com/terms' index 1")));
}

TEST(Consent, OfAChildIsNeverGiven) {
  // The phone has a valid identifier to offer, so INVALID in the check shows that it was withheld
  // and not merely lacking.
  Phone::install();
  ServedGame game;
  tellAge(game, 15);
  game.settle();
  expectEveryServiceIsTold(false);
  // The age of a child is sent as -1 instead of 15. The pattern accepts it as a number or as text.
  EXPECT_THAT(game.newEvents(), testing::Contains(testing::ContainsRegex(R"("age": "?-1)")));
}

TEST(Consent, ChangedInTheSettingsCountsAtOnce) {
  Phone::install();
  ServedGame game;
  tellAge(game, 30);
  game.press("Deny");
  game.settle();
  expectEveryServiceIsTold(false);

  GUIPanels::instance->ShowGUIPanel(GUIPANEL::UiCanvas_Settings);
  // The player has just denied, so accepting first and denying afterwards makes both rounds a real
  // change.
  for (const bool consent : {true, false}) {
    EventHandlerBase::_instance->DefaultBehaviour(Quennet::Input::ID::Button_UserData);
    game.seconds(1);
    game.picture("consent-in-settings");
    game.press(consent ? "Accept" : "Deny");
    // No settling comes between the press and this check: the services must know by the time the
    // press is done.
    expectEveryServiceIsTold(consent);
  }
  EXPECT_THAT(game.errors(), IsEmpty());
}

TEST(Consent, ThatIsWithdrawnStaysSoAfterAKill) {
  const TestFolder data;
  // The first run needs a process of its own because it ends without any cleaning up, which would
  // end the tests too.
  GameWorld::inAnotherProcess([&] {
    ServedGame game(data.path);
    tellAge(game, 30);
    game.press("Accept");
    game.settle();
    // Puts the given consent into the save on purpose, so that the later refusal has something
    // older to win against.
    DataHandlerBase::_instance->savePlayerData();
    GUIPanels::instance->ShowGUIPanel(GUIPANEL::UiCanvas_Settings);
    EventHandlerBase::_instance->DefaultBehaviour(Quennet::Input::ID::Button_UserData);
    game.press("Deny");
    // Leaves without destructors or exit handlers, so the refusal survives only if it was stored
    // when the button was pressed. The exit code passes a failed expectation on to the parent.
    std::_Exit(testing::Test::HasFailure());
  });
  ServedGame game(data.path);
  game.settle();
  EXPECT_FALSE(UserConsentModule::playerConsents());
}

TEST(Consent, TheModulesPopupsStoreTheirAnswer) {
  Phone::install();
  ServedGame game;
  tellAge(game, 30);
  game.press("Accept");
  game.settle();
  // Throws away the events up to here, so the next call returns those of the popup alone.
  game.newEvents();
  // Runs an area's popup as a routine, presses the button and returns the consent that is then
  // stored. The routine must have ended and the canvas be gone by then, or the next popup would
  // meet the old one.
  const auto answer = [&](AConsentArea& area, const char* button) {
    const engine::RoutineHandle shown = Main::instance->startRoutine(area.ShowPopupAsync());
    game.frames();
    game.picture(std::string("popup-") + button);
    game.press(button);
    EXPECT_FALSE(shown.isRunning() || engine::Scenes::findByName("User Consent Canvas"));
    return area.consent();
  };
  // Cancelling keeps the earlier answer, which was Accept, so the consent is still true.
  EXPECT_TRUE(answer(UserConsentModule::personalizedAds(), "Cancel"));
  expectEveryServiceIsTold(true);
  EXPECT_THAT(game.newEvents(),
      ElementsAre(R"(POPUP_SCREEN_SHOWN {"name": "personalized_ads", "screen_stage": 0})",
          R"(POPUP_SCREEN_CLICKED {"name": "personalized_ads", "screen_stage": 0, "button": "cancel"})"));
  EXPECT_FALSE(answer(UserConsentModule::personalizedAds(), "Deny"));
  expectEveryServiceIsTold(false);

  EXPECT_TRUE(answer(UserConsentModule::legalTerms(), "Accept"));
  EXPECT_EQ(engine::Preferences::getInt("TOS_AND_PP_1_ACCEPTED"), 1);
  // Terms once accepted are not asked about again, so the routine ends as it starts. The popup for
  // personalized adverts did open again after an answer.
  EXPECT_FALSE(Main::instance->startRoutine(UserConsentModule::legalTerms().ShowPopupAsync()).isRunning());
}

TEST(AgeGateScreen, FitsAWideScreenAndTakesAnotherFontForUnknownLetters) {
  GameWorld game([](engine::ApplicationSettings& settings) { settings.screenWidth = 1280; });
  ASSERT_TRUE(game.until([] { return Main::instance && Main::instance->ageGate; }));
  AgeGate& gate = *Main::instance->ageGate;
  const auto content = gate.transform().find("Content")->getComponent<engine::RectTransform>();
  // The content keeps the shape of an upright phone, 9 to 16 or 0.5625, however wide the screen
  // is.
  EXPECT_NEAR(content->width() / content->height(), 0.5625f, 0.001f);
  for (const engine::Vector3& corner : content->find("Age")->getComponent<engine::RectTransform>()->worldCorners())
    EXPECT_TRUE(corner.y >= 0 && corner.y <= 960) << corner.y;

  const auto deny = content->find("User data/Deny/Text")->getComponent<engine::Label>();
  // No font of its own means that the label uses the standard one.
  EXPECT_FALSE(deny->font());
  // As if the first face had none of the letters.
  const auto faces = engine::Label::standardFont()->fallbacks;
  // The empty face comes first and the former second face follows, so letters can only be found in
  // faces[1].
  engine::Label::setStandardFont(engine::Font::fromFaces({engine::Font::fromFaces({}), faces[1]}));
  // The fonts are chosen when a view is shown, so it has to be shown again after the change.
  gate.Show(AgeGate::ViewType::Age);
  EXPECT_EQ(deny->font(), faces[1]);
}

TEST(ThreadsOfTheIdentifier, ItIsAskedForUntilThereIsOne) {
  TestWorld world;
  Phone& phone = Phone::install();
  const std::string invalid = AAdvertisingIdentifier::INVALID;
  // The order matters, as the module keeps what it has found. An error, forbidden tracking and a
  // blank identifier each give INVALID and leave the question open. "c" is then accepted and kept,
  // so "d" changes nothing.
  const std::pair<AdvertisingPlatform::Reply, std::string> cases[] = {{{"a", true, "broken"}, invalid},
      {{"b", false, ""}, invalid},
      {{" ", true, ""}, invalid},
      {{"c", true, ""}, "c"},
      {{"d", true, ""}, "c"}};
  for (const auto& [reply, expected] : cases) {
    phone.reply = reply;
    std::string identifier;
    // The reply comes from another thread, so frames pass between the steps until the routine is
    // done. It writes into identifier, which therefore has to outlive it.
    for (engine::Routine get = UserConsentModule::advertisingIdentifier().GetAsync(identifier); get.step();)
      world.frames();
    EXPECT_EQ(identifier, expected) << reply.identifier;
  }
}

TEST(Identifier, NewerSystemsAskThePlayerOnce) {
  TestWorld world;
  Phone& phone = Phone::install();
  IDFA source;
  // At 13.7 the phone's general switch decides, and that is on. At 14.4 tracking is not allowed
  // while the status is unset, yet the player is not asked: the request ends at its first step.
  // From 14.5 it waits for an answer.
  phone.version = "13.7";
  EXPECT_TRUE(source.isTrackingAllowed());
  phone.version = "14.4";
  EXPECT_FALSE(source.isTrackingAllowed());
  EXPECT_FALSE(source.RequestTrackingAuthorizationAsync().step());

  phone.version = "14.5";
  engine::Routine request = source.RequestTrackingAuthorizationAsync();
  // This step hands the callback to the phone; without it there would be no question to answer
  // below.
  ASSERT_TRUE(request.step());
  // The status must be set before the callback runs, as a real system has decided by the time it
  // replies.
  phone.status = TrackingAuthorizationStatus::AUTHORIZED;
  phone.question();
  world.frames();
  EXPECT_FALSE(request.step());
  EXPECT_TRUE(source.isTrackingAllowed());
  EXPECT_FALSE(source.RequestTrackingAuthorizationAsync().step());
}

}  // namespace
