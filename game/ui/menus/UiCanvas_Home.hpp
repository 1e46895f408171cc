#pragma once

#include "game/ui/screens/GUIPanelBase.hpp"

#include <string>

class UiContent_Breadcrumbs;
namespace Enums {
enum class PLAYMODE : std::uint8_t;
}

namespace engine {
class Animator;
class Image;
class Label;
}  // namespace engine

// The home screen: the selected race, and the ways into a run.
class UiCanvas_Home : public GUIPanel {
public:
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

  FIELDS(raceIndexText,
      raceNameText,
      raceLocationText,
      unlockText,
      currLikeText,
      needLikeText,
      toUnlockObject,
      previewImage,
      previewGroupAnim,
      _breadCrumbs)

private:
  void startRun(Enums::PLAYMODE mode);

  engine::Ref<engine::Label> raceIndexText;
  engine::Ref<engine::Label> raceNameText;
  engine::Ref<engine::Label> raceLocationText;
  engine::Ref<engine::Label> unlockText;  // likes that this race needs
  engine::Ref<engine::Label> currLikeText;
  engine::Ref<engine::Label> needLikeText;          // for the next locked race
  engine::Ref<engine::SceneObject> toUnlockObject;  // while there is one
  engine::Ref<engine::Image> previewImage;
  engine::Ref<engine::Animator> previewGroupAnim;  // states "PreviewGroup_Locked", "…_Unlocked", "…_Unlocking"
  engine::Ref<UiContent_Breadcrumbs> _breadCrumbs;

  bool isFirstShow = true;
  static inline bool PanelActivatedOnce = false;  // in this run of the application
};
