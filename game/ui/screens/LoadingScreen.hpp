#pragma once

#include "game/framework/flow/LoadingScreenBase.hpp"

class LoadingScreen : public LoadingScreenBase {
public:
  static inline engine::Ref<LoadingScreen> instance;

  // The next fades back from black don't happen.
  void AddLerpScreenDarkenToTransparentSkips(std::int32_t count);

  void LerpScreenDarkenBlackToTransparent(float seconds, bool hideWhenDone) override;

protected:
  void Setup() override;
  void GetLongTransparentLoadingScreenDebug(std::string& text) const override;

private:
  std::int32_t skipLerpScreenDarkenToTransparentCount = 0;
};
