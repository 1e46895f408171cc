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

// Darkens the menu and shows copies of some buttons on top, so that only these can be pressed. It closes when another
// screen opens or closes.
class UICanvas_MenuTutorial : public GUIPanel {
public:
  // With `cutoutOnly` the dark area has a hole in the shape of the button.
  static PanelArgs GetArgs(IntValueFlag tutorialSaveValue,
      const TutorialSystem::Targets& targets,
      std::int32_t otherActivePanelsCount,
      bool cutoutOnly,
      bool forceFullParent) {
    return {tutorialSaveValue, targets, otherActivePanelsCount, cutoutOnly, forceFullParent};
  }

  // Called when the copy with the index `arg` was pressed. Marks the tutorial as seen, and sends the event of the
  // original button.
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
  engine::Asset<engine::Sprite> cutoutSprite;  // the shape of a button without a picture

  IntValueFlag tutorialSaveValue{};
  std::int32_t allowedPanelsOpen = -1;  // including this screen; below 0: any number
  bool cutoutOnly = false;
  bool forceFullParent = false;
  std::vector<TargetInput> targetInputIDs;
};
