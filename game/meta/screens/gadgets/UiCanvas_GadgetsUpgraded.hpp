#pragma once

#include "engine/content/Asset.hpp"
#include "game/ui/screens/GUIPanelBase.hpp"

class GadgetSpritesAsset;
class UiContent_BoostUpgraded;
namespace engine {
class Image;
class Label;
}  // namespace engine

// Shows the result of an upgrade: the new level, and each boost before and after.
class UiCanvas_GadgetsUpgraded : public GUIPanel {
public:
  // Returns the arguments for a gadget that was just upgraded: name, level and id; then for running, climbing and wall
  // running whether there is a boost, the old boost and the new one.
  static PanelArgs GetArgs(const std::string& gadgetId);

  void init(const PanelArgs& args, const LinkedLoads&) override;
  void closing() override;

  FIELDS(gadgetSpritesAsset, nameText, levelText, run, climb, wallrun, gadgetImage)

private:
  engine::Asset<GadgetSpritesAsset> gadgetSpritesAsset;
  engine::Ref<engine::Label> nameText, levelText;
  engine::Ref<UiContent_BoostUpgraded> run, climb, wallrun;
  engine::Ref<engine::Image> gadgetImage;
};
