/*
 * Pins down the results of the free helper functions in Tools and of DateTime, mostly as tables of
 * a call and the exact value expected. Most tests need no set-up. The one for clocks runs an
 * Application whose clock is a local variable, so that time moves only when the test moves it. The
 * one for weights draws at random and checks shares within a tolerance.
 */
#include "engine/app/Application.hpp"
#include "engine/base/Random.hpp"
#include "game/util/Tools.hpp"

#include <gtest/gtest.h>

using namespace Tools;

TEST(Tools, Flags) {
  enum class Mark : std::uint8_t { None, A = 2, B = 4 };
  // flagCheck wants all bits of the mask, which holds trivially for an empty one. flagContains is
  // content with one shared bit, so there an empty mask fails.
  EXPECT_TRUE(flagCheck(6, 2) && flagCheck(6, 6) && flagCheck(6, 0));
  EXPECT_FALSE(flagCheck(6, 3));
  EXPECT_TRUE(flagContains(6, 3));
  EXPECT_FALSE(flagContains(6, 0));
  // The mask is narrower than the value. Inverted in 32 bits it would clear the upper half as well
  // and give 4294967294.
  EXPECT_EQ(flagClear(std::int64_t(-1), 1u), -2);
  EXPECT_EQ(flagSet(Mark::A, Mark::B), Mark(6));
  // The shift wraps at 32 bits: 33 acts as 1, and 1 << 1 is 2.
  EXPECT_EQ(intToFlag(33), 2);
}

TEST(Tools, Durations) {
  struct Case {
    std::string text, expected;
  };
  // Minutes stop at 999, so 90000 s, which are 1500 minutes, lose their rest too. The forms with
  // hours or days show the two largest units, and a zero second unit leaves its space behind, as
  // in "1h ". With colons, 90061 s get a day in front, while the form with letters counts on to
  // 25h.
  const Case cases[] = {
      {ReturnTimeInMinutesSecondsFormat(125), "2m 5s"},
      {ReturnTimeInMinutesSecondsFormat(90000), "999m 0s"},
      {ReturnTimeInHoursMinutesSecondsFormat(3661), "1h 1m"},
      {ReturnTimeInHoursMinutesSecondsFormat(3600), "1h "},
      {ReturnTimeInHoursMinutesSecondsFormat(61), "1m"},
      {ReturnTimeInHoursMinutesSecondsFormat(45, true), "45 s"},
      {ReturnTimeInHoursMinutesSecondsFormat(0), "0s"},
      {ReturnTimeInHoursMinutesSecondsFormat(90061), "25h 1m"},
      {ReturnTimeInDaysHoursMinutesSecondsFormat(90000), "1d 1h"},
      {ReturnTimeInDaysHoursMinutesSecondsFormat(86400), "1d "},
      {ReturnTimeInDaysHoursMinutesSecondsFormat(3661), "1h 1m"},
      {ReturnTimeInMinutesSecondsFormat_SeparatedByColon(5), "00:05"},
      {ReturnTimeInMinutesSecondsFormat_SeparatedByColon(3725), "62:05"},
      {ReturnTimeInHoursMinutesSecondsFormat_SeparatedByColons(3725), "01:02:05"},
      {ReturnTimeInHoursMinutesSecondsFormat_SeparatedByColons(90061), "1.01:01:01"},
  };
  for (const Case& one : cases) EXPECT_EQ(one.text, one.expected);
}

