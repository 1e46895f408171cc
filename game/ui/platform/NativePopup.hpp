#pragma once

#include "engine/scene/Behaviour.hpp"

#include <functional>
#include <string>

// A question in a dialog of the operating system. None of the supported platforms has one. Use it on the main thread
// only.
class NativePopup : public engine::Behaviour {
public:
  ENUM_IN_CLASS(Layout, std::int32_t, Default, CustomWithAppIcon)
  ENUM_IN_CLASS(Response, std::int32_t, deny, accepted, INVALID)
  using OnNativePopupClosed = std::function<void(Response)>;

  static inline OnNativePopupClosed onDialogPopupComplete;

  // Always logs an error and returns null. The callback is never called.
  static engine::Ref<NativePopup> Create(Layout layout,
      std::string_view title,
      std::string_view msg,
      std::string_view yesButtonText,
      std::string_view noButtonText,
      OnNativePopupClosed closedCallback);
  // `text` is the answer, "0" or "1". Other answers are logged and ignored.
  void NativePopupClosed(std::string text);
};
