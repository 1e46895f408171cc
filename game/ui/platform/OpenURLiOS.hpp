#pragma once

#include "engine/scene/Behaviour.hpp"

#include <functional>
#include <string>

namespace engine {
class RectTransform;
}

// The frame for a web page inside the game. No supported platform can show one, so the frame closes as soon as a page
// is requested.
class OpenURLiOS : public engine::Behaviour {
public:
  static inline std::function<void(std::int32_t)> onCloseWebView;

  void SetPageToLoad(std::string url) { pageToLoad = std::move(url); }
  void OpenURL(std::string_view /*url*/) { CloseWebViewTapped(); }
  void CloseWebView(std::function<void(std::int32_t)> callback);
  void CloseWebViewTapped();
  bool IsLoadingPage() const { return false; }
  static void ResizeToSafeArea(engine::Ref<engine::RectTransform> panel, bool onlyMaxY = true);

  void onStart() override;
  void onFrame() override;

  FIELDS(WebViewCanvas, WebView, TopRect, LoadingImage)

private:
  engine::Ref<engine::RectTransform> WebViewCanvas, WebView, TopRect;
  engine::Ref<engine::SceneObject> LoadingImage;

  std::string pageToLoad, pageLoadedOrLoading;
  float webViewOriginalHeight = 0;
};
