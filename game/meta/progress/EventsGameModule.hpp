#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/meta/events/EventRacesAsset.hpp"
#include "game/meta/events/EventsDetailsAsset.hpp"
#include "game/meta/saves/EventsPlayerProgress.hpp"

class EventsConfigAsset;

// The timed events and the player's tickets for them, which refill with time. This component has an object of its own.
// Nothing in it is saved.
class EventsGameModule : public engine::Behaviour {
public:
  // Creates the module on the first call.
  static engine::Ref<EventsGameModule> Instance();

  engine::Asset<PlayerProgress::EventsPlayerProgress> progress;
  engine::Asset<EventsConfigAsset> config;
  engine::Asset<EventsDetailsAsset> details;
  engine::Asset<EventRacesAsset> races;

  std::int32_t Tickets() const;
  std::string TicketText() const;  // "3/5"
  void UseTicket();
  // For developers.
  void SetTickets(std::int32_t count);

  const std::vector<EventDetails>& GetDailyEventDetails() const { return details->GetDailyEvents(); }
  const std::vector<EventDetails>& GetSpecialEventDetails() const { return details->GetSpecialEvents(); }
  // The index of today's event among the daily events, which change at midnight UTC.
  std::int32_t DailyRotateIndex() const;
  std::vector<EventRace> GetRaces(std::string_view eventID) const { return races->GetRaces(eventID); }
  PlayerProgress::EventRaceProgress GetRaceProgress(std::string_view eventID) const {
    return progress->value.GetEventRaceProgress(eventID);
  }

  void onCreate() override;

private:
  void setFullAfter(DateTime from, std::int32_t tickets);
};
