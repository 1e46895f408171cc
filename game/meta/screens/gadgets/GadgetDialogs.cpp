// The two dialogs of the upgrade button: one asks for confirmation, the other tells that the gold does not suffice.
// Their first arguments are the sprites of the gadget and of its frame.

#include "engine/base/Registration.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/RectTransform.hpp"
#include "game/meta/screens/home/NavigationBar.hpp"
#include "game/meta/screens/home/Teacher.hpp"
#include "game/ui/screens/GUIPanelBase.hpp"
#include "game/ui/text/Loc.hpp"
#include "game/util/Tools.hpp"
#include "game/util/text/NumberText.hpp"

class GadgetDialog : public GUIPanel {
public:
  void init(const PanelArgs& args, const LinkedLoads&) override {
    gadget->setSprite(panelArg<engine::Asset<engine::Sprite>>(args, 0));
    frame->setSprite(panelArg<engine::Asset<engine::Sprite>>(args, 1));
    NavigationBar::CacheVisible();
    NavigationBar::SetVisible(false);
  }

  void closing() override {
    NavigationBar::SetVisibleWithCache();
    NavigationBar::Change(NavigationBarButtonType::Gadget);
  }

  FIELDS(gadget, frame)

private:
  engine::Ref<engine::Image> gadget, frame;
};

class UiCanvas_GadgetNotEnough : public GadgetDialog {};

// Asks for confirmation before gold is spent. Its further arguments are the gadget's name, its level and the price.
class UiCanvas_GadgetPopup : public GadgetDialog {
public:
  void init(const PanelArgs& args, const LinkedLoads& linkedLoads) override {
    GadgetDialog::init(args, linkedLoads);
    const auto from = panelArg<std::int32_t>(args, 3);
    upgrade->setText(Tools::StringFormat(upgrade->text(), {Loc::translated(panelArg<std::string>(args, 2))}));
    level->setText(Tools::StringFormat(level->text(), {std::to_string(from), std::to_string(from + 1)}));
    cost->setText(NumberText::grouped(panelArg<std::int32_t>(args, 4)));
    if (Teacher::IsUpgradeGadgetTutorial())
      Teacher::PointAt(upgradeButton, Quennet::Input::ID::Button_GadgetUpgrade, TutorialType::UpgradeGadget, 2);
  }

  FIELDS(upgrade, level, cost, upgradeButton)

private:
  engine::Ref<engine::Label> upgrade, level, cost;
  engine::Ref<engine::RectTransform> upgradeButton;
};

COMPONENT(GadgetDialog, GUIPanel);
COMPONENT(UiCanvas_GadgetNotEnough, GadgetDialog);
COMPONENT(UiCanvas_GadgetPopup, GadgetDialog);
