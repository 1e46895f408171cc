#include "engine/base/Registration.hpp"
#include "game/meta/screens/home/NavigationBar.hpp"
#include "game/ui/screens/GUIPanelBase.hpp"

// Tells the player that a training bag can be neither opened nor started now.
class UiCanvas_TrainingBagNotReady : public GUIPanel {
public:
  void init(const PanelArgs&, const LinkedLoads&) override {
    NavigationBar::CacheVisible();
    NavigationBar::SetVisible(false);
  }

  void closing() override { NavigationBar::SetVisibleWithCache(); }
};

COMPONENT(UiCanvas_TrainingBagNotReady, GUIPanel);