TEST(Tools, ClocksAgreeWithTheApplication) {
  engine::ApplicationSettings settings;
  const auto day = DateTime::parse("2024-03-01 23:30:05");
  ASSERT_TRUE(day);
  // A quarter of a second, as a tick is 100 ns. It shows up only in timeString; the counts of
  // seconds drop it.
  std::int64_t now = day->ticks + 2'500'000;
  // Holds now by reference, so the later change to it moves the application's clock.
  settings.utcClock = [&] { return now; };
  settings.localOffsetTicks = 3600 * DateTime::ticksPerSecond;
  settings.bootScene = "";
  engine::Application application(settings);

  EXPECT_EQ(getSecondsSinceEpoch(), 1709335805);
  EXPECT_EQ(getSecondsSinceEpochNow(), 1709335805 + 3600);
  // With the offset of one hour it is already 00:30 on 2 March, and this is the midnight that
  // began that local day.
  EXPECT_EQ(getSecondsSinceEpochFromOnlyFullDays(), 1709337600);
  EXPECT_EQ(SecondsSinceEpochToDateTime(getSecondsSinceEpoch()), *day);
  EXPECT_EQ(timeString(), "00:30:05.250");
  const std::int64_t before = now;
  now += 3 * DateTime::ticksPerSecond;
  EXPECT_EQ(timeSince(before), 3000);
  // Thirty days are 2,592,000,000 ms, more than an int32 holds, so the result stops at its
  // maximum.
  EXPECT_EQ(timeSince(before - 30 * DateTime::ticksPerDay), INT32_MAX);
  EXPECT_EQ(timeSince(now + 10'000), -1);
}

TEST(DateTime, ReadsWhatItWritesAndRefusesTheRest) {
  // The last day of a leap year, hence number 366; it was a Tuesday.
  const DateTime leapDay = *DateTime::parse("2024-12-31 09:05:00");
  EXPECT_EQ(leapDay.text(), "2024-12-31 09:05:00");
  EXPECT_EQ(leapDay.dayOfYear(), 366);
  EXPECT_EQ(leapDay.weekday(), 2);
  EXPECT_EQ(DateTime::parse("12/31/2024 9:05"), leapDay);
  EXPECT_EQ(DateTime::parse("2024-12-31T09:05:00.0"), leapDay);
  EXPECT_EQ(DateTime::parse("0001-01-01"), DateTime());
  // Refused are a 29 February outside a leap year, a date without its day, hour 24, text after the
  // time and an hour without minutes.
  for (const char* text :
      {"", "tomorrow", "2023-02-29", "2024-1", "2024-01-01 24:00", "2024-01-01 10:00 x", "2024-01-01 10"})
    EXPECT_FALSE(DateTime::parse(text)) << text;
  EXPECT_EQ(getSecondsSinceEpochFromGivenDate("soon"), -1);
}

TEST(Tools, Texts) {
  struct Case {
    std::string text, expected;
  };
  // Spacing counts characters from the right, the minus sign included, and leaves a text alone
  // that already has a space. Colour parts are cut, not rounded: 0.5 * 255 = 127.5 becomes 7F.
  // StringFormat does not expand what it has inserted, and it keeps placeholders that have no
  // argument. The clean-up of rich text drops brackets, spaces, line breaks and the emoji, but
  // keeps letters and digits of other scripts.
  const Case cases[] = {
      {AddNumberSpacing("12"), "12"},
      {AddNumberSpacing("123"), "123"},
      {AddNumberSpacing("1234567"), "1 234 567"},
      {AddNumberSpacing("-123"), "- 123"},
      {AddNumberSpacing("12 3456"), "12 3456"},
      {ChangeStringColor("x", engine::Color(1, 0.5f, 0)), "<color=#FF7F00>x</color>"},
      {bytesToHumanReadable(1536, 1), "1.5KB"},
      {bytesToHumanReadable(100, 0), "100B"},
      {ParsePrice("US$ 1,99"), "1.99"},
      {StringFormat("{1} of {0} {2}{", {"10", "{0}"}), "{0} of 10 {2}{"},
      {sanitizeRichTextInputText("<b>Zoë 7€ 😀\n٣中"), "bZoë7€٣中"},
      {std::string(ParseFolderFromFilePath("a/b\\c.png")), "a/b\\"},
      {std::string(ParseFileName("a/b\\c.png")), "c.png"},
      {std::string(ParseFileExtension("a/b/c.png")), ".png"},
      {std::string(ParseFileExtension("c.png")), ""},
  };
  for (const Case& one : cases) EXPECT_EQ(one.text, one.expected);
  // The position of the digit; the first brace opens no argument and is passed over.
  EXPECT_EQ(GetArgumentIndexFromString("{x {0}"), 4);
  EXPECT_EQ(GetLineNumberContainingString("a\nb\nbc", "bc"), 3);
}

TEST(Tools, Versions) {
  std::int64_t number = 0;
  // Each part takes three decimal digits: 1 * 1000000 + 2 * 1000 + 3.
  EXPECT_TRUE(generateApplicationVersionInt("1.2.3", number));
  EXPECT_EQ(number, 1'002'003);
  // A part out of range is held at 999 or 0, and one that is no number counts as 0. The number is
  // written even when the answer is false.
  EXPECT_FALSE(generateApplicationVersionInt("1.2000.3", number));
  EXPECT_EQ(number, 1'999'003);
  EXPECT_FALSE(generateApplicationVersionInt("1.-2.x", number));
  EXPECT_EQ(number, 1'000'000);

  struct Case {
    const char *have, *need;
    CompareResult result;
  };
  // A part that is left out ranks below a 0, so "1.2" does not reach "1.2.0". Parts compare as
  // numbers, 10 above 9, and five of them are too many.
  const Case cases[] = {
      {"1.2", "1.2.0", CompareResult::False},
      {"1.2.0", "1.2", CompareResult::True},
      {"5", "4.9", CompareResult::True},
      {"1.10", "1.9", CompareResult::True},
      {"beta", "1", CompareResult::ParseFailed},
      {"1", "1.2.3.4.5", CompareResult::ParseFailed},
      {"", "1", CompareResult::ParseFailed},
  };
  for (const Case& one : cases) EXPECT_EQ(VersionGreaterOrEqual(one.have, one.need, false), one.result) << one.have;
  EXPECT_EQ(VersionGreaterOrEqual("1.2", 1, 2, 0, 0, false), CompareResult::True);
  // Against separate numbers, parts missing from the text do not count against it: the 1 matches,
  // and that is enough.
  EXPECT_EQ(VersionGreaterOrEqual("1", 1, 2, 0, 0, false), CompareResult::True);
}

TEST(Tools, RandomSelectFollowsTheWeights) {
  const float weights[] = {1, 0, 3};
  int drawn[3] = {};
  engine::MersenneTwister generator;
  // Two draws a pass, one from each overload, make 8000. A weight of 1 out of 4 should get 2000 of
  // them.
  for (int i = 0; i < 4000; ++i) ++drawn[DoRandomSelect(weights, generator)], ++drawn[DoRandomSelect(weights)];
  EXPECT_EQ(drawn[1], 0);
  EXPECT_NEAR(drawn[0], 2000, 200);
  // When all weights are zero the last index is returned, and -1 when there are none.
  EXPECT_EQ(DoRandomSelect(std::initializer_list<float>{0, 0}), 1);
  EXPECT_EQ(DoRandomSelect({}), -1);
}
