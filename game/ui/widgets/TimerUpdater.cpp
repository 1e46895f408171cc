/*
 * Turns a remaining time into the text of a label. onFrame gathers frame time and calls UpdateText
 * once per interval. UpdateText takes the seconds from the callback or from the stored end and the
 * chosen clock, limits them to 0 and formats them. SetExternalTimerPasser switches the source and
 * refreshes the label at once.
 */
#include "game/ui/widgets/TimerUpdater.hpp"

#include "engine/base/Registration.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/persistence/save/UserDataBase.hpp"
#include "game/util/Tools.hpp"
#include "game/util/time/Stamps.hpp"

#include <algorithm>
#include <utility>

COMPONENT(TimerUpdater, engine::Behaviour);

void TimerUpdater::onFrame() {
  intervalTimer += engine::Time::frameTime();
  if (intervalTimer < updateInterval) return;
  UpdateText();
  // The excess is dropped: with an interval of 1 and frames of 0.4 s, the text changes after 1.2 s
  // and counting restarts at 0.
  intervalTimer = 0;
}

void TimerUpdater::SetExternalTimerPasser(ExternalTimerPasser callback) {
  // An empty callback changes nothing, so the former source stays in use.
  if (!callback) return;
  externalTimerPasser = std::move(callback);
  useExternalTimerPasser = true;
  UpdateText();
}

void TimerUpdater::UpdateText() {
  std::int32_t secondsLeft = 0;
  if (!useExternalTimerPasser) {
    std::int32_t timeSinceEpoch = 0;
    switch (dateTimeType) {
      case DateTime_Type::DateTime_UtcNow: timeSinceEpoch = Tools::getSecondsSinceEpoch(); break;
      case DateTime_Type::DateTime_Now: timeSinceEpoch = Tools::getSecondsSinceEpochNow(); break;
      default: Log::WriteError("DateTimeType not implemented");
    }
    const UserDataBase* const userData = MainBase::UserDataInstance();
    // Without user data, the end is taken as 0.
    secondsLeft = Stamps::secondsBetween(timeSinceEpoch, userData ? userData->getInt(timerSaveValue) : 0);
  } else if (externalTimerPasser) {
    // The flag is a public field and can be on before a callback is set; the time then stays 0.
    secondsLeft = externalTimerPasser();
  }
  // An end that has passed shows as zero, so -5 becomes 0.
  secondsLeft = std::max(secondsLeft, 0);

  switch (timeDisplayFormat) {
    case TimeDisplayFormat::MinutesSecondsFormat:
      return textToUpdate->setText(Tools::ReturnTimeInMinutesSecondsFormat(secondsLeft));
    case TimeDisplayFormat::HoursMinutesSecondsFormat:
      return textToUpdate->setText(Tools::ReturnTimeInHoursMinutesSecondsFormat(secondsLeft));
    case TimeDisplayFormat::DaysHoursMinutesFormat:
      return textToUpdate->setText(Tools::ReturnTimeInDaysHoursMinutesSecondsFormat(secondsLeft));
  }
  Log::WriteError("TimeDisplayFormat not implemented");
}
