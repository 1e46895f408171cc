/*
 * Fills the panel from the skin style that belongs to the skin ID of the reward. Both operations
 * lead home instead of to a next item, so the helper is needed only inside init and is not kept as
 * a member.
 */
#include "engine/base/Registration.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"
#include "game/meta/screens/rewards/RewardGetGUIPanelHelper.hpp"
#include "game/meta/tables/SkinsAsset.hpp"
#include "game/ui/text/Loc.hpp"

// Shows a new skin. This is the last screen in a chain of rewards.
class UiCanvas_GetSkin : public GUIPanel {
public:
  void init(const PanelArgs& args, const LinkedLoads&) override {
    const auto p = RewardGetGUIPanelHelper::Of(*this, args);
    const SkinStyle style = asset->GetSkinStyleBySkinID(p.reward().skinID);
    // The name of the Rarity value is the text that is looked up for translation, so renaming the
    // value changes the lookup.
    rarityText->setText(Loc::translated(engine::nameOf(p.reward().rarity)));
    skinImage->setSprite(style.sprite);
    skinText->setText(Loc::translated(style.display));
    p.ChangeBG();
    p.PlaySound();
  }

  void NextItem() { RewardGetGUIPanelHelper::ToHome(); }
  void Close() { NextItem(); }

  FIELDS(asset, rarityText, skinText, skinImage)

private:
  engine::Asset<SkinsAsset> asset;
  engine::Ref<engine::Label> rarityText, skinText;
  engine::Ref<engine::Image> skinImage;
};

COMPONENT(UiCanvas_GetSkin, GUIPanel);
OPERATION(UiCanvas_GetSkin, NextItem);
OPERATION(UiCanvas_GetSkin, Close);
