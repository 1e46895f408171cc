/*
 * Turns the player's moves into likes for the race and delayed emojis. A trigger either awards at
 * once or becomes the ongoing action, which UpdateManual awards again whenever its timer runs out.
 * Both ways lead to ActionPerformed, which adds the likes and stores an entry in performedActions;
 * UpdateManual later counts that entry down and shows its emojis. ActionPerformed writes to the
 * slot that the last UpdateManual picked, so that method has to run each frame.
 */
#include "game/runner/skills/LikesSystem.hpp"

#include "engine/base/Random.hpp"
#include "engine/base/Registration.hpp"
#include "engine/time/Time.hpp"
#include "game/level/LevelController.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/runner/movement/MovementState.hpp"

#include <algorithm>

COMPONENT(LikesSystem, engine::Behaviour);

void LikesSystem::onCreate() {
  Instance = this;
  onGoingActionTimer = LikesAsset->CrowdDelay;
}

const LikesAsset::Action& LikesSystem::action(ActionType actionType) const {
  return LikesAsset->Actions.at(engine::toInt(actionType));
}

std::int32_t LikesSystem::randomLikesCount(ActionType actionType) const {
  return engine::Random::range(action(actionType).MinEmojiCount, action(actionType).MaxEmojiCount + 1);
}

float LikesSystem::randomActionTime(ActionType actionType) const {
  return engine::Random::range(action(actionType).MinActionCycle, action(actionType).MaxActionCycle);
}

bool LikesSystem::IsOneOff(ActionType actionType) const {
  // `None` is tested first, so it is not looked up in the table. It counts as not one-off, which
  // lets ActionTriggered store it and so stop the ongoing award.
  return actionType != ActionType::None && engine::approximately(action(actionType).MinActionCycle, 0);
}

static LikesAsset::ActionType movementState_ActionType(MOVEMENTSTATE state) {
  using ActionType = LikesAsset::ActionType;
  switch (state) {
    case MOVEMENTSTATE::WallRun: return ActionType::WallRun;
    case MOVEMENTSTATE::Zipline: return ActionType::Zipline;
    case MOVEMENTSTATE::SlideOverObstacle: return ActionType::SlideOverObstacle;
    case MOVEMENTSTATE::Jumppad: return ActionType::Jumppad;
    // States without an award map to `None`, so entering one ends the ongoing award.
    default: return ActionType::None;
  }
}

void LikesSystem::PlayerMovementStateChanged(MOVEMENTSTATE newMovementState) {
  if (newMovementState == MOVEMENTSTATE::Running) return;  // an ongoing award continues
  ActionTriggered(movementState_ActionType(newMovementState), true);
}

void LikesSystem::ActionTriggered(ActionType actionType, bool isPlayer) {
  if (!isPlayer || runHasEnded) return;
  if (IsOneOff(actionType))
    ActionPerformed(actionType);
  else
    onGoingAction = actionType;
}

void LikesSystem::ActionEnded(ActionType actionType) {
  if (onGoingAction == actionType) onGoingAction = ActionType::None;
}

void LikesSystem::ActionPerformed(ActionType actionType) {
  const std::int32_t likes = randomLikesCount(actionType);
  lastAward = actionType;
  RaceModule::Instance()->AddLikesCurrent(likes);
  performedActions[emptyActionSlot] = {actionType, LikesAsset->CrowdDelay, likes};
}

void LikesSystem::UpdateManual() {
  if (runHasEnded) return;
  const float seconds = engine::Time::frameTime();
  const auto free = std::ranges::find(performedActions, ActionType::None, &TriggeredAction::ActionType);
  // If all entries are taken, slot 0 is chosen. The ongoing award below tests the slot again and
  // skips its turn unless the loop has just freed it.
  emptyActionSlot = free == performedActions.end() ? 0 : static_cast<std::size_t>(free - performedActions.begin());
  for (TriggeredAction& performed : performedActions) {
    if (performed.ActionType == ActionType::None) continue;
    performed.StateTimer -= seconds;
    if (performed.StateTimer <= 0) ShowPerformedActionLikes(std::exchange(performed, {}));
  }

  if (onGoingAction == ActionType::None) return;
  // The timer stands still while no action is ongoing: if 0.3 seconds were left, the next ongoing
  // action is awarded after 0.3 seconds.
  onGoingActionTimer -= seconds;
  if (onGoingActionTimer > 0) return;
  if (performedActions[emptyActionSlot].ActionType == ActionType::None) ActionPerformed(onGoingAction);
  onGoingActionTimer = randomActionTime(onGoingAction);
}

void LikesSystem::ShowPerformedActionLikes(const TriggeredAction& performed) const {
  const ::LikesAsset::Action& shown = action(performed.ActionType);
  LevelController::instance->PlayEmoji(shown.RewardEmojis, performed.EmojiCount, shown.ActionName);
}
