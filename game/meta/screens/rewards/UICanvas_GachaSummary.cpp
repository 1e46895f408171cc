/*
 * Lays out the rewards of a chest as a grid of cells that pop in one after another. init copies
 * the arguments into p.r and empties the grid; show starts addCells, which creates and fills one
 * cell per reward. Here p serves mainly to carry the list: its position and panel type keep their
 * defaults, and closing calls Terminate, which needs neither.
 */
#include "engine/base/Registration.hpp"
#include "engine/scene/Transform.hpp"
#include "engine/time/Routine.hpp"
#include "engine/time/Tween.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"
#include "game/meta/rewards/StatsTokenConfigAsset.hpp"
#include "game/meta/screens/gadgets/UiContent_GadgetCell.hpp"
#include "game/meta/screens/rewards/RewardGetGUIPanelHelper.hpp"
#include "game/meta/tables/SpriteCatalogues.hpp"
#include "game/presentation/audio/AudioSystem.hpp"
#include "game/util/scene/SceneTools.hpp"
#include "game/util/text/NumberText.hpp"

// Shows all rewards of a chest, which are its arguments. Closing this screen ends the chain of rewards.
class UICanvas_GachaSummary : public GUIPanel {
public:
  void init(const PanelArgs& args, const LinkedLoads&) override {
    // Expects each argument to be a single Reward, the form in which TryNextItem passes them.
    for (std::size_t i = 0; i < args.size(); ++i) p.r.push_back(panelArg<Reward>(args, i));
    Tools::DestroyChildren(gridParent);
  }

  void show() override { startRoutine(addCells()); }
  void closing() override { p.Terminate(); }

  // clang-format off
  FIELDS(intervalInSesconds, tweenDuration, overshoot, gadgetSpritesAsset, currencySpritesAsset, statSpriteAsset,
      frameSpriteAsset, statsTokenConfigAsset, gridParent, cellTemplate)
  // clang-format on

private:
  engine::Routine addCells() {
    // itemID belongs to the screen, not to the routine, so a second show goes on from there and
    // adds no reward twice. With the default timings 5 cells start between 0 and 0.6 seconds, and
    // neighbours overlap while growing, as 0.3 exceeds 0.15.
    while (itemID < p.r.size()) {
      const auto cell = engine::instantiate(cellTemplate, gridParent)->getComponent<UiContent_GadgetCellSummary>();
      fill(*cell, p.r[itemID++]);
      // Shrunk before the tween starts, so that the cell grows from nothing to full size.
      cell->transform().setLocalScale({});
      engine::scaleTo(&cell->transform(),
          engine::Vector3::one,
          tweenDuration,
          {.ease = engine::Ease::OutBack, .overshoot = overshoot});
      AudioSystem::instance->playEffectClip(AudioEffectClips::SFX_Pop_01, false);
      co_await engine::seconds(intervalInSesconds);
    }
  }

  void fill(UiContent_GadgetCellSummary& cell, const Reward& reward) const {
    cell.text->setText("x" + NumberText::grouped(reward.amount));
    if (reward.gadget && !reward.gadget->empty()) {
      cell.Show(gadgetSpritesAsset->Get(*reward.gadget).sprite, frameSpriteAsset->Get(reward.rarity).sprite);
    } else if (!reward.currency.empty()) {
      // Currencies take the legendary frame whatever the rarity of the reward.
      cell.Show(currencySpritesAsset->Get(reward.currency).sprite, frameSpriteAsset->Get(Rarity::Legendary).sprite);
    } else if (reward.stat != StatType::NONE) {
      cell.Show(statSpriteAsset->Get(reward.stat).sprite, frameSpriteAsset->Get(reward.rarity).tokenFrame);
      cell.icon->transform().setLocalScale(engine::Vector3::one * 0.65f);  // a round frame leaves less room
      // Replaces the "x" text set above: the number comes from the table entry for the rarity, not
      // from reward.amount.
      cell.text->setText("+" + NumberText::grouped(statsTokenConfigAsset->Get(reward.rarity).amount));
    } else {
      // Reached by a reward with no gadget, currency or stat, such as a skin alone; its amount
      // still shows.
      cell.Show({}, {});
    }
  }

  float intervalInSesconds = 0.15f, tweenDuration = 0.3f, overshoot = 1.70158f;
  engine::Asset<GadgetSpritesAsset> gadgetSpritesAsset;
  engine::Asset<CurrencySpritesAsset> currencySpritesAsset;
  engine::Asset<StatSpriteAsset> statSpriteAsset;
  engine::Asset<FrameSpriteAsset> frameSpriteAsset;
  engine::Asset<StatsTokenConfigAsset> statsTokenConfigAsset;
  engine::Ref<engine::Transform> gridParent;
  engine::Ref<engine::SceneObject> cellTemplate;

  RewardGetGUIPanelHelper p;
  std::size_t itemID = 0;  // index of the next reward that gets a cell
};

COMPONENT(UICanvas_GachaSummary, GUIPanel);
