/*
 * Plays the game as a person would, from the controls and screens that are to be seen. `play`
 * fills the sitting with `passTime`, which alternates between `goHome` and a pastime drawn by lot.
 * A pastime often only opens something; `goHome` then calls `carryOn` until the home screen
 * stands, and there adverts, lessons, results and whole runs are dealt with. Most of it rests on
 * `press`, which looks for a fitting control and taps it. Time passes in Phone, whose Closed and
 * Mishap cut through the calls here.
 */
#include "tests/life/Player.hpp"

#include "engine/time/Time.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/meta/screens/home/Teacher.hpp"
#include "game/opponents/race/MultiplayerController.hpp"

#include <limits>

using enum GUIPANEL;

namespace {

constexpr double longestWayHome = 20 * 60;  // seconds

bool asksForAge() { return Main::instance && Main::instance->ageGate; }
bool takesPresses() { return EventHandlerBase::_instance && !EventHandlerBase::_instance->IsInputBlocked(); }
bool menuStands() { return GameWorld::inMenu() && !Loading::instance; }

bool isAtHome() {
  return menuStands() && Phone::topScreen() == UiCanvas_Home && !Teacher::IsHoldingInput() && takesPresses() &&
         !asksForAge();
}

// None between the runs.
engine::Ref<LevelController> runningLevel() {
  const engine::Ref<LevelController> level = LevelController::instance;
  // A race counts as running only once updateMultiplayerController is set; a free run has no
  // multiplayerController and needs no such sign.
  const bool runs = level && level->InitializeDone() && !level->runEndedCalled && !Main::instance->menuIsLoading &&
                    (!level->multiplayerController || level->updateMultiplayerController);
  return runs ? level : nullptr;
}

}  // namespace

// Another factor than Phone's 1000 gives both their own series: with seed 1, sitting 3 starts from
// 7922 here and from 1003 there. So a further throw on one side does not shift the other's.
Player::Player(Phone& phone_, Diary& diary_)
    : phone(phone_),
      diary(diary_),
      dice{std::mt19937(diary.seed * 7919 + diary.sittings)} {}

void Player::play() {
  const Sitting& sitting = diary.sitting;
  if (sitting.measuresMemory) {
    // For a sitting of 12 minutes: a first look at 4, the next about 8 minutes later, and up to
    // two more at the same distance as long as memory has grown between the last two.
    passTime(sitting.minutes / 3);
    diary.lateMemory = measureMemory();
    // What the game needs for the first time stays in memory, however late that is. Only a leak grows every time.
    for (int looks = 0; looks == 0 || (looks < 3 && diary.memoryHasGrown()); ++looks) {
      diary.earlyMemory = diary.lateMemory;
      passTime(static_cast<float>(phone.seconds()) / 60 + sitting.minutes * 2 / 3);
      diary.lateMemory = measureMemory();
    }
  }
  // For the other endings Phone cuts the sitting off from within a wait, so the time here has no
  // limit.
  passTime(sitting.ending == Ending::Quits ? sitting.minutes : std::numeric_limits<float>::infinity());
  // A successful `quit` does not return: its waits end in Closed. Each failed try is followed by
  // the way home, so the next starts from there.
  for (int tries = 0; tries < 10; ++tries, goHome()) quit();
  throw Mishap("the game does not let him quit");
}

void Player::passTime(float untilMinute) {
  for (goHome(); phone.seconds() < 60 * untilMinute; goHome()) choosePastime();
}

// What is in memory follows the last track, the menu's scenery and its music: so they are the same every time.
MemoryUse Player::measureMemory() {
  // Keeps slips out of carryOn and lets `run` give up at once.
  isCareful = true;
  if (!diary.books[Item::Music] && press(ID::Button_Settings)) press(ID::Button_ToggleMusic);
  while (diary.books[Item::ChosenRace] > 0 && press(ID::Button_ChangeSelectedRace, "-1")) {}
  goHome();
  // A fixed seed makes chance fall alike at every look. Afterwards it is seeded from the dice
  // again, or what follows would start from the same chance each time.
  RaceDirector::seedChance(1);
  runFreely();
  // The run itself takes place in here, by way of carryOn.
  goHome();
  RaceDirector::seedChance(dice.numbers());
  isCareful = false;
  return MemoryUse::now();
}

