/*
 * Shows the whole gadget table, without a limit by league and without recommendations for a race,
 * and puts the picture of the gadget that was last shown into an icon. The collection does the
 * work and reports each shown gadget through OnChangeItem; this screen listens, and passes choices
 * and upgrades on. Nothing here changes the equipped gadget.
 */
#include "engine/base/Registration.hpp"
#include "engine/ui/Image.hpp"
#include "game/meta/screens/gadgets/UiContent_GadgetCollection.hpp"
#include "game/meta/screens/home/NavigationBar.hpp"
#include "game/presentation/cameras/CameraController.hpp"
#include "game/ui/menus/UIController.hpp"
#include "game/ui/screens/GUIPanelBase.hpp"

// The tab with all gadgets. Tapping a card shows the gadget, but does not equip it.
class UiCanvas_Gadgets : public GUIPanel {
public:
  void init(const PanelArgs&, const LinkedLoads&) override {
    gadgetIcon->setEnabled(false);
    // Has to listen before Rebuild, which already shows a gadget and sends its picture; otherwise
    // the icon would stay off until a card is tapped.
    uiContent_GadgetCollection->OnChangeItem.listen(this, [this](const engine::Asset<engine::Sprite>& sprite) {
      gadgetIcon->setEnabled(true);
      gadgetIcon->setSprite(sprite);
    });
    uiContent_GadgetCollection->Rebuild("", false, false);
    CameraController::instance->ActivateMenuSkinCamera();
    NavigationBar::SetVisible(true);
    NavigationBar::Change(NavigationBarButtonType::Gadget);
    UIController::instance->ShowResources();  // upgrades cost gold, and the skins tab hides the gold counter
  }

  void ChangeItem(std::string gadgetId) { uiContent_GadgetCollection->ChangeItem(std::move(gadgetId), false); }
  void ShowPopUp() { uiContent_GadgetCollection->ShowPopUp(); }
  void UpgradeGadget() { uiContent_GadgetCollection->UpgradeGadget(); }

  FIELDS(uiContent_GadgetCollection, gadgetIcon)

private:
  engine::Ref<UiContent_GadgetCollection> uiContent_GadgetCollection;
  engine::Ref<engine::Image> gadgetIcon;
};

COMPONENT(UiCanvas_Gadgets, GUIPanel);
OPERATION(UiCanvas_Gadgets, ChangeItem);
OPERATION(UiCanvas_Gadgets, ShowPopUp);
OPERATION(UiCanvas_Gadgets, UpgradeGadget);
