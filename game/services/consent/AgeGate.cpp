/*
 * Runs the consent screen from the first view to the stored answer. `Show` picks the view. Moving
 * the slider sets `setAge`, and `PlayClicked` either ends the screen through `close` for a young
 * player or goes on to the question about adverts, whose buttons also end in `close`. `viewType`
 * must match the visible view, because `close` chooses the event to report by it and
 * `onPointerClick` the label to search. `Show` also changes the drag threshold of the shared event
 * system, which `onDestroy` puts back.
 */
#include "game/services/consent/AgeGate.hpp"

#include "engine/base/Registration.hpp"
#include "engine/base/Utf8.hpp"
#include "engine/graphics/Font.hpp"
#include "engine/graphics/Material.hpp"
#include "engine/ui/Canvas.hpp"
#include "engine/ui/Controls.hpp"
#include "engine/ui/EventSystem.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Layout.hpp"
#include "game/framework/config/Settings.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/persistence/save/DataHandlerBase.hpp"
#include "game/persistence/save/UserDataBase.hpp"
#include "game/services/analytics/Analytics.hpp"
#include "game/services/analytics/EventData.hpp"
#include "game/ui/events/EventHandlerBase.hpp"
#include "game/ui/text/Loc.hpp"
#include "game/ui/text/TextIds.hpp"
#include "game/util/Tools.hpp"
#include "game/util/scene/SceneTools.hpp"

COMPONENT(AgeGate, engine::Behaviour);
OPERATION(AgeGate, PlayClicked);
OPERATION(AgeGate, AcceptClicked);
OPERATION(AgeGate, DenyClicked);

namespace {

constexpr std::int32_t adultAge = 16;  // years; from this age on, players decide about their own data
constexpr std::string_view ageQuestion = "age_gate";
constexpr std::string_view adsQuestion = "personalized_ads";

// Builds the markup in which `linkAt` later finds `address` when the player taps the underlined
// text.
std::string link(const std::string& address, Loc::ID label) {
  return "<link=" + address + "><u>" + Loc::getString(label) + "</u></link>";
}

const GeneralAssetsSettings& addresses() { return *Settings::instance->generalAssetsSettings; }

// A label without a font of its own is judged by the standard font.
const std::vector<engine::Asset<engine::Font>>& facesOf(const engine::Label& label) {
  return (label.font() ? label.font() : engine::Label::standardFont())->fallbacks;
}

// Skips spaces and control characters. A font without fallbacks passes, and the check for an empty
// list also protects the call of `front()`.
bool firstFaceHasAll(const engine::Label& label) {
  for (std::string_view text = label.text(); !text.empty() && !facesOf(label).empty();)
    if (const char32_t next = engine::takeCharacter(text); next > ' ' && !facesOf(label).front()->hasCharacter(next))
      return false;
  return true;
}

}  // namespace

void AgeGate::onCreate() {
  ResizeToSafeArea(*ResizableContent);
  ageSlider->changed.listen(this, [this](float value) { AgeSliderValueChanged(value); });
}

void AgeGate::ResizeToSafeArea(engine::RectTransform& content) {
  constexpr float widestPhone = 0.563f;
  if (const auto fitter = content.getComponent<engine::AspectRatioFitter>()) {
    using enum engine::AspectRatioFitter::Mode;
    // For example, 1080 by 1920 gives a limit of 1080.96, so the width controls the size. 1536 by
    // 2048 gives a limit of about 1153, so the height does.
    const bool wide = content.width() > widestPhone * content.height();
    getComponent<engine::Canvas>()->setMatch(wide ? 1 : 0);  // scales the content with the side that controls its size
    // Clears the offsets along the controlling side and keeps those along the side that the fitter
    // derives: on a wide screen, y is cleared and x is kept.
    const engine::Vector2 kept = wide ? engine::Vector2(1, 0) : engine::Vector2(0, 1);
    content.setOffsetMin(content.offsetMin() * kept);
    content.setOffsetMax(content.offsetMax() * kept);
    fitter->setMode(wide ? HeightControlsWidth : WidthControlsHeight);
  }
  Tools::HandleSafeAreaForPanel(&content, true);
}

void AgeGate::onDestroy() {
  if (MainBase::DummyEventSystemInstance) MainBase::DummyEventSystemInstance->setDragThreshold(origDragThreshold);
}

void AgeGate::Show(ViewType view) {
  viewType = view;
  AgeGateView->object().setActive(view == ViewType::Age);
  if (view == ViewType::UserData) showUserData();
  ageReasoningText->setText(getAgeReasoningTextWithLinks());
  // `checkFont` changes the labels of both views, so `PlayClicked` can move on to the second view
  // without another check.
  checkFont(view == ViewType::UserData ? *monitorText : *bubbleText);
  // A small threshold lets the slider follow the finger at once.
  origDragThreshold = MainBase::DummyEventSystemInstance->dragThreshold();
  MainBase::DummyEventSystemInstance->setDragThreshold(1);
}