// --- pastimes

void Player::choosePastime() {
  const Books& has = diary.books;
  const struct {
    void (Player::*pastime)();
    int liking;
    Experience brings;
    bool isPromising = true;
  } pastimes[] = {
      {&Player::race, 8, Experience::Victory, false},
      {&Player::runFreely, 1, Experience::FreeRun},
      {&Player::tendBags, 2 + 3 * static_cast<int>(has[Item::Bags]), Experience::Bag, false},
      {&Player::upgradeGadgets, 2, Experience::Upgrade, false},
      {&Player::changeSkin, 1, Experience::Skin, has[Item::Skins] > 0},
      {&Player::lookAtTheRoad, 1, Experience::VictoryRoad},
      {&Player::lookAtEvents, 1, Experience::Events},
      {&Player::fetchGift, 2, Experience::Gift},
      {&Player::fetchGift, 0, Experience::SkippedAdvert},
      {&Player::fetchGift, 0, Experience::WatchedAdvert},
      {&Player::changeSettings, 1, Experience::Settings},
      {&Player::changeLanguage, 1, Experience::Language},
      {&Player::fidget, 3, Experience::StrayTap},
      {&Player::fidget, 0, Experience::BackKey},
  };
  // Each pastime puts in as many lots as its liking, or 30 while it is promising and its
  // experience lacks. With everything had and no bags there are 23 lots, 8 of them for a race; if
  // only Gift lacks, 30 of 51 are for fetchGift. A liking of 0 thus drops out once its experience
  // has been had.
  std::vector<void (Player::*)()> lots;
  for (const auto& one : pastimes)
    lots.insert(lots.end(), one.isPromising && diary.lacks(one.brings) ? 30 : one.liking, one.pastime);
  (this->*lots[dice.below(lots.size())])();
}

// Only chooses and enters; the race is run on the way home.
void Player::race() {
  for (int turns = dice.oneIn(3) ? dice.below(4) : 0; turns > 0; --turns) press(ID::Button_ChangeSelectedRace);
  // A locked race has no button.
  for (int turns = 0; !press(ID::Button_GoToRace) && turns < 8; ++turns) press(ID::Button_ChangeSelectedRace, "-1");
}

void Player::runFreely() { press(ID::Button_Menu_FreeRun); }

void Player::tendBags() {
  for (int slot = 0; slot < 4 && isAtHome(); ++slot) {
    const auto isSlot = [slot](const Control& control) {
      return control.event == ID::Button_TimedChestClicked && control.argument == std::to_string(slot);
    };
    if (!press(isSlot, 0.1f)) continue;
    phone.wait(0.8f);
    // Closed here, or isAtHome would end the round at this slot.
    if (Phone::topScreen() == UiCanvas_TrainingBagNotReady) leaveScreen();
    phone.wait(0.8f);
  }
}

void Player::upgradeGadgets() {
  if (!open(UiCanvas_Gadgets)) return;
  for (int cards = 0; cards < 4 && press(ID::Button_SelectGadget); ++cards)
    if (press(ID::Button_Show_GadgetPopup)) return void(press(ID::Button_GadgetUpgrade));
}

void Player::changeSkin() {
  if (!open(UiCanvas_Skins)) return;
  // Two times in three he takes the next number in a circle from 0 to Item::Skins: with 2 skins, 2
  // is followed by 3 % 3 = 0.
  const std::int64_t worn = diary.books[Item::WornSkin];
  if (dice.oneIn(3))
    press(ID::Button_SelectSkin);
  else
    press(ID::Button_SelectSkin, std::to_string((worn + 1) % (diary.books[Item::Skins] + 1)));
}

