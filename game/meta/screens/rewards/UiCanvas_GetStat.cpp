#include "engine/base/Registration.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"
#include "game/meta/rewards/StatsTokenConfigAsset.hpp"
#include "game/meta/screens/rewards/RewardGetGUIPanelHelper.hpp"
#include "game/meta/tables/SpriteCatalogues.hpp"
#include "game/ui/text/Loc.hpp"

// Shows a token, and the points that it adds to its stat.
class UiCanvas_GetStat : public GUIPanel {
public:
  void init(const PanelArgs& args, const LinkedLoads&) override {
    p = RewardGetGUIPanelHelper::Of(*this, args);
    p.PlaySound();
    p.ChangeBG();
    const Reward token = p.reward();
    stat->setText(Loc::translatedInCapitals(engine::nameOf(token.stat)));
    count->setText("+" + std::to_string(statsTokenConfigAsset->Get(token.rarity).amount));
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
