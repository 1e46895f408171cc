#pragma once

#include "engine/content/Asset.hpp"
#include "game/ui/menus/PopupType.hpp"
#include "game/ui/screens/GUIPanelsBase.hpp"

#include <string>
#include <vector>

namespace engine {
class Sprite;
}

// The game's manager of screens. In addition to the base class, it opens popups, and manages the background that
// screens share if they have the same one. The menu always has a screen: when the last one has closed and none is
// loading, the home screen opens.
class GUIPanels : public GUIPanelsBase {
public:
  static inline engine::Ref<GUIPanels> instance;

  // Returns the id of the popup, or 0 for an invalid type. The texts must be translated already.
  std::int32_t ShowGUIPopupAsync(PopupType popupType,
      std::string header,
      std::string secondHeader,
      std::string lowestText,
      LinkedLoads linkedLoads = {},
      bool disableExtraSceneObject = false);
  // Opens the popup at once, with pictures that are loaded already.
  std::int32_t ShowGUIPopup(PopupType popupType,
      std::string header,
      std::string secondHeader,
      std::string lowestText,
      bool disableExtraSceneObject = false,
      std::vector<engine::Asset<engine::Sprite>> images = {});

  GUIBACKGROUND GetCurrentBackground() const { return currentPanelBackground.background; }
  // If `readyInstance` is null, the template is loaded and instantiated at once.
  void SetupBackground(GUIBACKGROUND background, engine::Ref<engine::SceneObject> readyInstance = {});
  void DestroyBackground();
  // These do nothing if there is no background.
  void TryChangeBackgroundToOverlayCamera();
  void TryChangeBackgroundTocreenSpaceCamera();
  void TryChangeBackgroundSortingOrder(std::int32_t order);

  void DestroyPanel(engine::Ref<GUIPanelBase> screen) override;

  void onCreate() override;
  void onLateFrame() override;

protected:
  void LoadAndShowPanelAsync_HandlePanelInteraction(
      GUIPanelBase& screenTemplate, PanelInteraction interaction) override;
  engine::RoutineHandle LoadAndShowPanelAsync_InstanceCreated(GUIPanelBase& screen) override;
  void InstantiateElementTemplate_Instantiated(GUIPanelBase& screen) override;
  void PanelInstantiated_PanelShown(GUIPanelBase& screen) override;
  void ClosePanelImpl_HandlePanelInteraction(GUIPanelBase& screen) override;
  void CloseAllGUIPanels_HandlePanelInteraction(GUIPanelBase& screenTemplate) override;

private:
  struct BackgroundPanel {
    GUIBACKGROUND background{};
    engine::Ref<engine::SceneObject> instance;
  };

  engine::Routine CreateBackgroundForPanel(engine::Ref<GUIPanel> screen);

  BackgroundPanel currentPanelBackground;
};