void Player::lookAtTheRoad() {
  if (!open(UiCanvas_VictoryRoad)) return;
  diary.note(Experience::VictoryRoad);
  phone.swipe(dice.oneIn(2) ? SWIPETYPE::Up : SWIPETYPE::Down);
}

void Player::lookAtEvents() {
  if (open(UiCanvas_Events) && press(ID::Button_GadgetRedirect)) diary.note(Experience::Events);
}

// An advert that follows is met in sitThroughAdvert, on the way home.
void Player::fetchGift() {
  if (open(UiCanvas_Shop)) press(ID::Button_Shop_FreeItemClicked);
}

void Player::changeSettings() {
  constexpr ID buttons[] = {
      ID::Button_ToggleMusic, ID::Button_ToggleEffects, ID::Button_ToggleNotifications, ID::Button_UserData};
  if (!press(ID::Button_Settings)) return;
  if (dice.oneIn(3) && press("Name field")) phone.type(std::string(1, static_cast<char>('A' + dice.below(26))));
  if (press(buttons[dice.below(std::size(buttons))])) diary.note(Experience::Settings);
}

void Player::changeLanguage() {
  if (press(ID::Button_Settings) && press(ID::Button_ChangeLanguage)) press(ID::Button_SelectLanguage);
}

void Player::fidget() {
  for (int moves = 2 + dice.below(8); moves > 0; --moves) {
    slip();
    phone.wait(dice.between(0, 1));
  }
}

void Player::quit() {
  phone.pressBackKey();
  press(ID::Button_CloseApplication);
}

// --- the way home

void Player::goHome() {
  const double end = phone.seconds() + longestWayHome;
  // A second look, for a lesson or a screen may be on its way.
  for (int looks = 0; looks < 2; looks = isAtHome() ? looks + 1 : 0) {
    if (phone.seconds() > end) throw Mishap("he finds no way home");
    // One step at a time, then a new look, since a tap may have changed the whole scene. Not being
    // at home sets the count of looks back to 0.
    if (!isAtHome()) carryOn();
    phone.wait(dice.between(0.2f, 0.7f));
  }
  diary.books.expectNoDebts();
}

void Player::carryOn() {
  // The first match wins: the age question and adverts come before a run, and a run before slips
  // and screens, because `run` has its own handling of these. A call may do nothing at all, since
  // goHome looks again.
  if (asksForAge()) return answerAgeQuestion();
  if (GameWorld::isSeen("Advert")) return sitThroughAdvert();
  if (runningLevel()) return run();
  if (!isCareful && dice.oneIn(diary.sitting.isHectic ? 3 : 40)) return slip();
  if (menuStands() && Teacher::IsHoldingInput()) return followLesson();
  switch (Phone::topScreen()) {
    case None:
    case UiCanvas_Home:
    case UiCanvas_Matchmaking:
    case UiCanvas_GamePlay:
    case UiCanvas_RaceResultScreen: return;
    case UiCanvas_Guides: return dice.oneIn(8) ? leaveScreen() : void();
    case UiCanvas_RaceFinished: return leaveResult();
    case UiCanvas_GadgetSelect:
      if (dice.oneIn(3)) press(ID::Button_SelectGadget);
      return void(press(ID::Button_Menu_Multiplayer));
    default: return leaveScreen();
  }
}

void Player::answerAgeQuestion() {
  if (GameWorld::isSeen("Slider") && press("Slider") && press(ID::Button_AgeGate_Play))
    diary.note(Experience::AgeQuestion);
  press(dice.oneIn(3) ? ID::Button_AgeGate_Deny : ID::Button_AgeGate_Accept);
}

void Player::sitThroughAdvert() {
  if (!fancies(Experience::SkippedAdvert, 3)) {
    while (GameWorld::isSeen("Advert")) phone.wait(0.5f);
    return;
  }
  phone.wait(dice.between(0, 3));
  for (const Control& control : Control::all())
    if (control.name == "Close advert") {
      dice.oneIn(3) ? phone.pressBackKey() : phone.tap(control);
      diary.note(Experience::SkippedAdvert);
    }
}

