/*
 * Fills the panel from two properties of the token: its stat selects the name and the icon, its
 * rarity selects the frame and the number of points. The helper is kept after init, because
 * NextItem uses it to go on along the chain.
 */
#include "engine/base/Registration.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"
#include "game/meta/rewards/StatsTokenConfigAsset.hpp"
#include "game/meta/screens/rewards/RewardGetGUIPanelHelper.hpp"
#include "game/meta/tables/SpriteCatalogues.hpp"
#include "game/ui/text/Loc.hpp"
#include "game/ui/text/TextIds.hpp"
#include "game/util/text/NumberText.hpp"

#include <array>

// Shows a token, and the points that it adds to its stat.
class UiCanvas_GetStat : public GUIPanel {
public:
  void init(const PanelArgs& args, const LinkedLoads&) override {
    p = RewardGetGUIPanelHelper::Of(*this, args);
    p.PlaySound();
    p.ChangeBG();
    const Reward token = p.reward();
    // The position in this array is the numeric value of the StatType, so the order has to follow
    // that enum. A value above 3 makes at() throw.
    constexpr std::array names{Loc::ID::loc_none, Loc::ID::txt_run, Loc::ID::txt_climb, Loc::ID::txt_wall_run};
    stat->setText(Loc::getString(names.at(static_cast<std::size_t>(token.stat))));
    // The points come from the table for the rarity, not from the amount in the reward.
    count->setText("+" + NumberText::grouped(statsTokenConfigAsset->Get(token.rarity).amount));
    frame->setSprite(frameSpriteAsset->Get(token.rarity).tokenFrame);
    icon->setSprite(statSpriteAsset->Get(token.stat).sprite);
  }

  void NextItem() { p.TryNextItem(); }

  FIELDS(statSpriteAsset, statsTokenConfigAsset, frameSpriteAsset, stat, count, frame, icon)

private:
  engine::Asset<StatSpriteAsset> statSpriteAsset;
  engine::Asset<StatsTokenConfigAsset> statsTokenConfigAsset;
  engine::Asset<FrameSpriteAsset> frameSpriteAsset;
  engine::Ref<engine::Label> stat, count;
  engine::Ref<engine::Image> frame, icon;

  RewardGetGUIPanelHelper p;
};

COMPONENT(UiCanvas_GetStat, GUIPanel);
OPERATION(UiCanvas_GetStat, NextItem);
