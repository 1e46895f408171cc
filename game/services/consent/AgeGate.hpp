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

// Asks for the player's age and, from 16 on, whether adverts may be personal. What younger players would say counts as
// no. Main::InitLoad_ConsentScreen shows it; every answer closes it.
class AgeGate : public engine::Behaviour {
public:
  ENUM_IN_CLASS(ViewType, std::int32_t, Age, UserData)

  void Show(ViewType view);
  // The buttons.
  void PlayClicked();
  void AcceptClicked();
  void DenyClicked();

  // Rich text, in the present language.
  static std::string getAgeReasoningTextWithLinks();
  static std::string getUserDataReasoningTextWithLinks();

  void onCreate() override;
  void onDestroy() override;
  void onPointerClick(engine::PointerEvent& event) override;  // on a link in the texts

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
  engine::Ref<engine::Label> bubbleText, monitorText;  // one of each view, whose characters the font must have
  engine::Ref<engine::RectTransform> AgeGateView;
  engine::Ref<engine::RectTransform> UserDataView;
  engine::Ref<engine::Slider> ageSlider;
  engine::Ref<engine::Label> ageText;
  engine::Ref<engine::Label> ageReasoningText;
  engine::Ref<engine::Label> userDataReasoningText;
  engine::Ref<engine::Label> denyText;
  engine::Ref<engine::Image> PlayButton;
  engine::Asset<engine::Sprite> GreenButtonSprite;  // once an age is chosen
  engine::Asset<engine::Material> FontFallBackMat;  // none: that of all labels

  ViewType viewType{};
  std::int32_t setAge = 0;  // until the slider is moved
  int origDragThreshold = 0;
};
