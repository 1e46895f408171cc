#pragma once

#include "engine/scene/Behaviour.hpp"

#include <functional>
#include <string>

// A question in the system's own dialog. None of our platforms has one. Main thread.
class NativePopup : public engine::Behaviour {
public:
  ENUM_IN_CLASS(Layout, std::int32_t, Default, CustomWithAppIcon)
  ENUM_IN_CLASS(Response, std::int32_t, deny, accepted, INVALID)
  using OnNativePopupClosed = std::function<void(Response)>;

  static inline OnNativePopupClosed onDialogPopupComplete;

  // None, which is logged; the callback is never called.
  static engine::Ref<NativePopup> Create(Layout layout,
      std::string_view title,
      std::string_view msg,
      std::string_view yesButtonText,
      std::string_view noButtonText,
      OnNativePopupClosed closedCallback);
  // The system's answer, "0" or "1"; any other is logged and changes nothing.
  void NativePopupClosed(std::string text);
};
