#pragma once

#include "engine/base/Enum.hpp"

#include <cstdint>
#include <vector>

// Numbers that the server sets for features of the game. All are 0 until the server has sent them.
class ClientConfigIntValues {
public:
  ENUM_IN_CLASS(IntValues, std::int32_t, None, BitValues1, Unused2, MAX)
  ENUM_IN_CLASS(BitValues1,
      std::int32_t,
      None,
      isHaverlinGlimoraTicketEnabled = 2,
      promoCodesDisabled = 4,
      facebookLoginDisabled = 8,
      googleLoginDisabled = 16,
      adsDisabled = 32,
      analyticsDisabled = 128,
      attributionDisabled = 256,
      isZarivazEnabled = 512,
      isHolidayOnGoing = 1024)

  // If there are fewer than `count` values, makes it `count` and sets all of them to 0.
  void ensureCapacity(std::size_t count);
  void reset();
  // An `index` out of range is logged; `getInt` then returns 0, and `setInt` stores nothing.
  std::int32_t getInt(std::int32_t index) const;
  void setInt(std::int32_t index, std::int32_t value);
  bool getIntFlag(BitValues1 flag) const;

private:
  std::vector<std::int32_t> values;
};
