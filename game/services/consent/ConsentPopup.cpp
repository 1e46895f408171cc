// The game's popups for the consent areas.

#include "engine/base/Registration.hpp"
#include "engine/ui/Controls.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/PointerEvent.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/services/consent/AgeGate.hpp"
#include "game/services/consent/module/AUserConsentPopup.hpp"

namespace {

// Connects the buttons and links of a popup to the base class. A button only records an answer;
// `AConsentArea::ShowPopupWithResult`, which waits for it, then stores it and destroys the popup.
class ConsentPopup : public YModules::UserConsent::AUserConsentPopup {
public:
  void onCreate() override {
    using enum YModules::UserConsent::EConsent;
    // Takes the texts from the age gate, so that both screens use the same wording and links.
    text->setText(legalTerms ? AgeGate::getAgeReasoningTextWithLinks() : AgeGate::getUserDataReasoningTextWithLinks());
    accept->clicked.listen(this, [this] { Close(ACCEPT); });
    deny->clicked.listen(this, [this] { Close(DENY); });
    // Ends the popup but leaves the stored consent as it was.
    cancel->clicked.listen(this, [this] { Close(CANCEL); });
  }

  void onPointerClick(engine::PointerEvent& event) override {
    if (const std::string address = text->linkAt(event.position); !address.empty()) Main::OpenURL(address, true);
  }

  FIELDS(legalTerms, text, accept, deny, cancel)

private:
  bool legalTerms = false;  // true: asks about the legal terms; false: about adverts
  engine::Ref<engine::Label> text;
  engine::Ref<engine::Button> accept, deny, cancel;
};

}  // namespace

COMPONENT(ConsentPopup, YModules::UserConsent::AUserConsentPopup);
