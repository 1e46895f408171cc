#pragma once

#include "engine/scene/Behaviour.hpp"
#include "engine/time/Routine.hpp"
#include "game/services/consent/module/UserConsentModule.hpp"

#include <optional>

namespace YModules::UserConsent {

// On the popup of a consent area, which takes it away once it is closed.
class AUserConsentPopup : public engine::Behaviour {
public:
  // The first answer counts.
  void Close(EConsent given) { answer = answer.value_or(given); }
  // Also ends when the popup is destroyed without an answer.
  engine::Routine WaitUntilClosed() {
    const engine::Ref<AUserConsentPopup> self = this;
    while (self && !self->answer) co_await engine::nextFrame;
  }
  EConsent consent() const { return answer.value_or(EConsent::CANCEL); }

private:
  std::optional<EConsent> answer;
};

}  // namespace YModules::UserConsent
