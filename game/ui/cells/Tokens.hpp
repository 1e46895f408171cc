/*
 * Declares three components that hold nothing but public references to labels and images. There
 * are no setters in between, so code that writes through a reference has to make sure that it is
 * set.
 */
#pragma once

#include "engine/scene/Behaviour.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"

// Small pictures of rewards. The screens set their contents.

class UiContent_CurrencyToken : public engine::Behaviour {
public:
  engine::Ref<engine::Label> text;
  FIELDS(text)
};

class UiContent_StatToken : public engine::Behaviour {
public:
  engine::Ref<engine::Image> rarity;  // the frame
  engine::Ref<engine::Image> statType;
  engine::Ref<engine::Label> text;
  FIELDS(rarity, statType, text)
};

class UiContent_GadgetSummary : public engine::Behaviour {
public:
  engine::Ref<engine::Image> background;
  engine::Ref<engine::Image> image;
  engine::Ref<engine::Label> text;
  FIELDS(background, image, text)
};