void Player::followLesson() {
  const engine::Ref<engine::Transform> finger = Teacher::Instance->transform().find("Finger");
  if (!finger->object().activeInHierarchy() || !takesPresses()) return;
  phone.tap({"where the finger points", finger->position().xy()});
  diary.note(Experience::Lesson);
}

void Player::leaveResult() {
  const auto isVideo = [](const Control& control) {
    return control.event == ID::Button_WatchAd_Qualify || control.event == ID::Button_WatchAd_DoubleReward;
  };
  const auto leadsOn = [](const Control& control) {
    return control.event == ID::Button_RaceFinished_NextRound || control.event == ID::Button_RaceFinished_EndRun ||
           control.event == ID::Event_OpenPanel;
  };
  phone.wait(1);
  if (dice.oneIn(2) && press(isVideo, 0.1f)) return;
  if (dice.oneIn(25) && press(ID::Button_QuitRaceConfirmation)) return void(press(ID::Button_RaceFinished_QuitRun));
  press(leadsOn);
}

// By what goes on, closes it or leads home. Where a screen has neither, it ends by itself.
void Player::leaveScreen() {
  constexpr ID exits[] = {ID::Button_GetChest_Next,
      ID::Button_GetReward_Next,
      ID::Button_GetSkin_Next,
      ID::Button_GetTheme_Next,
      ID::Button_ClosePanel,
      ID::Button_ClosePopupClicked,
      ID::Button_Panel_CloseButton_Clicked,
      ID::Event_ClosePanel,
      ID::Button_RateMeNo,
      ID::Button_Back};
  const auto leadsOut = [&](const Control& control) {
    return std::ranges::count(exits, control.event) > 0 ||
           (control.event == ID::Event_OpenPanel && control.argument == engine::nameOf(UiCanvas_Home));
  };
  press(leadsOut, 1);
}

// --- in a run

void Player::run() {
  const engine::Ref<LevelController> level = runningLevel();
  const bool isRace = level->multiplayerController != nullptr;
  if (isRace && !level->multiplayerController->playbackControllers.empty()) diary.note(Experience::RecordedRun);
  if (!isRace) diary.note(Experience::FreeRun);

  // Until he has won once he does his best.
  const bool mayFail = !diary.lacks(Experience::Victory);
  const bool steersHimself = !isRace || (mayFail && fancies(Experience::Defeat, 10));
  // goHome has set its own limit of the same length earlier, so once this one is passed goHome
  // throws its Mishap.
  const double never = phone.seconds() + longestWayHome;
  double pauseAt = fancies(Experience::Pause, 5) ? phone.seconds() + dice.between(0, 40) : never;
  const bool losesHeart = !isRace || (mayFail && fancies(Experience::GivingUp, 15));
  // 0 is always past, so a careful player gives up at the first turn that allows it; otherwise a
  // free run gets up to 25 seconds.
  const double giveUpAt = isCareful ? 0 : losesHeart ? phone.seconds() + dice.between(0, 25) : never;
  phone.tell(!isRace ? "runs freely"
                     : "runs round " + std::to_string(RaceModule::Instance()->roundsPassed + 1) + " of race " +
                           std::to_string(RaceModule::Instance()->RaceIndex() + 1));
  if (!steersHimself && mayFail && dice.oneIn(3))
    RaceDirector::startAutopilotWithoutBoost(40 + dice.below(61));
  else if (!steersHimself)
    RaceDirector::startAutopilot();

  // Ends when this level is over or another has taken its place. There is one kind of action per
  // turn, so each is chosen by the screen as it is then.
  for (; level && runningLevel() == level; phone.wait(dice.between(0.1f, 0.8f))) {
    const bool isLearning = !isRace && diary.books[Item::TutorialDone] == 0;
    if (!runningLevel() || phone.seconds() > never) return;
    if (dice.oneIn(diary.sitting.isHectic ? 60 : 1000)) {
      slip();
    } else if (Phone::topScreen() == UiCanvas_Tutorial) {
      learnSwipe();
    } else if (Phone::topScreen() != UiCanvas_GamePlay) {
      // This also closes the pause menu that `pause` or a slip has opened.
      leaveScreen();
    } else if (phone.seconds() >= pauseAt) {
      pause();
      pauseAt = dice.oneIn(4) ? phone.seconds() + dice.between(0, 10) : never;
    } else if (phone.seconds() >= giveUpAt && !isLearning) {
      giveUp();
    } else if (steersHimself && !isLearning) {
      if (dice.oneIn(20)) press([](const Control& control) { return control.event == ID::Button_PowerUp_Use; }, 0);
      phone.swipe(static_cast<SWIPETYPE>(1 + dice.below(4)));
    }
  }
}

