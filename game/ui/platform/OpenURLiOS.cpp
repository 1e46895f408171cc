/*
 * Ends the frame by destroying its own object, whichever way the request comes in. onFrame notices
 * that the wanted page differs from the loaded one and calls OpenURL, which leads to
 * CloseWebViewTapped, as CloseWebView does.
 */
#include "game/ui/platform/OpenURLiOS.hpp"

#include "engine/base/Registration.hpp"
#include "engine/ui/RectTransform.hpp"
#include "game/util/scene/SceneTools.hpp"

COMPONENT(OpenURLiOS, engine::Behaviour);
OPERATION(OpenURLiOS, CloseWebViewTapped);

void OpenURLiOS::onStart() {
  if (!WebView) return;
  webViewOriginalHeight = WebView->height();
  ResizeToSafeArea(WebView);
}

void OpenURLiOS::onFrame() {
  if (pageToLoad != pageLoadedOrLoading) OpenURL(pageToLoad);
  if (LoadingImage) LoadingImage->setActive(false);
}

void OpenURLiOS::CloseWebView(std::function<void(std::int32_t)> callback) {
  // The callback is static, so it outlives the object that the next call destroys.
  onCloseWebView = std::move(callback);
  CloseWebViewTapped();
}

void OpenURLiOS::CloseWebViewTapped() { engine::destroy(&object()); }

void OpenURLiOS::ResizeToSafeArea(engine::Ref<engine::RectTransform> panel, bool onlyMaxY) {
  Tools::HandleSafeAreaForPanel(panel, onlyMaxY);
}
