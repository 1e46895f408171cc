#pragma once

#include "tests/life/Diary.hpp"
#include "tests/support/Controls.hpp"
#include "tests/support/PlayedGame.hpp"

#include <optional>
#include <random>

// Seeded, and the same with every standard library.
struct Dice {
  std::mt19937 numbers;

  int below(std::size_t count) { return static_cast<int>(numbers() % count); }
  bool oneIn(std::size_t count) { return below(count) == 0; }
  float between(float low, float high) { return low + (high - low) * static_cast<float>(below(10'000)) / 10'000; }
};

// The game of one sitting, as its player has it: what can be seen and touched, and all that befalls it while time
// passes. He is called away, the server comes and goes, and at last the sitting ends: by SIGKILL, or with `Closed`
// thrown. An error in the log, a standstill and a fault in the books throw Mishap.
class Phone {
public:
  struct Closed {};

  Phone(const std::filesystem::path& folder, Diary& diary);

  void wait(float seconds);
  // Of this sitting, absences left out.
  double seconds() const { return diary.secondsPlayed - startedAt; }
  bool timeIsUp() const { return seconds() >= 60 * diary.sitting.minutes; }

  // None while there is none, or the next is loading.
  static GUIPANEL topScreen();
  // The scene, its screens and what holds input back.
  static std::string situation();

  void tap(const Control& control);
  void swipe(SWIPETYPE way);
  void pressBackKey();
  void type(std::string_view text);

  // A line in the sitting's log.
  void tell(std::string_view what) const;
  // Into the folder that PICTURES names, if any.
  void picture(std::string_view name) { game.picture(name); }

private:
  float aWhile() { return dice.between(0, diary.sitting.isHectic ? 20 : 300); }
  void frame();
  void endOfFrame();
  void expectNoErrors();
  void expectMovement();
  void letTheNetworkWork();
  void changeServer(ServerState state);
  void leave(float seconds);
  void meetTheEnd();
  void killAtNextWrite();

  Diary& diary;
  const std::filesystem::path dataFolder;
  Dice dice;
  const float frameTime;
  const double startedAt;
  PlayedGame game;

  std::optional<Mishap> mishap;  // from within a frame, which would swallow it
  double nextAbsence = 0, nextServerChange = 0;
  std::optional<double> killAt;
  bool wasLoggedIn = false;
  std::string lastSituation;
  double lastMovement = 0, lastLook = 0;
};
