#pragma once

#include "engine/content/Asset.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/ui/screens/GUIPanelBase.hpp"

#include <cstdint>
#include <string>

enum class AdPlacement : std::uint8_t;

namespace engine {
class Image;
class Label;
class Material;
class Sprite;
}  // namespace engine

// The end of a free run: a white flash, then buttons for another run and for the menu.
class UiCanvas_GameOver : public GUIPanel {
public:
  // Has an effect only after a free run.
  void RestartRunClicked(const std::string& arg);
  void CloseClicked();
  void DoubleCoinsWithAd_Clicked();
  void DoubleEnergyWithAd_Clicked();

  // A free run earns nothing that could be doubled, so these functions do nothing.
  void RunClicked() {}
  void AdWatched(AdPlacement) {}
  void ForcedAdClosed(AdPlacement) {}

  void init(const PanelArgs& args, const LinkedLoads& linkedLoads) override;
  void show() override;

  // clang-format off
  FIELDS(FlashPanel, PanelActivatedRect, FreeRunRect, FreeRunHeaderText, FreeRunRect_RunBonusCoinsRect,
      FreeRunRect_RunBonusCoinsText, FreeRunRect_DoubleCoinsButton, FreeRunRect_DoubleEnergyButton,
      FreeRunRect_DoubleCoinsButtonAdImage, FreeRunRect_DoubleEnergyButtonAdImage, Grayscale, FreeRunLeaderboardLayout,
      FreeRunEnergyLayout, FreeRunEnergy_StuntScoreRect, FreeRunRect_RestartButton, FreeRunRect_NextMissionButton,
      OrangeButtonSprite)
  // clang-format on

private:
  void setUpDoubleButtons();
  void chooseLayout();
  void watchAd(AdPlacement placement);
  engine::Routine flash();
  engine::Routine fadeFlash(float from, float to, float seconds);

  engine::Ref<engine::Image> FlashPanel;
  engine::Ref<engine::SceneObject> PanelActivatedRect;  // becomes visible during the flash
  engine::Ref<engine::SceneObject> FreeRunRect;
  engine::Ref<engine::Label> FreeRunHeaderText;
  engine::Ref<engine::SceneObject> FreeRunRect_RunBonusCoinsRect;
  engine::Ref<engine::Label> FreeRunRect_RunBonusCoinsText;
  engine::Ref<engine::Image> FreeRunRect_DoubleCoinsButton, FreeRunRect_DoubleEnergyButton;
  engine::Ref<engine::SceneObject> FreeRunRect_DoubleCoinsButtonAdImage, FreeRunRect_DoubleEnergyButtonAdImage;
  engine::Asset<engine::Material> Grayscale;
  engine::Ref<engine::SceneObject> FreeRunLeaderboardLayout, FreeRunEnergyLayout, FreeRunEnergy_StuntScoreRect;
  engine::Ref<engine::Image> FreeRunRect_RestartButton;
  engine::Ref<engine::SceneObject> FreeRunRect_NextMissionButton;
  engine::Asset<engine::Sprite> OrangeButtonSprite;

  PLAYMODE playmode{};
  std::int32_t coinBonusToAdd = 0;
  double clicksLockedUntil = 0;  // in unscaled seconds
};
