#pragma once

#include "engine/content/Asset.hpp"
#include "game/ui/screens/CameraLoan.hpp"
#include "game/ui/screens/GUIPanelBase.hpp"

#include <cstdint>
#include <vector>

namespace engine {
class AnimatorController;
class Camera;
class Label;
class SignalReceiver;
class TimelinePlayer;
}  // namespace engine

// The podium with the best runners of a race, in a scene of its own that a timeline animates.
class UiCanvas_MultiplayerPodiumScreen : public GUIPanel {
public:
  static PanelArgs GetArgs(std::int32_t opponentCount) { return {opponentCount}; }

  void init(const PanelArgs& args, const LinkedLoads& linkedLoads) override;
  void show() override;
  void closing() override;
  // Opens the reward screen in a level, otherwise the home screen.
  void closeButton_Clicked() override;

  void onEnable() override;
  void onDisable() override;
  void onFrame() override;

  // clang-format off
  FIELDS(PanelCamera, ModelCamera, director, animatorsToChange, characterPositions, PlacementTexts, NotOnPodiumText,
      customBrinmoRuntimeController, cullingMask, cameraDepth, TapToCloseRect)
  // clang-format on

private:
  bool fillSlots();
  void placeCharacter(engine::SignalReceiver& signals, std::size_t slot, std::int32_t place, bool isPlayer);

  engine::Ref<engine::Camera> PanelCamera, ModelCamera;
  engine::Ref<engine::TimelinePlayer> director;  // has one signal for each slot
  // One entry for each slot.
  std::vector<engine::Ref<engine::SceneObject>> animatorsToChange;
  std::vector<engine::Ref<engine::Transform>> characterPositions;
  std::vector<engine::Ref<engine::Label>> PlacementTexts;
  engine::Ref<engine::Label> NotOnPodiumText;
  engine::Asset<engine::AnimatorController> customBrinmoRuntimeController;
  std::int32_t cullingMask = -1;
  float cameraDepth = 0;
  engine::Ref<engine::SceneObject> TapToCloseRect;

  CameraLoan camera;
  float activeTimer = 0;
};
