#include "game/services/consent/AgeGate.hpp"

#include "engine/base/Registration.hpp"
#include "engine/ui/Controls.hpp"
#include "engine/ui/EventSystem.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"
#include "game/framework/config/Settings.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/persistence/save/UserDataBase.hpp"
#include "game/services/analytics/Analytics.hpp"
#include "game/ui/text/Loc.hpp"
#include "game/util/Tools.hpp"
#include "game/util/scene/SceneTools.hpp"

COMPONENT(AgeGate, engine::Behaviour);
OPERATION(AgeGate, PlayClicked);
OPERATION(AgeGate, AcceptClicked);
OPERATION(AgeGate, DenyClicked);

namespace {

constexpr std::int32_t adultAge = 16;  // may answer for the own data
constexpr std::string_view ageQuestion = "age_gate";
constexpr std::string_view adsQuestion = "personalized_ads";

std::string link(const std::string& address, Loc::ID label) {
  return "<link=" + address + "><u>" + Loc::getString(label) + "</u></link>";
}

const GeneralAssetsSettings& addresses() { return *Settings::instance->generalAssetsSettings; }

}  // namespace

void AgeGate::onCreate() {
  Tools::HandleSafeAreaForPanel(ResizableContent, true);
  ageSlider->changed.listen(this, [this](float value) { AgeSliderValueChanged(value); });
}

void AgeGate::onDestroy() {
  if (MainBase::DummyEventSystemInstance) MainBase::DummyEventSystemInstance->setDragThreshold(origDragThreshold);
}

void AgeGate::Show(ViewType view) {
  viewType = view;
  AgeGateView->object().setActive(view == ViewType::Age);
  if (view == ViewType::UserData) showUserData();
  ageReasoningText->setText(Tools::StringFormat(Loc::getString(Loc::ID::txt_age_gate_txt),
      {link(addresses().ToSLink, Loc::ID::txt_tos), link(addresses().PrivacyPolicyLink, Loc::ID::txt_privacy_policy)}));
  // The slider follows the finger at once.
  origDragThreshold = MainBase::DummyEventSystemInstance->dragThreshold();
  MainBase::DummyEventSystemInstance->setDragThreshold(1);
}

void AgeGate::showUserData() {
  userDataReasoningText->setText(Tools::StringFormat(
      Loc::getString(Loc::ID::txt_user_data_txt), {link(addresses().PrivacyPolicyLink, Loc::ID::txt_privacy_policy)}));
  UserDataView->object().setActive(true);
}

void AgeGate::AgeSliderValueChanged(float value) {
  if (setAge == 0) PlayButton->setSprite(GreenButtonSprite);
  setAge = static_cast<std::int32_t>(value);
  ageText->setText(std::to_string(setAge) + (value >= ageSlider->max() ? "+" : ""));
}

// --- the answers

void AgeGate::PlayClicked() {
  if (setAge == 0) return;
  MainBase::UserDataInstance()->setInt(IntValues::UserAge, setAge);
  if (setAge < adultAge) {
    DenyClicked();
    return;
  }
  Analytics::Instance->PopupPressed(ageQuestion, "accepted", {{"age", setAge}});
  viewType = ViewType::UserData;
  AgeGateView->object().setActive(false);
  showUserData();
  Analytics::Instance->PopupShown(adsQuestion);
}

void AgeGate::AcceptClicked() { close(true); }
void AgeGate::DenyClicked() { close(false); }

void AgeGate::close(bool consent) {
  UserDataBase& userData = *MainBase::UserDataInstance();
  userData.setIntFlag(IntValueFlag::ConsentGiven_PersonalizedAds, consent);
  userData.setIntFlag(IntValueFlag::ConsentGiven_Analytics, consent);
  Settings::instance->ConsentStatusChanged();
  if (viewType == ViewType::UserData)
    Analytics::Instance->PopupPressed(adsQuestion, consent ? "accepted" : "deny");
  else if (!consent)
    Analytics::Instance->PopupPressed(ageQuestion, "accepted", {{"age", -1}});
  else
    Log::WriteError("Unexpected viewType " + Tools::numberAndName(viewType));
  Main::instance->CloseConsentScreen();
}

// --- the links

void AgeGate::onPointerClick(engine::PointerEvent& event) {
  const bool askingAge = viewType == ViewType::Age;
  const std::string address = (askingAge ? ageReasoningText : userDataReasoningText)->linkAt(event.position);
  if (address.empty()) return;
  if (address.find("/privacy") != std::string::npos)
    Analytics::Instance->PopupPressed(ageQuestion, "read_privacy_policy");
  else if (askingAge && address.find("/terms") != std::string::npos)
    Analytics::Instance->PopupPressed(ageQuestion, "read_terms_of_service");
  else
    Log::WriteError("Unexpected link '" + address + "'");
  Main::OpenURL(address, true);
}
