#pragma once

#include "engine/scene/Behaviour.hpp"

namespace Quennet::Base {

// How an element of a screen handles touches. The values are bits, which can be combined.
ENUM(InputFlags,
    std::int32_t,
    None,
    OnPointerClickCallEvent = 1,
    OnPointerDownCallEvent = 2,
    AllowClickThroughGraphics = 4,
    InputMovedAlwaysRaycasts = 8,
    InputEndedIsCalledAlways = 16,
    AutomationAllowDuplicateArgs = 32,
    AllowMultipleGraphicsClicks = 64)

class InputFlagsUiElement : public engine::Behaviour {
public:
  InputFlags inputFlags{};
  FIELDS(inputFlags)
};

}  // namespace Quennet::Base

using Quennet::Base::InputFlags;
using Quennet::Base::InputFlagsUiElement;