// The tutorial shows an element named after the swipe it asks for. All four are tried in turn, so
// one call may answer several.
void Player::learnSwipe() {
  for (const SWIPETYPE way : {SWIPETYPE::Left, SWIPETYPE::Right, SWIPETYPE::Up, SWIPETYPE::Down})
    if (PlayedGame::isOpen(UiCanvas_Tutorial) && PlayedGame::shows(UiCanvas_Tutorial, engine::nameOf(way))) {
      phone.tell("swipes " + engine::nameOf(way));
      phone.swipe(way);
      diary.note(Experience::TutorialSwipe);
    }
}

void Player::pause() {
  dice.oneIn(2) ? phone.pressBackKey() : void(press(ID::Button_ShowPauseMenu));
  phone.wait(dice.between(0.5f, 4));
  // Noted only if the menu did come up; `run` closes it on a later turn.
  if (Phone::topScreen() == UiCanvas_PauseMenu) diary.note(Experience::Pause);
}

void Player::giveUp() {
  const bool isRace = runningLevel()->multiplayerController != nullptr;
  // The second press happens only if the first found its button. After a failure giveUpAt still
  // lies in the past, so `run` tries again.
  const bool gaveUp = isRace && dice.oneIn(2)
                          ? press(ID::Button_QuitRaceConfirmation) && press(ID::Button_RaceFinished_QuitRun)
                          : press(ID::Button_ShowPauseMenu) && press(ID::Button_GiveUp);
  if (gaveUp && isRace) diary.note(Experience::GivingUp);
}

// --- fingers

bool Player::press(const std::function<bool(const Control&)>& fits, float patience) {
  // Looks before it waits: a patience of 0 means one look, 0.1 means two, a quarter of a second
  // apart. The controls are fetched anew each time, as they may have changed, and blocked input
  // counts as none. True says that something was tapped, not that it had an effect.
  for (const double end = phone.seconds() + patience;; phone.wait(0.25f)) {
    std::vector<Control> controls = takesPresses() ? Control::all() : std::vector<Control>();
    std::erase_if(controls, std::not_fn(fits));
    if (!controls.empty()) {
      phone.tap(controls[dice.below(controls.size())]);
      phone.wait(dice.between(0.1f, 0.5f));
      return true;
    }
    if (phone.seconds() >= end) return false;
  }
}

// An empty argument fits any control with the event. The view stays valid because a caller's
// temporary lives until this call returns.
bool Player::press(ID event, std::string_view argument) {
  return press(
      [=](const Control& one) { return one.event == event && (argument.empty() || one.argument == argument); });
}

bool Player::press(std::string_view name) {
  return press([=](const Control& control) { return control.name == name; });
}

bool Player::open(GUIPANEL screen) {
  if (!press(ID::Event_OpenPanel, engine::nameOf(screen))) return false;
  phone.wait(0.5f);
  // False as well if another screen lies on top; goHome then clears up.
  return Phone::topScreen() == screen;
}

// The button that closes the application is left out, or a stray tap could end the sitting before
// its time. With a patience of 0 he looks once, and a tap is noted only if there was something to
// hit.
void Player::slip() {
  if (dice.oneIn(3))
    phone.pressBackKey();
  else if (press([](const Control& control) { return control.event != ID::Button_CloseApplication; }, 0))
    diary.note(Experience::StrayTap);
}
