/*
 * Fills the panel from the theme ID of the reward, which selects the picture and the text of the
 * key and also supplies the name of the theme. Both operations lead home.
 */
#include "engine/base/Registration.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"
#include "game/meta/screens/rewards/RewardGetGUIPanelHelper.hpp"
#include "game/meta/tables/SpriteCatalogues.hpp"
#include "game/presentation/audio/AudioSystem.hpp"
#include "game/ui/text/Loc.hpp"

// Shows the key to a theme, which stands for a new league on the victory road. This is the last screen in a chain of
// rewards.
class UiCanvas_GetThemeKey : public GUIPanel {
public:
  void init(const PanelArgs& args, const LinkedLoads&) override {
    const std::string theme = RewardGetGUIPanelHelper::Of(*this, args).reward().theme;
    const GiveThemeSprite key = giveThemeAsset->Get(theme);
    // Only the part before the first underscore is the name: "Desert_2" becomes "Desert". Without
    // an underscore find returns npos, and substr then keeps the whole ID.
    themeText->setText(Loc::translated(theme.substr(0, theme.find('_'))));
    themeImage->setSprite(key.sprite);
    keysText->setText(Loc::translated(key.display));
    // Compares the text from the table before translation, so the sound does not depend on the
    // language. The table has to spell it exactly like this to get the unlock sound.
    AudioSystem::instance->playEffectClip(key.display == "Unlocked!" ? themeUnlockedClip : themeKeyClip, false);
  }

  void NextItem() { RewardGetGUIPanelHelper::ToHome(); }
  void Close() { NextItem(); }

  FIELDS(themeKeyClip, themeUnlockedClip, giveThemeAsset, themeText, keysText, themeImage)

private:
  AudioEffectClips themeKeyClip = AudioEffectClips::SFX_Rank_Up;
  AudioEffectClips themeUnlockedClip = AudioEffectClips::SFX_Site_Unlocked;
  engine::Asset<GiveThemeAsset> giveThemeAsset;
  engine::Ref<engine::Label> themeText, keysText;
  engine::Ref<engine::Image> themeImage;
};

COMPONENT(UiCanvas_GetThemeKey, GUIPanel);
OPERATION(UiCanvas_GetThemeKey, NextItem);
OPERATION(UiCanvas_GetThemeKey, Close);
