/*
 * Fills a daily and a special event panel and counts down the time left for both. `ContextRebuild`
 * reads the events from `EventsGameModule`, has `build` fill the panels and works out the end
 * times. It runs when the screen opens and when the daily event ends; in between, `onFrame` just
 * renews the countdown texts. Progress made in an event therefore appears only with the next
 * rebuild.
 */
#include "engine/base/Registration.hpp"
#include "engine/ui/Label.hpp"
#include "game/meta/progress/EventsGameModule.hpp"
#include "game/meta/rewards/RewarVisualsHelper.hpp"
#include "game/meta/screens/events/UiContent_EventPanel.hpp"
#include "game/meta/screens/home/NavigationBar.hpp"
#include "game/ui/screens/GUIPanelBase.hpp"
#include "game/ui/text/Loc.hpp"
#include "game/util/Tools.hpp"

#include <algorithm>

// Shows today's event and the special event, each with its rewards and the time left. The player can change nothing
// here.
class UiCanvas_Events : public GUIPanel {
public:
  void ContextRebuild();

  void init(const PanelArgs& args, const LinkedLoads& linkedLoads) override;
  void onFrame() override;

  FIELDS(cellSize, bigCellSize, special, daily)

private:
  void build(UiContent_EventPanel& panel, const std::vector<EventDetails>& events, std::int32_t index);
  void showCountdowns(DateTime now);

  engine::Vector2 cellSize{120, 120};  // size of the cell of a completed race
  engine::Vector2 bigCellSize{144, 144};
  engine::Ref<UiContent_EventPanel> special, daily;

  RewarVisualsHelper h;
  DateTime dailyEnd, specialEnd;
  std::int64_t shownSecond = 0;
};

COMPONENT(UiCanvas_Events, GUIPanel);
OPERATION(UiCanvas_Events, ContextRebuild);

namespace {

// Returns the time in its two largest units. An event that is over, or was never started, has no time left.
std::string timeLeftText(DateTime end, DateTime now) {
  // A difference below 0 is raised to 0, which gives "0m 0s".
  const std::int64_t seconds = std::max<std::int64_t>(end.ticks - now.ticks, 0) / DateTime::ticksPerSecond;
  // Counts whole units of `length` seconds and drops those that belong to the next larger unit.
  // For 93'784 seconds, the hours are 26 % 24 = 2, so the text is "1d 2h".
  const auto part = [&](std::int64_t length, std::int64_t count) { return std::to_string(seconds / length % count); };
  if (seconds >= 86'400) return std::to_string(seconds / 86'400) + "d " + part(3600, 24) + "h";
  if (seconds >= 3600) return part(3600, 24) + "h " + part(60, 60) + "m";
  return part(60, 60) + "m " + part(1, 60) + "s";
}

}  // namespace

void UiCanvas_Events::init(const PanelArgs&, const LinkedLoads&) {
  ContextRebuild();
  NavigationBar::Change(NavigationBarButtonType::Events);
}

void UiCanvas_Events::onFrame() {
  const DateTime now = Tools::getDateTime();
  // The texts have a resolution of one second, so the other frames need no work.
  if (now.ticks / DateTime::ticksPerSecond == shownSecond) return;
  // The rebuild moves `dailyEnd` to the next day, so this does not repeat in every frame.
  if (now >= dailyEnd)
    ContextRebuild();  // the next daily event begins
  else
    showCountdowns(now);
}

void UiCanvas_Events::ContextRebuild() {
  const EventsGameModule& module = *EventsGameModule::Instance();
  const std::vector<EventDetails>& specialEvents = module.GetSpecialEventDetails();
  build(*daily, module.GetDailyEventDetails(), module.DailyRotateIndex());
  build(*special, specialEvents, 0);

  const DateTime now = Tools::getDateTime();
  // The daily event lasts until the present day is over, whenever the screen was opened.
  dailyEnd = {now.date().ticks + DateTime::ticksPerDay};
  // Without a special event, `specialEnd` keeps its old value; `build` has hidden the panel by
  // then.
  if (!specialEvents.empty()) {
    const EventDetails& event = specialEvents.front();
    specialEnd = {
        module.GetRaceProgress(event.eventID).StartedTime().ticks + event.durationInDays * DateTime::ticksPerDay};
  }
  showCountdowns(now);
}

void UiCanvas_Events::build(UiContent_EventPanel& panel, const std::vector<EventDetails>& events, std::int32_t index) {
  // This also covers an empty list, so that the fixed index 0 of the special event needs no test
  // by the caller.
  const bool exists = index >= 0 && index < std::ssize(events);
  panel.object().setActive(exists);
  if (!exists) return;
  const EventDetails& event = events[index];
  const std::int32_t next = EventsGameModule::Instance()->GetRaceProgress(event.eventID).raceID;
  const std::vector<EventRace> races = EventsGameModule::Instance()->GetRaces(event.eventID);
  panel.title->setText(Loc::translated(event.name));
  panel.description->setText(Loc::translated(event.description));
  // `next` counts from 0: the value 2 in an event of five races shows "3/5".
  panel.race->setText(std::to_string(next + 1) + "/" + std::to_string(races.size()));
  // Has to come before the first `TakeCell`; otherwise the cells of the previous build would still
  // count as used.
  panel.ClearCells();
  // If `next` is 2, cells 0 and 1 are marked as completed and get the smaller size, cell 2 is
  // highlighted, and the rest are big and plain. Races beyond the last cell are not shown.
  for (std::int32_t i = 0; i < std::ssize(races); ++i)
    if (const auto cell = panel.TakeCell())
      cell->Show(h.sprite(races[i].rewardGroup), i < next, i == next, i < next ? cellSize : bigCellSize);
}

void UiCanvas_Events::showCountdowns(DateTime now) {
  // Set here so that a rebuild, too, counts as the update for this second.
  shownSecond = now.ticks / DateTime::ticksPerSecond;
  daily->duration->setText(timeLeftText(dailyEnd, now));
  special->duration->setText(timeLeftText(specialEnd, now));
}
