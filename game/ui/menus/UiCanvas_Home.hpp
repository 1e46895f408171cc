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

// The home screen: the selected race, and the ways into a run. It banks the likes of a completed race when it opens;
// they then fly into the top bar, and nothing can be pressed meanwhile if they unlock a race.
class UiCanvas_Home : public GUIPanel {
public:
  static inline bool PanelActivatedOnce = false;  // in this run of the application
  static inline bool LoginCalendarShowed = false;
  static inline bool PanelOpenedFromDailyMissionLocalNotification = false;
  // The next menu selects it, with the tuning flag SimplifiedUIFlow.
  static inline Character characterUnlockedInPreviousMission{};

  Character CharacterToUpgrade{};
  bool startUpRewardsShouldBeChecked = false;

  void init(const PanelArgs& args, const LinkedLoads& linkedLoads) override;
  // Shows the race that is selected now.
  void show() override;
  void closing() override;

  // --- the buttons

  // Another race was selected, so many further on; `show` follows.
  void MoveIndex(std::int32_t move);
  void ButtonStartFreeRunClicked();
  void ButtonStartMissionClicked();
  void Button_Offer_Clicked(std::string arg);
  void ShowCharTuto();
  // What a menu tutorial that names it is to point at: no button, and no place for a hand.
  void MultiplayerTutorialTargets();
  // Shows how far the victory road has come in place of the selected race.
  void DoVictoryRoad();

  // --- for other screens

  void AnniversaryPopupClosed();
  void CheckStartUpRewards();
  // The likes that are still flying open another race.
  bool IsUnlockNewStage() const;
  // How many races are open without them.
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
  void giveInputBack();

  void showRace(bool isUnlocked);
  void showProgress();
  void startGadgetLesson();
  void startRun(Enums::PLAYMODE mode);

  std::int32_t likesIconPerPoint = 10;  // likes that one icon carries
  float likesTextInterval = 0.02f;      // seconds of a step of the counters
  std::int32_t likesTextPerInterval = 5;
  engine::Ref<engine::Label> raceIndexText, raceNameText;
  engine::Ref<engine::Label> raceIndexLockedText, raceNameLockedText;  // for a locked look; may be missing
  engine::Ref<engine::Label> raceLocationText;
  engine::Ref<engine::Label> unlockText;  // likes that this race needs
  engine::Ref<engine::Label> currLikeText;
  engine::Ref<engine::Label> needLikeText;          // for the next locked race
  engine::Ref<engine::SceneObject> toUnlockObject;  // while there is one
  engine::Ref<engine::Image> previewImage;
  engine::Ref<engine::RectTransform> raceButton;
  engine::Ref<engine::Animator> previewGroupAnim;  // states "PreviewGroup_Locked", "…_Unlocked", "…_Unlocking"
  engine::Ref<UiContent_Breadcrumbs> _breadCrumbs;
  engine::Ref<Kelpin::UI::UiContent_PickUp> pickUp_Left, pickUp_Right;
  engine::Ref<VictoryRoadSummary> victoryRoad;  // may be missing

  // The tally.
  std::int32_t likesToAdd = 0;  // saved already, but still flying
  std::int32_t iconsFlying = 0;
  bool isUnlockNewStage = false;
  bool isLikesAdded = false;  // it has just ended
  engine::RoutineHandle filling;
  std::optional<Quennet::Input::ID> filterBeforeTally;  // while it keeps all input back

  bool isFirstShow = true;
};