std::string AgeGate::getAgeReasoningTextWithLinks() {
  // The order of the links matters: the translated text gets the terms as its first argument and
  // the privacy policy as its second.
  return Tools::StringFormat(Loc::getString(Loc::ID::txt_age_gate_txt),
      {link(addresses().ToSLink, Loc::ID::txt_tos), link(addresses().PrivacyPolicyLink, Loc::ID::txt_privacy_policy)});
}

std::string AgeGate::getUserDataReasoningTextWithLinks() {
  return Tools::StringFormat(
      Loc::getString(Loc::ID::txt_user_data_txt), {link(addresses().PrivacyPolicyLink, Loc::ID::txt_privacy_policy)});
}

// If the first font lacks a character, uses the fallback font for the whole text. Otherwise the label would mix both
// fonts within a word.
void AgeGate::checkFont(const engine::Label& label) {
  if (firstFaceHasAll(label)) return;
  for (const engine::Ref<engine::Label> reasoning : {ageReasoningText, userDataReasoningText, denyText}) {
    // The fallback font is the second entry of the list. With a single entry the font stays and
    // only the material changes.
    if (facesOf(*reasoning).size() > 1) reasoning->setFont(facesOf(*reasoning)[1]);
    reasoning->setMaterial(FontFallBackMat);
  }
}

void AgeGate::showUserData() {
  // Its buttons lie where the previous button was. A second tap there is no answer.
  EventHandlerBase::_instance->inputPressDelay = 0.3f;
  userDataReasoningText->setText(getUserDataReasoningTextWithLinks());
  UserDataView->object().setActive(true);
}

void AgeGate::AgeSliderValueChanged(float value) {
  // `setAge` is still 0 at the first move, which is when the button gets its green sprite.
  if (setAge == 0) PlayButton->setSprite(GreenButtonSprite);
  // Cuts off the fraction, so 15.9 counts as 15. A value from 0 to below 1 gives 0, which
  // `PlayClicked` treats as no answer.
  setAge = static_cast<std::int32_t>(value);
  // The plus sign stands for "or older": with a maximum of 80, the right end shows "80+".
  ageText->setText(std::to_string(setAge) + (value >= ageSlider->max() ? "+" : ""));
}

// --- the answers

void AgeGate::PlayClicked() {
  if (setAge == 0) return;
  // Stored before the branch, so the age is kept whichever way the screen goes on.
  MainBase::UserDataInstance()->setInt(IntValues::UserAge, setAge);
  // At 15, `viewType` is still `Age`, so `close` reports the age question with -1 in place of the
  // age. At 16, the question about adverts follows.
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

// Stores one answer for both adverts and analytics. The flags must be set before the save, which
// would otherwise write the old answer, and before `ConsentStatusChanged`, which announces the new
// one. `UserConsentModule::playerConsents` reads the flag for adverts.
void AgeGate::close(bool consent) {
  UserDataBase& userData = *MainBase::UserDataInstance();
  userData.setIntFlag(IntValueFlag::ConsentGiven_PersonalizedAds, consent);
  userData.setIntFlag(IntValueFlag::ConsentGiven_Analytics, consent);
  // Saves a changed answer at once, as the program may be killed. The first answer is saved when the session opens.
  if (DataHandlerBase& data = *DataHandlerBase::_instance; data._sessionOpenOnce)
    data.savePlayerData({.sendToServer = true});
  Settings::instance->ConsentStatusChanged();
  // Accepting belongs to the view about adverts, so `consent` with another `viewType` is logged as
  // an error. Even then the answer is stored and the screen closes.
  if (viewType == ViewType::UserData)
    Analytics::Instance->PopupPressed(adsQuestion, consent ? "accepted" : "deny");
  else if (consent)
    Log::WriteError("Unexpected viewType " + Tools::numberAndName(viewType));
  else if (viewType == ViewType::Age)
    Analytics::Instance->PopupPressed(ageQuestion, "accepted", {{"age", -1}});
  else
    Log::WriteError("Unhandled viewType " + Tools::numberAndName(viewType));
  Main::instance->CloseConsentScreen();
}

// --- the links

void AgeGate::onPointerClick(engine::PointerEvent& event) {
  const bool askingAge = viewType == ViewType::Age;
  if (!askingAge && viewType != ViewType::UserData) return;
  engine::Label& reasoning = *(askingAge ? ageReasoningText : userDataReasoningText);
  const std::string address = reasoning.linkAt(event.position);
  // A tap beside the links gives no address and does nothing.
  if (address.empty()) return;
  // The reported event depends on parts of the configured address: "/privacy" counts in either
  // view, "/terms" in the age view. Other addresses are logged as an error but still open.
  if (address.find("/privacy") != std::string::npos)
    Analytics::Instance->PopupPressed(ageQuestion, "read_privacy_policy");
  else if (askingAge && address.find("/terms") != std::string::npos)
    Analytics::Instance->PopupPressed(ageQuestion, "read_terms_of_service");
  else
    Log::WriteError("Unexpected link '" + address + "' index " + std::to_string(reasoning.linkIndexAt(event.position)));
  Main::OpenURL(address, true);
}
