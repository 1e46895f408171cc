#pragma once

#include "engine/base/Enum.hpp"

#include <array>
#include <atomic>
#include <cstdint>
#include <stdexcept>

struct Diary;

// What must not happen in a life.
struct Mishap : std::runtime_error {
  using runtime_error::runtime_error;
};

// clang-format off
// What a player has. What is no number counts by its hash. From Age on they are save data, before it preferences.
ENUM(Item, std::uint8_t,
     Likes, Gold, Trophies, Power, GadgetLevels, Shards, Skins, Bags, Lessons, BagSlots, WornSkin, WornGadget, Name,
     ChosenRace, UnclaimedLikes, UnclaimedPrize, UnclaimedTrophies,
     Age, TutorialDone, GuidesSeen, NextGift, Account, Music, Sounds, Notifications, Consent, Language, COUNT)
// clang-format on

struct Possessions {
  std::array<std::int64_t, engine::toInt(Item::COUNT)> amounts{};
  std::int64_t& operator[](Item item) { return amounts[engine::toInt(item)]; }
  std::int64_t operator[](Item item) const { return amounts[engine::toInt(item)]; }
};

// The test's own account of what the player has and what the game owes him. Every change must have its reason, so
// nothing can get lost or be paid twice. All checks throw Mishap.
class Books {
public:
  // Before the first frame of a sitting: the disk holds what he had.
  void open(const Diary& diary);
  // At the end of every frame, before its preferences are written.
  void keep(Diary& diary);
  // When he is at home with nothing going on.
  void expectNoDebts() const;

  std::int64_t operator[](Item item) const { return pages[newest].has[item]; }

private:
  struct Page {
    double writtenAt = 0;  // seconds played; 0: never
    Possessions has;
    std::array<double, engine::toInt(Item::COUNT)> changedAt{};
    std::int64_t likesDue = 0;
    std::int64_t trophiesWon = 0;
    bool isBagDue = false;
  };

  void noteRaceEnd(Page& page, Diary& diary);
  void noteAdvert(Page& page, Diary& diary);
  static void expectSaveDataKept(Page& page, const Possessions& now, const Diary& diary);
  void account(Page& page, const Possessions& now, Diary& diary);

  // A kill may come while one is written, or before the disk has what it says.
  std::array<Page, 2> pages;
  std::atomic<int> newest = 0;

  std::int64_t offeredLikes = 0;  // by the gift in the shop, while this is open

  // Of this sitting.
  bool hasBegun = false;
  bool roundWasOver = false;
  bool advertWasRewarded = false;
  bool giftIsEarned = false;
};
