#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/runner/skills/LikesAsset.hpp"

#include <array>

enum class MOVEMENTSTATE : std::int32_t;

// The audience of one run. The player's moves add likes to the race immediately; the emojis follow after a short delay.
class LikesSystem : public engine::Behaviour {
public:
  using ActionType = ::LikesAsset::ActionType;

  static inline engine::Ref<LikesSystem> Instance;

  engine::Asset<::LikesAsset> LikesAsset;

  // Called by the level once in each frame.
  void UpdateManual();
  // Awards a single action immediately. Any other action is awarded repeatedly until the next such action, or `None`,
  // replaces it.
  void ActionTriggered(ActionType actionType, bool isPlayer);
  // Awards the action once.
  void ActionPerformed(ActionType actionType);
  void ActionEnded(ActionType actionType);
  void PlayerMovementStateChanged(MOVEMENTSTATE newMovementState);
  void RunEnded() { runHasEnded = true; }
  bool IsOneOff(ActionType actionType) const;
  // Returns the action that was awarded last.
  ActionType LastAward() const { return lastAward; }

  void onCreate() override;

  FIELDS(LikesAsset)

private:
  // An award whose emojis have not been shown yet.
  struct TriggeredAction {
    LikesSystem::ActionType ActionType{};  // `None`: this entry is free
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
  float onGoingActionTimer = 0;  // seconds until the next award
  bool runHasEnded = false;
};
