/*
 * Checks a request once per frame, so waiting does not block, and then calls back once.
 */
#include "game/util/InternetCheck.hpp"

#include "engine/net/HeadRequest.hpp"

engine::Routine Tools::CheckInternetConnection(std::function<void(bool)> callback, std::string url) {
  const engine::HeadRequest request(url, 5000);
  while (!request.status()) co_await engine::nextFrame;
  callback(request.status() == 200);
}
