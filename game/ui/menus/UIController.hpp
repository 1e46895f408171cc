#pragma once

#include "engine/scene/Behaviour.hpp"
#include "engine/time/Tween.hpp"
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
  void UpdateTicketText();
  void UpdateEverything();
  // A screen has opened, say: which counters show depends on it.
  void UpdateUI(UIUpdateType updateType, GUIPANEL panel, std::string_view arg);
  void GUIPanelUpdate(GUIPANEL panel);

  // Where likes fly to; it pulses when one arrives.
  engine::Ref<engine::Transform> LikeTransform;
  void PulseLike();

  // For developers: whether the server is connected, and this text below.
  void SetExtraText(std::string_view text, float displayTime);
  float TimeUpdateConnectedToServerText = 0;  // real seconds

  void onCreate() override;
  void onStart() override;

  FIELDS(UIResourceCanvas,
      pauseUiCanvas,
      PauseButton,
      likeCounter,
      coinCounter,
      ticketCounter,
      gemCounter,
      LikeTransform,
      likeText,
      coinText,
      ticketText,
      gemText,
      ConnectedToServerText,
      startSize,
      overshoot,
      TweenType,
      duration)

private:
  // Below the notch.
  engine::Ref<engine::RectTransform> UIResourceCanvas;
  engine::Ref<engine::RectTransform> pauseUiCanvas;
  // Missing ones are left out.
  engine::Ref<engine::SceneObject> likeCounter;
  engine::Ref<engine::SceneObject> coinCounter;
  engine::Ref<engine::SceneObject> ticketCounter;
  engine::Ref<engine::SceneObject> gemCounter;
  engine::Ref<engine::Label> likeText;
  engine::Ref<engine::Label> coinText;
  engine::Ref<engine::Label> ticketText;
  engine::Ref<engine::Label> gemText;
  engine::Ref<engine::Label> ConnectedToServerText;

  // The pulse of the like icon.
  float startSize = 1.5f;
  float overshoot = 1.70158f;
  engine::Ease TweenType = engine::Ease::OutBack;
  float duration = 0.3f;
  engine::TweenHandle pulse;
};
