#pragma once

#include "game/ui/screens/CameraLoan.hpp"
#include "game/ui/screens/GUIPanelBase.hpp"
#include "game/ui/tutorials/GuideHolder.hpp"

#include <cstdint>

// Plays short scenes that show the hero's moves, instead of the menu's scenery: either one guide, or all in their
// order.
class UiCanvas_Guides : public GUIPanel {
public:
  static constexpr std::int32_t guideCount = 2;

  // After the guides, the race starts or the home screen opens.
  static PanelArgs GetArgs(bool startRunOnClose, GUIDE singleGuideToShow) {
    return {startRunOnClose, singleGuideToShow};
  }

  void init(const PanelArgs& args, const LinkedLoads& linkedLoads) override;
  void show() override;
  void closing() override;
  void closeButton_Clicked() override { Close(); }

  FIELDS(ViewBlocker, ModelHolder, cullingMask, cameraDepth)

private:
  engine::Routine playGuides();
  void replaceMenuScene();
  void bringBackMenuScene();

  engine::Ref<engine::SceneObject> ViewBlocker;
  engine::Ref<engine::Transform> ModelHolder;  // parent of the guide
  std::int32_t cullingMask = -1;
  float cameraDepth = 0;

  bool startRunAfterClose = false;
  GUIDE singleGuide{};
  bool menuIsReplaced = false;
  bool menuHadPictureFog = false;
  CameraLoan camera;
  engine::RoutineHandle playing;
};
