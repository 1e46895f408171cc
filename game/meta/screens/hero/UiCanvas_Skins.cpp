/*
 * Builds one cell for each skin style when the panel opens, then lets `Select` outline the
 * equipped one and show its name. Later selections go through the same method, which finds a cell
 * by its position in `cells`. Opening also moves the navigation bar to its skin tab, switches the
 * camera and hides the resource counters; closing undoes the last two.
 */
#include "engine/base/Registration.hpp"
#include "engine/ui/Label.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/meta/screens/home/NavigationBar.hpp"
#include "game/meta/tables/SkinsAsset.hpp"
#include "game/meta/tables/SpriteCatalogues.hpp"
#include "game/presentation/cameras/CameraController.hpp"
#include "game/ui/cells/UiContent_SkinCell.hpp"
#include "game/ui/menus/UIController.hpp"
#include "game/ui/screens/GUIPanelBase.hpp"
#include "game/ui/text/Loc.hpp"

// Shows the hero, and all skins below him. `EventTable.cpp` changes his skin when one is tapped.
class UiCanvas_Skins : public GUIPanel {
public:
  // Marks this skin as the one that the hero wears.
  void Select(SkinID next);

  void init(const PanelArgs& args, const LinkedLoads& linkedLoads) override;
  void closing() override;

  FIELDS(skinsAsset, frames, skinText, contentParent, cellTemplate)

private:
  void addCell(const SkinStyle& style, PlayerProgress::SkinProgress owned);

  engine::Asset<SkinsAsset> skinsAsset;
  engine::Asset<FrameSpriteAsset> frames;
  engine::Ref<engine::Label> skinText;
  engine::Ref<engine::Transform> contentParent;
  engine::Ref<engine::SceneObject> cellTemplate;

  std::vector<engine::Ref<UiContent_SkinCell>> cells;  // by SkinID
};

COMPONENT(UiCanvas_Skins, GUIPanel);
OPERATION(UiCanvas_Skins, Select);

void UiCanvas_Skins::init(const PanelArgs&, const LinkedLoads&) {
  PlayerProgress::SkinValue& skins = PlayerProgressModule::instance()->skinsProgress->value;
  for (const SkinStyle& style : skinsAsset->styles) addCell(style, skins.Get(style.skinID));
  // Must follow the loop, because `Select` walks the finished cells. It also clears the dot of the
  // equipped skin.
  Select(skins.equipped);
  NavigationBar::Change(NavigationBarButtonType::Skin);
  if (CameraController::instance) CameraController::instance->ActivateMenuSkinCamera();
  UIController::instance->HideResources();
}

// Restores the camera and the counters that the other tabs expect.
void UiCanvas_Skins::closing() {
  if (CameraController::instance) CameraController::instance->ActivateMainMenuCamera();
  UIController::instance->ShowResources();
}

void UiCanvas_Skins::addCell(const SkinStyle& style, PlayerProgress::SkinProgress owned) {
  const auto cell = engine::instantiate(cellTemplate, contentParent)->getComponent<UiContent_SkinCell>();
  cell->object().setName(engine::nameOf(style.skinID));
  cell->icon->setSprite(style.sprite);
  cell->background->setSprite(frames->Get(style.rarity).sprite);
  cell->inputListener->SetArg1(std::to_string(engine::toInt(style.skinID)));
  cell->alert->setEnabled(owned.isNewAlert);
  // Level 0 stands for a skin that the player does not own yet.
  if (owned.level > 0)
    cell->AppearAsAvailable();
  else
    cell->AppearAsLocked();
  // The position in `cells` is the position in `styles`. `Select` compares it with the number of a
  // SkinID, so the styles must be listed in ID order, from 0 and without gaps.
  cells.push_back(cell);
}

void UiCanvas_Skins::Select(SkinID next) {
  for (std::int32_t i = 0; i < std::ssize(cells); ++i) {
    const bool isNext = i == engine::toInt(next);
    cells[i]->outline->setEnabled(isNext);
    // Hides the dot in this view. The saved `isNewAlert` is not touched here.
    if (isNext) cells[i]->alert->setEnabled(false);
  }
  skinText->setText(Loc::translated(skinsAsset->GetSkinStyleByIndex(engine::toInt(next)).display));
}
