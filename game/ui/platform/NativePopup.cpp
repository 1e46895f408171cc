/*
 * Handles the answer to a dialog: NativePopupClosed checks the text, destroys the popup's object
 * and hands the response to the stored callback. Create opens nothing.
 */
#include "game/ui/platform/NativePopup.hpp"

#include "engine/base/Registration.hpp"
#include "engine/scene/SceneObject.hpp"
#include "game/framework/core/Log.hpp"
#include "game/util/Tools.hpp"

#include <utility>

COMPONENT(NativePopup, engine::Behaviour);
OPERATION(NativePopup, NativePopupClosed);

engine::Ref<NativePopup> NativePopup::Create(
    Layout, std::string_view, std::string_view, std::string_view, std::string_view, OnNativePopupClosed) {
  Log::WriteError("Platform not supported!");
  return {};
}

void NativePopup::NativePopupClosed(std::string text) {
  const std::optional<std::int32_t> answer = Tools::parseInt(text);
  if (!answer) return Log::WriteError("Int.TryParse failed: " + text);
  if (*answer != 0 && *answer != 1) return Log::WriteError("Invalid response: " + std::to_string(*answer));
  // The callback is static and shared, so it is emptied before the call. It then gets one answer,
  // and may itself store a new callback without losing it.
  const OnNativePopupClosed callback = std::exchange(onDialogPopupComplete, {});
  engine::destroy(&object());
  if (callback) callback(static_cast<Response>(*answer));
}
