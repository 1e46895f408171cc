#pragma once

#include "engine/base/Enum.hpp"
#include "engine/content/Asset.hpp"
#include "engine/time/Routine.hpp"
#include "engine/ui/Signal.hpp"

#include <cstdint>
#include <string_view>

namespace engine {
class Template;
}

namespace YModules::UserConsent {

class AAdvertisingIdentifier;
class UserConsentSettings;

ENUM(EConsent, std::int32_t, DENY, ACCEPT, CANCEL)

// One kind of consent, stored in the preferences, with a popup that asks for it. This game asks with its AgeGate.
class AConsentArea {
public:
  virtual ~AConsentArea() = default;

  bool consent() const;
  void setConsent(bool given);
  void ResetConsent() { setConsent(defaultConsent); }

  // Both routines end when the popup is closed. Any answer but CANCEL is stored. `result` must outlive the routine.
  engine::Routine ShowPopupWithResult(EConsent& result);
  virtual engine::Routine ShowPopupAsync() = 0;
  engine::Signal<> onOpen, onClose;

protected:
  using Popup = engine::Asset<engine::Template> UserConsentSettings::*;
  AConsentArea(std::string_view name, std::string_view key, bool byDefault, Popup popup)
      : logName(name),
        playerPrefsKey(key),
        defaultConsent(byDefault),
        m_popup(popup) {}

private:
  std::string_view logName, playerPrefsKey;
  bool defaultConsent;
  Popup m_popup;
};

class LegalTerms : public AConsentArea {
public:
  LegalTerms();
  // Shows the popup only if the terms are not accepted yet.
  engine::Routine ShowPopupAsync() override;
};

class PersonalizedAds : public AConsentArea {
public:
  PersonalizedAds();
  // Also reports the question and the answer to analytics.
  engine::Routine ShowPopupAsync() override;
};

struct UserConsentModule {
  static LegalTerms& legalTerms();
  static PersonalizedAds& personalizedAds();
  static AAdvertisingIdentifier& advertisingIdentifier();

  // What outside services are told: true if the player accepted at the age gate and `personalizedAds` is not denied.
  static bool playerConsents();
};

}  // namespace YModules::UserConsent

using YModules::UserConsent::UserConsentModule;
