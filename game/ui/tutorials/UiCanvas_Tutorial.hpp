#pragma once

#include "game/ui/screens/GUIPanelBase.hpp"

// A hint in the middle of a run. It shows nothing by itself yet.
class UiCanvas_Tutorial : public GUIPanel {
public:
  ENUM_IN_CLASS(TutorialType, std::int32_t, None, Movement, Glove, CollectHammer, Glide, Stunt, CollectLetter)

  TutorialType tutorialType{};
};
