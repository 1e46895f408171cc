#pragma once

#include "engine/content/Asset.hpp"
#include "game/presentation/characters/Character.hpp"
#include "game/ui/events/InputId.hpp"
#include "game/ui/screens/GUIPanelBase.hpp"

#include <optional>
#include <string>

class UiContent_Breadcrumbs;
namespace Kelpin::UI {
class UiContent_PickUp;
}
class VictoryRoadSummary;
namespace Enums {
enum class PLAYMODE : std::uint8_t;
}

namespace engine {
class Animator;
class Image;
class Label;
}  // namespace engine

// The home screen: the selected race, and the buttons that start a run. When it opens after a race, it adds the likes
// of the race to the player's. The likes then fly into the top bar. If they unlock a race, all input is blocked
// meanwhile.
class UiCanvas_Home : public GUIPanel {
public:
  static inline bool PanelActivatedOnce = false;  // since the program started
  static inline bool LoginCalendarShowed = false;
  static inline bool PanelOpenedFromDailyMissionLocalNotification = false;
  // The next menu selects this character, if the tuning flag SimplifiedUIFlow is set.
  static inline Character characterUnlockedInPreviousMission{};

  Character CharacterToUpgrade{};
  bool startUpRewardsShouldBeChecked = false;

  void init(const PanelArgs& args, const LinkedLoads& linkedLoads) override;
  // Shows the selected race.
  void show() override;
  void closing() override;
  void onFrame() override;

  // --- the buttons

  // Called when the selected race has changed by `move`; `show` is called afterwards.
  void MoveIndex(std::int32_t move);
  void ButtonStartFreeRunClicked();
  void ButtonStartMissionClicked();
  void Button_Offer_Clicked(std::string arg);
  void ShowCharTuto();
  // Called by a menu tutorial that needs a target. Offers neither a button nor a place for the hand.
  void MultiplayerTutorialTargets();
  // Shows the progress on the victory road instead of the selected race.
  void DoVictoryRoad();

  // --- for other screens

  void AnniversaryPopupClosed();
  void CheckStartUpRewards();
  // True if the likes that are still flying unlock another race.
  bool IsUnlockNewStage() const;
  // The number of races that are unlocked without these likes.
  std::int32_t likesBeforeTally() const;

  FIELDS(likesIconPerPoint,
      likesTextInterval,
      likesTextPerInterval,
      raceIndexText,
      raceNameText,
      raceIndexLockedText,
      raceNameLockedText,
      raceLocationText,
      unlockText,
      currLikeText,
      needLikeText,
      toUnlockObject,
      previewImage,
      raceButton,
      previewGroupAnim,
      _breadCrumbs,
      pickUp_Left,
      pickUp_Right,
      victoryRoad)

private:
  void bankLikes();
  engine::Routine flyLikes();
  void AddLike();
  engine::Routine countUp(std::int32_t missing);
  void endTally();
  bool isCelebrating() const;
  void giveInputBack();

  void showRace(bool isUnlocked);
  void showProgress();
  void startGadgetLesson();
  void startRun(Enums::PLAYMODE mode);

  std::int32_t likesIconPerPoint = 10;  // likes that one icon carries
  float likesTextInterval = 0.02f;      // seconds between two steps of the counters
  std::int32_t likesTextPerInterval = 5;
  engine::Ref<engine::Label> raceIndexText, raceNameText;
  engine::Ref<engine::Label> raceIndexLockedText, raceNameLockedText;  // for locked races; may be null
  engine::Ref<engine::Label> raceLocationText;
  engine::Ref<engine::Label> unlockText;  // likes that the selected race needs
  engine::Ref<engine::Label> currLikeText;
  engine::Ref<engine::Label> needLikeText;          // likes that the next locked race needs
  engine::Ref<engine::SceneObject> toUnlockObject;  // visible while there is a locked race
  engine::Ref<engine::Image> previewImage;
  engine::Ref<engine::RectTransform> raceButton;
  engine::Ref<engine::Animator> previewGroupAnim;  // states "PreviewGroup_Locked", "…_Unlocked", "…_Unlocking"
  engine::Ref<UiContent_Breadcrumbs> _breadCrumbs;
  engine::Ref<Kelpin::UI::UiContent_PickUp> pickUp_Left, pickUp_Right;
  engine::Ref<VictoryRoadSummary> victoryRoad;  // may be null

  // For counting the likes after a race.
  std::int32_t likesToAdd = 0;  // likes that are saved already, but still flying
  std::int32_t iconsFlying = 0;
  bool isUnlockNewStage = false;
  bool isLikesAdded = false;  // the counting has just ended
  engine::RoutineHandle filling;
  // The event filter from before the counting, while this blocks all input.
  std::optional<Quennet::Input::ID> filterBeforeTally;

  bool isFirstShow = true;
};
