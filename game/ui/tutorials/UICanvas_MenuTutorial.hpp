#pragma once

#include "engine/content/Asset.hpp"
#include "game/ui/events/InputId.hpp"
#include "game/ui/screens/GUIPanelBase.hpp"
#include "game/ui/tutorials/TutorialSystem.hpp"

#include <string>
#include <vector>

namespace engine {
class Image;
class Sprite;
}  // namespace engine

// Darkens the menu and puts copies of some buttons on top, so that only they can be pressed. It closes when any other
// screen comes or goes.
class UICanvas_MenuTutorial : public GUIPanel {
public:
  // With `cutoutOnly` the darkening has a hole in the shape of the button.
  static PanelArgs GetArgs(IntValueFlag tutorialSaveValue,
      const TutorialSystem::Targets& targets,
      std::int32_t otherActivePanelsCount,
      bool cutoutOnly,
      bool forceFullParent) {
    return {tutorialSaveValue, targets, otherActivePanelsCount, cutoutOnly, forceFullParent};
  }

  // The copy with this index was pressed: the tutorial has been seen, and the real button acts.
  void TutorialClicked(const std::string& arg);

  void init(const PanelArgs& args, const LinkedLoads& linkedLoads) override;
  void onFrame() override;

  FIELDS(parentForTutorialElements, DarkeningImage, cutoutSprite)

private:
  struct TargetInput {
    Quennet::Input::ID id{};
    std::string arg;
  };

  bool copyTarget(engine::Ref<engine::Transform> target, engine::Ref<engine::Transform> handAnchor);
  void cutOut(engine::SceneObject& copy);
  void takePlaceOf(const engine::RectTransform& parent);

  engine::Ref<engine::RectTransform> parentForTutorialElements;
  engine::Ref<engine::Image> DarkeningImage;
  engine::Asset<engine::Sprite> cutoutSprite;  // the shape of a button that has no picture

  IntValueFlag tutorialSaveValue{};
  std::int32_t allowedPanelsOpen = -1;  // with this one; below 0: any
  bool cutoutOnly = false;
  bool forceFullParent = false;
  std::vector<TargetInput> targetInputIDs;
};
