#pragma once

#include "engine/content/Asset.hpp"

#include <cstdint>

// The tickets for timed events. A used ticket returns after a while.
class EventsConfigAsset : public engine::ConfigAsset {
public:
  std::int32_t MaxTickets() const { return maxTickets; }
  float MinutesPerTicket() const { return static_cast<float>(minutesPerTicket); }

  FIELDS(maxTickets, minutesPerTicket)

private:
  std::int32_t maxTickets = 0;
  std::int32_t minutesPerTicket = 0;
};
