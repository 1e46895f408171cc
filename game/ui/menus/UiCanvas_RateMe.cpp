/*
 * Reports to analytics that the rating popup was opened and which answer was given. Yes also sets
 * a flag in the user data and opens the store address from the settings; both answers close the
 * panel.
 */
#include "engine/base/Registration.hpp"
#include "game/framework/config/Settings.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/persistence/save/UserDataBase.hpp"
#include "game/services/analytics/Analytics.hpp"
#include "game/ui/screens/GUIPanelBase.hpp"

// Asks whether the player likes the game. If he does, the store opens.
class UiCanvas_RateMe : public GUIPanel {
public:
  void init(const PanelArgs&, const LinkedLoads&) override { report(Analytics::RATEME_RESULT::open); }

  // The flag records the click alone. Whether the player then rates in the store is not known
  // here.
  void RateMeYesClicked() {
    MainBase::UserDataInstance()->setIntFlag(IntValueFlag::RateMeYesClicked, true);
    Main::OpenURL(Settings::instance->generalAssetsSettings->androidStoreUrl, true);
    Close();
    report(Analytics::RATEME_RESULT::rate);
  }

  void RateMeNoClicked() {
    Close();
    report(Analytics::RATEME_RESULT::close);
  }

private:
  static void report(Analytics::RATEME_RESULT result) { Analytics::Instance->RatemePopup(result); }
};

COMPONENT(UiCanvas_RateMe, GUIPanel);
OPERATION(UiCanvas_RateMe, RateMeYesClicked);
OPERATION(UiCanvas_RateMe, RateMeNoClicked);
