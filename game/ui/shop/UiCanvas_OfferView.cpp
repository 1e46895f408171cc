/*
 * Shows a shop offer in a layout that is loaded in the background, and the time left if the offer
 * is limited. init checks its arguments, keeps the offer and starts loadLayout, which passes the
 * offer to the layout once the template has arrived. On closing, the screen below is told, the
 * background is removed, the closing is reported and the loading routine is stopped.
 */
#include "game/ui/shop/UiCanvas_OfferView.hpp"

#include "engine/base/Registration.hpp"
#include "engine/time/Routine.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"
#include "game/framework/config/Settings.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/framework/resources/ResLoadBase.hpp"
#include "game/persistence/save/UserDataBase.hpp"
#include "game/services/analytics/Analytics.hpp"
#include "game/ui/menus/UiCanvas_Home.hpp"
#include "game/ui/race/UiCanvas_ContinueRun.hpp"
#include "game/ui/screens/GUIPanels.hpp"
#include "game/ui/shop/OfferLayout.hpp"
#include "game/util/Tools.hpp"
#include "game/util/time/Stamps.hpp"

COMPONENT(UiCanvas_OfferView, GUIPanel);
OPERATION(UiCanvas_OfferView, PrivacyPolicyClicked);
OPERATION(UiCanvas_OfferView, TermsOfServiceClicked);

void UiCanvas_OfferView::init(const PanelArgs& args, const LinkedLoads&) {
  if (args.size() != 3) {
    Log::WriteError("Invalid arguments for Offer panel. Closing. null " +
                    (args.empty() ? "True len -1" : "False len " + std::to_string(args.size())));
    return Close();
  }
  // Kept in the screen because loadLayout and closing need it in later frames.
  shopItem = panelArg<GeneralConfigsAsset::ShopItem>(args, 0);
  triggered = panelArg<bool>(args, 1);
  fromPanel = panelArg<GUIPANEL>(args, 2);
  if (shopItem.IsEmpty()) {
    Log::WriteError("Empty offer. Closing.");
    return Close();
  }
  showTimeLeft();
  layoutLoaderHandle = startRoutine(loadLayout());
}

void UiCanvas_OfferView::showTimeLeft() {
  constexpr std::int32_t AvailableForHours = 3;
  // A time is shown only for this kind of availability, and only if the offer names the save value
  // that holds its start.
  if (shopItem.availability != AvailableForHours || shopItem.availabilityHoursSaveValue == IntValues{}) return;
  const std::int32_t start = MainBase::UserDataInstance()->getInt(shopItem.availabilityHoursSaveValue);
  // The end is the start plus the offer's hours. An offer of 3 hours that started 3600 seconds ago
  // has 10800 - 3600 = 7200 seconds left.
  const std::int32_t left =
      Stamps::secondsBetween(Tools::getSecondsSinceEpochNow(), Stamps::hoursAfter(start, shopItem.availabilityInHours));
  // After the end, the timer is not activated, but the offer itself is still shown.
  if (left <= 0) return;
  OfferTimerText->setText(Tools::ReturnTimeInHoursMinutesSecondsFormat(left));
  OfferTimerRect->setActive(true);
}

engine::Routine UiCanvas_OfferView::loadLayout() {
  // The template is found by the name of the layout type, so a new type needs a template of the
  // same name in this folder.
  const AsyncLoadPtr load = ResLoadBase::LoadBundleAssetAsync<engine::Transform>(
      "Templates/Menu/Templates/Offers/" + engine::nameOf(shopItem.layoutType), ResLoadBase::TemplateExtension);
  // Frames pass here, and the screen may start to close in the meantime.
  co_await loaded(load);
  // A failed load is only logged: the screen stays open without a layout.
  if (const engine::Ref<engine::Transform> layout = load->transform())
    engine::instantiate(&layout->object(), offerLayoutHolder)->getComponent<OfferLayout>()->SetupLayout(shopItem);
  else
    Log::WriteError("Failed to load offerLayout");
}

void UiCanvas_OfferView::closing() {
  tellScreenBelow();
  GUIPanels::instance->DestroyBackground();
  Analytics::Instance->OfferPopupPressed("close", shownOffer(), 0);
  // Keeps a load that is still running from adding a layout to a screen that is closing.
  layoutLoaderHandle.kill();
}

void UiCanvas_OfferView::tellScreenBelow() const {
  using enum GeneralConfigsAsset::IAPPlacement;
  const auto placement = shopItem.runtimePlacement;
  // Home goes on with its start-up rewards only after an offer with this placement; closing other
  // offers does not trigger them.
  if (const auto home = GUIPanels::instance->GetInstance<UiCanvas_Home>(); home && placement == GameStart_Autom)
    home->CheckStartUpRewards();
  const auto continueRun = GUIPanels::instance->GetInstance<UiCanvas_ContinueRun>();
  // Both placements tell the continue screen that the offer has closed, but only ContinueRun_Autom
  // also enables its panel again.
  if (!continueRun || (placement != ContinueRun_Autom && placement != ContinueWithAd_Autom)) return;
  continueRun->PopupClosed(GUIPANEL::UiCanvas_OfferView, PopupType::None);
  if (placement == ContinueRun_Autom) continueRun->EnablePanel(true);
}

ShownOffer UiCanvas_OfferView::shownOffer() const {
  // Describes the offer only once init has read its arguments, since these fields are filled
  // there.
  return {shopItem.shopID, triggered, fromPanel, shopItem.runtimePlacement};
}

void UiCanvas_OfferView::PrivacyPolicyClicked() {
  Analytics::Instance->PopupPressed("offer", "read_privacy_policy");
  // The address comes from the settings asset, so it can change without a change here.
  Main::OpenURL(Settings::instance->generalAssetsSettings->PrivacyPolicyLink, true);
}

void UiCanvas_OfferView::TermsOfServiceClicked() {
  Analytics::Instance->PopupPressed("offer", "read_terms_of_service");
  Main::OpenURL(Settings::instance->generalAssetsSettings->ToSLink, true);
}
