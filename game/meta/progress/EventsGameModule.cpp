/*
 * Keeps the player's event tickets and gives access to the timed events. No ticket count is
 * stored: the saved progress holds only the time at which the tickets are full, `Tickets` works
 * the count out from it, and `setFullAfter` moves it. `onCreate` loads the assets that the other
 * methods read.
 */
#include "game/meta/progress/EventsGameModule.hpp"

#include "engine/base/Math.hpp"
#include "engine/base/Registration.hpp"
#include "game/framework/config/EventsConfigAsset.hpp"
#include "game/framework/core/Log.hpp"
#include "game/meta/progress/MetaContent.hpp"
#include "game/util/Tools.hpp"

#include <cmath>

COMPONENT(EventsGameModule, engine::Behaviour);

static engine::Ref<EventsGameModule> theEventsModule;

engine::Ref<EventsGameModule> EventsGameModule::Instance() {
  // Relies on `onCreate` to set `theEventsModule` while the component is added.
  if (!theEventsModule) engine::SceneObject::create("EventsGameModule")->addComponent<EventsGameModule>();
  return theEventsModule;
}

void EventsGameModule::onCreate() {
  if (theEventsModule) {
    Log::WriteWarning("Cannot have more that one instance!");
  } else {
    theEventsModule = this;
    engine::keepAcrossScenes(&object());
  }
  MetaContent::load(progress, "Meta/EventsPlayerProgress");
  MetaContent::load(config, "Meta/EventsConfigAsset");
  MetaContent::load(details, "Meta/EventsDetailsAsset");
  MetaContent::load(races, "Meta/EventRacesAsset");
}

std::int32_t EventsGameModule::Tickets() const {
  const double minutes = progress->value.MinutesToFull();
  if (minutes <= 0) return config->MaxTickets();
  // A ticket counts only when its whole time has passed. With 5 tickets of 30 minutes and 70
  // minutes to go, 3 are missing and 2 remain.
  return engine::toInt32(config->MaxTickets() - std::ceil(minutes / config->MinutesPerTicket()));
}

std::string EventsGameModule::TicketText() const {
  return std::to_string(Tickets()) + "/" + std::to_string(config->MaxTickets());
}

void EventsGameModule::UseTicket() {
  // Starts from the later time: a running refill gets one ticket longer, and one that ended long
  // ago starts from now.
  setFullAfter(std::max(Tools::getDateTime(), progress->value.FullTicketsDateTime()), 1);
}

void EventsGameModule::SetTickets(std::int32_t count) {
  setFullAfter(Tools::getDateTime(), engine::toInt32(static_cast<double>(config->MaxTickets()) - count));
}

void EventsGameModule::setFullAfter(DateTime from, std::int32_t tickets) {
  const double seconds = 60.0 * config->MinutesPerTicket() * tickets;
  progress->value.SetFullTicketsTimeStamp(
      DateTime{from.ticks + engine::toInt32(seconds) * DateTime::ticksPerSecond}.text());
}

std::int32_t EventsGameModule::DailyRotateIndex() const {
  const std::int32_t days = progress->value.DaysSinceFirstDaily();
  const auto count = static_cast<std::int32_t>(GetDailyEventDetails().size());
  // If the clock was set back, `days` can be below 0.
  return count > 0 ? (days % count + count) % count : days;
}
