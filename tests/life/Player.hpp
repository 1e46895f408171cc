#pragma once

#include "tests/life/Phone.hpp"

// Somebody who likes the game. He presses only what he can see, follows its lessons, does by choice what he has never
// done, and is no stranger to a slip of the finger. In races the autopilot steers for him, now well, now badly.
class Player {
public:
  Player(Phone& phone, Diary& diary);

  // From the start of the program until the phone ends the sitting.
  [[noreturn]] void play();

private:
  using ID = Quennet::Input::ID;

  // Both end at home.
  void passTime(float untilMinute);
  MemoryUse measureMemory();

  // --- pastimes; each begins at home and may end anywhere

  void choosePastime();
  void race();
  void runFreely();
  void tendBags();
  void upgradeGadgets();
  void changeSkin();
  void lookAtTheRoad();
  void lookAtEvents();
  void fetchGift();
  void changeSettings();
  void changeLanguage();
  void fidget();
  void quit();

  // --- the way home, through whatever the game puts before him

  void goHome();
  void carryOn();
  void answerAgeQuestion();
  void sitThroughAdvert();
  void followLesson();
  void leaveResult();
  void leaveScreen();

  // --- in a run

  void run();
  void learnSwipe();
  void pause();
  void giveUp();

  // --- fingers

  // Any control that fits, once one is there and takes presses. False when none comes.
  bool press(const std::function<bool(const Control&)>& fits, float patience = 2);
  bool press(ID event, std::string_view argument = {});
  bool press(std::string_view name);
  bool open(GUIPANEL screen);
  // The back key, or any control but the one that quits.
  void slip();
  // What he has never done he does; otherwise one time in so many.
  bool fancies(Experience what, int oneIn) { return diary.lacks(what) || dice.oneIn(oneIn); }

  Phone& phone;
  Diary& diary;
  Dice dice;
  bool isCareful = false;  // no slips, and no longer in a run than need be
};
