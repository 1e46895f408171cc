/*
 * A loading screen that can leave out a requested number of fades, reachable through a static
 * reference that Setup sets.
 */
#pragma once

#include "game/framework/flow/LoadingScreenBase.hpp"

class LoadingScreen : public LoadingScreenBase {
public:
  static inline engine::Ref<LoadingScreen> instance;

  // Skips the next `count` fades from black to the scene.
  void AddLerpScreenDarkenToTransparentSkips(std::int32_t count);

  void LerpScreenDarkenBlackToTransparent(float seconds, bool hideWhenDone) override;

protected:
  void Setup() override;
  void GetLongTransparentLoadingScreenDebug(std::string& text) const override;

private:
  // Requests add up here, and a skipped fade takes one off.
  std::int32_t skipLerpScreenDarkenToTransparentCount = 0;
};
