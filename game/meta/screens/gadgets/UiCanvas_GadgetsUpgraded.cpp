/*
 * Packs the state of a gadget into a flat list of arguments and unpacks it again for a screen that
 * compares the boosts before and after an upgrade. GetArgs reads the saved progress, so it has to
 * run after the level was raised. When the screen closes, it calls show on the choice before a
 * race, if there is one, so that a tutorial can point at the next control.
 */
#include "game/meta/screens/gadgets/UiCanvas_GadgetsUpgraded.hpp"

#include "engine/base/Registration.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"
#include "game/meta/screens/gadgets/GadgetStanding.hpp"
#include "game/meta/tables/SpriteCatalogues.hpp"
#include "game/presentation/audio/AudioSystem.hpp"
#include "game/ui/cells/BoostRows.hpp"
#include "game/ui/screens/GUIPanels.hpp"
#include "game/ui/text/Loc.hpp"
#include "game/util/text/ValueText.hpp"

COMPONENT(UiCanvas_GadgetsUpgraded, GUIPanel);

PanelArgs UiCanvas_GadgetsUpgraded::GetArgs(const std::string& gadgetId) {
  const GadgetStanding standing = GadgetStanding::GetValues(gadgetId);
  PanelArgs args{standing.gadget.itemName, GadgetLevelUpCostConfig::LevelFormat(standing.progress.level), gadgetId};
  for (const GadgetStanding::Boost& boost : {standing.RunBoost(), standing.ClimbBoost(), standing.WallRunBoost()})
    args.insert(args.end(), {boost.isGiven, toText(boost.before), toText(boost.now)});
  return args;
}

void UiCanvas_GadgetsUpgraded::init(const PanelArgs& args, const LinkedLoads&) {
  nameText->setText(Loc::translated(panelArg<std::string>(args, 0)));
  levelText->setText(panelArg<std::string>(args, 1));
  gadgetImage->setSprite(gadgetSpritesAsset->Get(panelArg<std::string>(args, 2)).sprite);
  // Three arguments follow for each boost, so climbing starts at 6 and wall running at 9; the
  // order must match GetArgs.
  std::size_t next = 3;
  for (const auto row : {run, climb, wallrun}) {
    row->SetActive(panelArg<bool>(args, next++));
    row->SetOld(panelArg<std::string>(args, next++) + "%");
    row->SetNew(panelArg<std::string>(args, next++) + "%");
  }
  AudioSystem::instance->playEffectClip(AudioEffectClips::SFX_Gadget_Upgrade, false);
}

void UiCanvas_GadgetsUpgraded::closing() {
  if (const auto choice = GUIPanels::instance->GetInstance(GUIPANEL::UiCanvas_GadgetSelect)) choice->show();
}
