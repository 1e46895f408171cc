#pragma once

#include "engine/scene/Behaviour.hpp"
#include "engine/time/Routine.hpp"
#include "game/services/consent/module/UserConsentModule.hpp"

#include <optional>

namespace YModules::UserConsent {

// The base class of a popup that asks for consent. AConsentArea creates the popup, and destroys it once it is closed.
class AUserConsentPopup : public engine::Behaviour {
public:
  // Only the first call counts.
  void Close(EConsent given) { answer = answer.value_or(given); }
  // Also ends if the popup is destroyed without an answer.
  engine::Routine WaitUntilClosed() {
    const engine::Ref<AUserConsentPopup> self = this;
    while (self && !self->answer) co_await engine::nextFrame;
  }
  EConsent consent() const { return answer.value_or(EConsent::CANCEL); }

private:
  std::optional<EConsent> answer;
};

}  // namespace YModules::UserConsent
