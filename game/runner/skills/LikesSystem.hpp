#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/runner/skills/LikesAsset.hpp"

#include <array>

enum class MOVEMENTSTATE : std::int32_t;

// The audience of one run: the player's moves add likes to the race at once, and emojis follow a moment later.
class LikesSystem : public engine::Behaviour {
public:
  using ActionType = ::LikesAsset::ActionType;

  static inline engine::Ref<LikesSystem> Instance;

  engine::Asset<::LikesAsset> LikesAsset;

  // Once a frame, by the level.
  void UpdateManual();
  // A one-off is awarded now; any other goes on being awarded until the next of its kind, or None, takes its place.
  void ActionTriggered(ActionType actionType, bool isPlayer);
  // Awards it once.
  void ActionPerformed(ActionType actionType);
  void ActionEnded(ActionType actionType);
  void PlayerMovementStateChanged(MOVEMENTSTATE newMovementState);
  void RunEnded() { runHasEnded = true; }
  bool IsOneOff(ActionType actionType) const;
  // What was awarded last.
  ActionType LastAward() const { return lastAward; }

  void onCreate() override;

  FIELDS(LikesAsset)

private:
  // An award whose emojis are still to come.
  struct TriggeredAction {
    LikesSystem::ActionType ActionType{};  // None: the slot is free
    float StateTimer = 0;
    std::int32_t EmojiCount = 0;
  };

  const ::LikesAsset::Action& action(ActionType actionType) const;
  std::int32_t randomLikesCount(ActionType actionType) const;
  float randomActionTime(ActionType actionType) const;
  void ShowPerformedActionLikes(const TriggeredAction& performed) const;

  static constexpr std::size_t maxFinishedActions = 10;
  std::array<TriggeredAction, maxFinishedActions> performedActions;
  std::size_t emptyActionSlot = 0;
  ActionType onGoingAction{}, lastAward{};
  float onGoingActionTimer = 0;  // seconds to its next award
  bool runHasEnded = false;
};
