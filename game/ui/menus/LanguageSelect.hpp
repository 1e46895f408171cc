#pragma once

#include "engine/graphics/Sprite.hpp"
#include "engine/scene/Behaviour.hpp"

#include <string>

// The list of languages. It has a button for each, and marks the loaded one.
class LanguageSelect : public engine::Behaviour {
public:
  engine::Ref<engine::Transform> SelectButtonsHolder;
  // Inactive; has an InputListener, and a label on its first child.
  engine::Ref<engine::SceneObject> SelectButtonTempalte;
  engine::Asset<engine::Sprite> SelectedImage;
  engine::Asset<engine::Sprite> UnselectedImage;

  // `arg` is the argument of the button: the index of the language, from 0.
  void LanguageSelected(std::string arg);
  void SetSelection();

  void onCreate() override;

  FIELDS(SelectButtonsHolder, SelectButtonTempalte, SelectedImage, UnselectedImage)
};
