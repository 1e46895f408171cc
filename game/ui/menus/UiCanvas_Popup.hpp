#pragma once

#include "engine/graphics/Sprite.hpp"
#include "game/ui/menus/PopupType.hpp"
#include "game/ui/screens/GUIPanelBase.hpp"

#include <string>
#include <vector>

namespace engine {
class Image;
class Label;
}  // namespace engine

// What a popup of one kind shows. Whatever its template lacks is left out.
class PopupAddon : public engine::Behaviour {
public:
  void Setup(const std::string& header,
      const std::string& upperText,
      const std::string& bottomText,
      const std::vector<engine::Asset<engine::Sprite>>& images);

  FIELDS(HeaderText, UpperText, PopupImage, BottomText)

private:
  engine::Ref<engine::Label> HeaderText;
  engine::Ref<engine::Label> UpperText;
  engine::Ref<engine::Image> PopupImage;
  engine::Ref<engine::Label> BottomText;
};

// The frame of all popups; GUIPanels::ShowGUIPopupAsync opens it. Its linked loads are pictures.
class UiCanvas_Popup : public GUIPanel {
public:
  PopupType PopupTypeSet{};

  void init(const PanelArgs& args, const LinkedLoads& linkedLoads) override;
  void show() override;
  void closing() override;

  void PopupOkClicked(bool close);
  // A reward is taken all the same.
  void ClosePopupClicked();

  FIELDS(AddonHolder)

private:
  engine::Routine loadAddon(PanelArgs args, LinkedLoads images);
  static bool mustUpdate();

  engine::Ref<engine::Transform> AddonHolder;  // the content becomes its child
  engine::RoutineHandle LoadAddonHandle;
  bool okHandled = false;
};
