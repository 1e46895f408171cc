#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/ui/screens/GUIPANEL.hpp"

#include <cstdint>
#include <string_view>

namespace engine {
class Label;
class RectTransform;
}  // namespace engine

// The top bar: what the player owns, and the pause button of a race. Which of them show depends on the screen that was
// opened last. It lives for the whole run of the application.
class UIController : public engine::Behaviour {
public:
  static inline engine::Ref<UIController> instance;

  ENUM_IN_CLASS(UIUpdateType, std::int32_t, None, GUIPanelActivation, Notification, ShowDifferentResources)

  engine::Ref<engine::SceneObject> PauseButton;
  void SetGameplayItemsVisibility(bool visible);

  // All counters together.
  void SetResourcesActive(bool enable);
  void ShowResources() { SetResourcesActive(true); }
  void HideResources() { SetResourcesActive(false); }

  // What is saved; the offset stands for likes that are still to be counted.
  void UpdateLikesText(std::int32_t offset = 0);
  void UpdateCoinsText();
  void UpdateGemText();
  void UpdateEverything();
  // A screen has opened, say: which counters show depends on it.
  void UpdateUI(UIUpdateType updateType, GUIPANEL panel, std::string_view arg);

  void onCreate() override;

  FIELDS(
      UIResourceCanvas, pauseUiCanvas, PauseButton, likeCounter, coinCounter, gemCounter, likeText, coinText, gemText)

private:
  void GUIPanelUpdate(GUIPANEL panel);

  // Below the notch.
  engine::Ref<engine::RectTransform> UIResourceCanvas;
  engine::Ref<engine::RectTransform> pauseUiCanvas;
  // Missing ones are left out.
  engine::Ref<engine::SceneObject> likeCounter;
  engine::Ref<engine::SceneObject> coinCounter;
  engine::Ref<engine::SceneObject> gemCounter;
  engine::Ref<engine::Label> likeText;
  engine::Ref<engine::Label> coinText;
  engine::Ref<engine::Label> gemText;
};
