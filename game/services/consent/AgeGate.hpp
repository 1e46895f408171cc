#pragma once

#include "engine/graphics/Sprite.hpp"
#include "engine/scene/Behaviour.hpp"

namespace engine {
class Image;
class Label;
class Material;
class RectTransform;
class Slider;
}  // namespace engine

// Asks for the player's age and, from 16 on, whether adverts may be personalised. Younger players are not asked and
// count as refusing. `Main::InitLoad_ConsentScreen` shows this screen; the last answer closes it.
class AgeGate : public engine::Behaviour {
public:
  ENUM_IN_CLASS(ViewType, std::int32_t, Age, UserData)

  void Show(ViewType view);
  // Called by the buttons.
  void PlayClicked();
  void AcceptClicked();
  void DenyClicked();

  // Texts with links, in the current language.
  static std::string getAgeReasoningTextWithLinks();
  static std::string getUserDataReasoningTextWithLinks();

  void onCreate() override;
  void onDestroy() override;
  void onPointerClick(engine::PointerEvent& event) override;  // opens a link in the texts

  FIELDS(ResizableContent,
      bubbleText,
      monitorText,
      AgeGateView,
      UserDataView,
      ageSlider,
      ageText,
      ageReasoningText,
      userDataReasoningText,
      denyText,
      PlayButton,
      GreenButtonSprite,
      FontFallBackMat)

private:
  void AgeSliderValueChanged(float value);
  void ResizeToSafeArea(engine::RectTransform& content);
  void checkFont(const engine::Label& label);
  void showUserData();
  void close(bool consent);

  engine::Ref<engine::RectTransform> ResizableContent;
  // One of each view. Their texts show whether the font has all characters.
  engine::Ref<engine::Label> bubbleText, monitorText;
  engine::Ref<engine::RectTransform> AgeGateView;
  engine::Ref<engine::RectTransform> UserDataView;
  engine::Ref<engine::Slider> ageSlider;
  engine::Ref<engine::Label> ageText;
  engine::Ref<engine::Label> ageReasoningText;
  engine::Ref<engine::Label> userDataReasoningText;
  engine::Ref<engine::Label> denyText;
  engine::Ref<engine::Image> PlayButton;
  engine::Asset<engine::Sprite> GreenButtonSprite;  // shown once an age is chosen
  engine::Asset<engine::Material> FontFallBackMat;  // null: the material that labels have by default

  ViewType viewType{};
  std::int32_t setAge = 0;  // 0 until the slider is moved
  int origDragThreshold = 0;
};
