#pragma once

#include "engine/scene/Behaviour.hpp"
#include "engine/ui/Label.hpp"
#include "game/persistence/save/SaveValues.hpp"

#include <cstdint>
#include <functional>

// Shows on a label the time until a stored moment, or the time that a callback returns.
class TimerUpdater : public engine::Behaviour {
public:
  ENUM_IN_CLASS(DateTime_Type, std::int32_t, DateTime_UtcNow, DateTime_Now)
  ENUM_IN_CLASS(
      TimeDisplayFormat, std::int32_t, MinutesSecondsFormat, HoursMinutesSecondsFormat, DaysHoursMinutesFormat)
  using ExternalTimerPasser = std::function<std::int32_t()>;  // returns the remaining seconds

  engine::Ref<engine::Label> textToUpdate;
  IntValues timerSaveValue{};  // the end, in seconds since the epoch
  float updateInterval = 1;
  DateTime_Type dateTimeType{};  // the clock to which the end refers
  TimeDisplayFormat timeDisplayFormat{};
  bool useExternalTimerPasser = false;
  FIELDS(textToUpdate, timerSaveValue, updateInterval, dateTimeType, timeDisplayFormat, useExternalTimerPasser)

  // From now on, uses the callback instead of the save value.
  void SetExternalTimerPasser(ExternalTimerPasser callback);
  void UpdateText();
  void onFrame() override;

private:
  ExternalTimerPasser externalTimerPasser;
  float intervalTimer = 0;
};
