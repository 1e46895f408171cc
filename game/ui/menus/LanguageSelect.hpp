#pragma once

#include "engine/graphics/Sprite.hpp"
#include "engine/scene/Behaviour.hpp"

#include <string>

// The list of languages: a button for each, the loaded one marked.
class LanguageSelect : public engine::Behaviour {
public:
  engine::Ref<engine::Transform> SelectButtonsHolder;
  engine::Ref<engine::SceneObject> SelectButtonTempalte;  // inactive; an InputListener, and a label on its first child
  engine::Asset<engine::Sprite> SelectedImage;
  engine::Asset<engine::Sprite> UnselectedImage;

  // With the button's argument: the language's place in the list.
  void LanguageSelected(std::string arg);
  void SetSelection();

  void onCreate() override;

  FIELDS(SelectButtonsHolder, SelectButtonTempalte, SelectedImage, UnselectedImage)
};
