/*
 * Fills one row of the race results and slides it into view. WaitOutsideOfScreen parks the cell
 * beside its place, and DoMotion brings it in from that same position. Only the parts for likes
 * may be missing; the other references are used unchecked.
 */
#include "game/ui/cells/UiContent_RaceResultCell.hpp"

#include "engine/animation/Animator.hpp"
#include "engine/base/Registration.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/RectTransform.hpp"
#include "game/ui/widgets/NullSafeHelper.hpp"
#include "game/util/text/NumberText.hpp"

COMPONENT(UiContent_RaceResultCell, engine::Behaviour);

// In widths of the cell: with its pivot at 2.5 instead of 0.5, the cell lies two widths further
// left.
static constexpr float startX = 2.5f;

std::string UiContent_RaceResultCell::EndTimeText(float seconds) {
  using NumberText::twoDigits;
  const std::int32_t whole = engine::toInt32(seconds);
  const std::int32_t hundredths = engine::toInt32((seconds - static_cast<float>(whole)) * 100);
  // Minutes appear only from 60 seconds on: 83.5 gives "1:23:50", while 42.25 gives "42:25".
  return (whole / 60 == 0 ? "" : std::to_string(whole / 60) + ":") + twoDigits(whole % 60) + ":" +
         twoDigits(hundredths);
}

std::string UiContent_RaceResultCell::PrefixInteger(std::int32_t number) {
  // Zero and negative numbers get no plus.
  return (number > 0 ? "+" : "") + NumberText::grouped(number);
}

void UiContent_RaceResultCell::SetRunnerName(std::string_view name) { racerNameText->setText(name); }
void UiContent_RaceResultCell::SetPotrait(const engine::Asset<engine::Sprite>& sprite) {
  potrait->setOverrideSprite(sprite);
}
void UiContent_RaceResultCell::SetEndTime(float seconds) { endTimeText->setText(EndTimeText(seconds)); }

void UiContent_RaceResultCell::SetBonusLikes(std::int32_t likes) {
  NullSafeHelper::NullSafeSetActive(likeIcon, likes == 0);
  if (likeText) likeText->setText(likes == 0 ? "" : PrefixInteger(likes));
}

void UiContent_RaceResultCell::SetState(bool isPlayer, bool isFail) {
  // A player who failed gets the look of an opponent.
  anim->play(std::string_view(isPlayer && !isFail ? "RaceResultCell_You" : "RaceResultCell_Opponent"), 0);
}

void UiContent_RaceResultCell::WaitOutsideOfScreen() { setPivotX(startX); }

void UiContent_RaceResultCell::DoMotion(float duration, float overshoot) {
  // OutBack runs a little past 0.5 before it settles there; `overshoot` sets how far.
  engine::tweenValue(this,
      startX,
      0.5f,
      duration,
      [this](float x) { setPivotX(x); },
      {.ease = engine::Ease::OutBack, .overshoot = overshoot});
}

void UiContent_RaceResultCell::setPivotX(float x) {
  const auto rect = getComponent<engine::RectTransform>();
  rect->setPivot({x, rect->pivot().y});
}
