#pragma once

#include "tests/life/Phone.hpp"
#include "tests/support/TestFolder.hpp"
#include "tests/support/server/TestServer.hpp"

// A player's data folder and his server, over many sittings. Each sitting is a process of its own: this program again,
// called with --sitting and the folder.
class Life {
public:
  explicit Life(std::uint32_t seed);

  // To its end. After a mishap, which fails the test and keeps the folder, no other takes place.
  void play(const Sitting& sitting);
  // Of any kind, and at most so long.
  Sitting anySitting(float minutes);

  bool goesWell() const { return !testing::Test::HasFailure(); }
  double minutes() const { return diary.secondsPlayed / 60; }
  // The experiences that he has not had; empty when there is none.
  std::string lacks() const;
  std::string summary() const;

  // The other side of `play`; gives the exit code.
  static int sit(const std::filesystem::path& folder);

  TestServer server;

private:
  pid_t startProcess() const;
  // Meanwhile the server does as the sitting wishes. Gives what waitpid says.
  int waitFor(pid_t process);
  void setServer(ServerState state);
  void fail(const std::string& why);

  TestFolder folder;
  Dice dice;

public:
  Diary& diary;
};
