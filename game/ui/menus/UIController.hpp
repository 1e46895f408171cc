#pragma once

#include "engine/scene/Behaviour.hpp"
#include "engine/time/Tween.hpp"
#include "game/ui/screens/GUIPANEL.hpp"

#include <cstdint>
#include <string_view>

class FadingGroup;

namespace engine {
class Label;
class RectTransform;
}  // namespace engine

// The top bar: the counters of what the player owns, and the pause button of a race. The screen that was opened last
// determines which of them are visible. The bar exists until the program ends.
class UIController : public engine::Behaviour {
public:
  static inline engine::Ref<UIController> instance;

  ENUM_IN_CLASS(UIUpdateType, std::int32_t, None, GUIPanelActivation, Notification, ShowDifferentResources)

  engine::Ref<FadingGroup> PauseButton;
  void SetGameplayItemsVisibility(bool visible);

  // Shows or hides all counters.
  void SetResourcesActive(bool enable);
  void ShowResources() { SetResourcesActive(true); }
  void HideResources() { SetResourcesActive(false); }

  // Show the saved amounts. `offset` is added; a negative one hides likes that are still flying.
  void UpdateLikesText(std::int32_t offset = 0);
  void UpdateCoinsText();
  void UpdateGemText();
  void UpdateTicketText();
  void UpdateEverything();
  // Called when a screen has opened, for example: the visible counters depend on the screen.
  void UpdateUI(UIUpdateType updateType, GUIPANEL panel, std::string_view arg);
  void GUIPanelUpdate(GUIPANEL panel);

  // The target of flying likes. It pulses when a like arrives.
  engine::Ref<engine::Transform> LikeTransform;
  void PulseLike();

  // For developers: shows whether the server is connected, with `text` below.
  void SetExtraText(std::string_view text, float displayTime);
  float TimeUpdateConnectedToServerText = 0;  // in unscaled seconds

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
  // These are moved below the notch of the display.
  engine::Ref<engine::RectTransform> UIResourceCanvas;
  engine::Ref<engine::RectTransform> pauseUiCanvas;
  // Counters may be null.
  engine::Ref<FadingGroup> likeCounter;
  engine::Ref<FadingGroup> coinCounter;
  engine::Ref<FadingGroup> ticketCounter;
  engine::Ref<FadingGroup> gemCounter;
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
