#include "engine/base/Registration.hpp"
#include "engine/ui/Image.hpp"
#include "game/meta/screens/home/NavigationBar.hpp"
#include "game/ui/screens/GUIPanelBase.hpp"

// Tells the player that a training bag can be neither opened nor started now. The argument is the picture of the bag.
class UiCanvas_TrainingBagNotReady : public GUIPanel {
public:
  void init(const PanelArgs& args, const LinkedLoads&) override {
    bag->setSprite(panelArg<engine::Asset<engine::Sprite>>(args, 0));
    NavigationBar::CacheVisible();
    NavigationBar::SetVisible(false);
  }

  void closing() override { NavigationBar::SetVisibleWithCache(); }

  FIELDS(bag)

private:
  engine::Ref<engine::Image> bag;
};

COMPONENT(UiCanvas_TrainingBagNotReady, GUIPanel);
