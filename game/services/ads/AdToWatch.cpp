/*
 * Builds the request for one video, taking over the argument text and noting the time of creation.
 */
#include "game/services/ads/AdToWatch.hpp"

#include "engine/time/Time.hpp"

AdToWatch::AdToWatch(AdPlacement placement, AdType type, std::string argument, bool keepPaused)
    : adPlacement(placement),
      adType(type),
      arg(std::move(argument)),
      timeStart(static_cast<float>(engine::Time::now())),
      keepPausedAfterClose(keepPaused) {}
