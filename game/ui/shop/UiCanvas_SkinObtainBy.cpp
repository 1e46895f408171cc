#include "engine/base/Registration.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"
#include "game/meta/tables/SkinsAsset.hpp"
#include "game/ui/screens/GUIPanelBase.hpp"
#include "game/ui/text/Loc.hpp"

// Tells how to get a locked skin. Its arguments are the skin's name, its portrait, an ObtainBy and a text about it.
class UiCanvas_SkinObtainBy : public GUIPanel {
public:
  void init(const PanelArgs& args, const LinkedLoads&) override {
    skinName->setText(Loc::translated(panelArg<std::string>(args, 0)));
    skinImage->setSprite(panelArg<engine::Asset<engine::Sprite>>(args, 1));
    toShopButton->setActive(panelArg<ObtainBy>(args, 2) == ObtainBy::Shop);
    toVictoryRoadButton->setActive(panelArg<ObtainBy>(args, 2) == ObtainBy::VictoryRoad);
    skinInfo->setText(Loc::translated(panelArg<std::string>(args, 3)));
  }

  FIELDS(skinName, skinInfo, skinImage, toShopButton, toVictoryRoadButton)

private:
  engine::Ref<engine::Label> skinName, skinInfo;
  engine::Ref<engine::Image> skinImage;
  engine::Ref<engine::SceneObject> toShopButton, toVictoryRoadButton;
};

COMPONENT(UiCanvas_SkinObtainBy, GUIPanel);
