#pragma once

#include "engine/graphics/Sprite.hpp"
#include "game/ui/menus/PopupType.hpp"
#include "game/ui/screens/GUIPanelBase.hpp"

#include <string>
#include <vector>

namespace engine {
class Image;
class Label;
class Material;
class TimelinePlayer;
}  // namespace engine

// The content of one kind of popup. Elements that its template lacks are left out.
class PopupAddon : public engine::Behaviour {
public:
  struct Content {
    std::string header, upperText, bottomText;
    std::vector<engine::Asset<engine::Sprite>> images;
    bool disableExtraSceneObject = false;
  };

  engine::Ref<engine::Image> OKButton, CancelButton;
  engine::Ref<engine::TimelinePlayer> CutsceneClip;  // plays instead of the popup's own animation
  bool DisablePopupDarken = false;
  bool EnablePopupCanvasCloseButton = false;

  void Setup(const Content& content);

  // clang-format off
  FIELDS(HeaderText, UpperText, PopupImage, SecondPopupImage, ThirdPopupImage, BottomText, OKButton, CancelButton,
      CutsceneClip, ExtraSceneObject, DisablePopupDarken, EnablePopupCanvasCloseButton)
  // clang-format on

private:
  engine::Ref<engine::Label> HeaderText, UpperText, BottomText;
  engine::Ref<engine::Image> PopupImage;
  engine::Ref<engine::Image> SecondPopupImage, ThirdPopupImage;  // hidden until they have a picture
  engine::Ref<engine::SceneObject> ExtraSceneObject;
};

// The frame of all popups, which GUIPanels::ShowGUIPopupAsync opens. Its linked loads are the pictures of the content.
class UiCanvas_Popup : public GUIPanel {
public:
  static PanelArgs GetArgs(PopupType type,
      GUIBACKGROUND previousBackground,
      std::string header,
      std::string secondHeader,
      std::string lowestText,
      bool disableExtraSceneObject);

  PopupType PopupTypeSet{};
  GUIBACKGROUND BackgroundToLoadOnClose{};

  // Loads the template for `type` and fills it. If there is none, the popup closes.
  void SetupPopup(PopupType type, GUIBACKGROUND previousBackground, PopupAddon::Content content);

  void PopupOkClicked(bool close);
  // A reward is given even if the popup is only closed. During a race, most kinds end the race.
  void ClosePopupClicked();
  void WatchAdClicked();
  void AdWatched() { Close(); }

  void init(const PanelArgs& args, const LinkedLoads& linkedLoads) override;
  void show() override;
  void closing() override;
  void destroyed() override;
  void onFrame() override;

  FIELDS(Grayscale, AddonHolder, BGDarken, SafeArea)

private:
  engine::Routine loadAddon(PopupAddon::Content content);
  void dressFor(const PopupAddon& addon);
  bool isOutOfResource() const;
  bool lacksItsVideo() const;
  bool mustUpdate() const;

  engine::Asset<engine::Material> Grayscale;   // for a disabled button
  engine::Ref<engine::Transform> AddonHolder;  // parent of the content
  engine::Ref<engine::SceneObject> BGDarken;
  engine::Ref<engine::RectTransform> SafeArea;  // parent of the close button

  engine::RoutineHandle LoadAddonHandle;
  bool okHandled = false;
};
