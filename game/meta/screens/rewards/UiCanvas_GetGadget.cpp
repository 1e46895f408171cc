/*
 * Shows a shard reward and replays its arrival on a progress bar. The standing read in init
 * already contains the new shards, so FillProgress works backwards: it subtracts the shards that
 * are still to be shown. init first draws the bar without the whole reward, and fill then lowers
 * the remainder to zero in pulses, each with a sound.
 */
#include "engine/animation/Animator.hpp"
#include "engine/base/Registration.hpp"
#include "engine/time/Routine.hpp"
#include "engine/ui/Controls.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"
#include "game/meta/screens/gadgets/GadgetStanding.hpp"
#include "game/meta/screens/rewards/RewardGetGUIPanelHelper.hpp"
#include "game/meta/tables/SpriteCatalogues.hpp"
#include "game/presentation/audio/AudioSystem.hpp"
#include "game/ui/text/Loc.hpp"
#include "game/util/text/NumberText.hpp"

#include <algorithm>

// Shows new shards of a gadget: the bar fills step by step from the old number of shards to the new one.
class UiCanvas_GetGadget : public GUIPanel {
public:
  void init(const PanelArgs& args, const LinkedLoads&) override {
    p = RewardGetGUIPanelHelper::Of(*this, args);
    p.PlaySound();
    p.ChangeBG();

    const Reward reward = p.reward();
    const std::string gadgetId = reward.gadget.value_or("");
    standing = GadgetStanding::GetValues(gadgetId);
    frame->setSprite(frameSpriteAsset->Get(reward.rarity).sprite);
    image->setSprite(asset->Get(gadgetId).sprite);
    // Without a sprite for this gadget the image is switched off.
    image->setEnabled(static_cast<bool>(image->sprite()));
    newLabel->setActive(reward.isNewGadget);
    nameText->setText(Loc::translated(standing.gadget.itemName));
    typeText->setText(Loc::translated(standing.gadget.type));
    amountText->setText("x" + NumberText::grouped(reward.amount));
    // Draws the old state at once, so that the bar does not show the final number during the delay
    // before the first step.
    FillProgress(static_cast<float>(reward.amount));
    startRoutine(fill(reward.amount));
  }

  void NextItem() { p.TryNextItem(); }

  // clang-format off
  FIELDS(delay, interval, maxDur, isForceAudio, asset, frameSpriteAsset, nameText, typeText, image, frame, newLabel,
      canLevel, bar, expText, amountText, anim)
  // clang-format on

private:
  static constexpr std::string_view ANIM_PULSE = "Pulse";

  // The number of steps that fit into maxDur: 1.5 / 0.1 gives 15 with the default values. At least
  // one step remains even if the interval is longer than maxDur.
  std::int32_t MaxCount() const { return std::max(1, engine::toInt32(maxDur / interval)); }

  engine::Routine fill(std::int32_t amount) {
    // One step per shard for small rewards, larger steps for big ones. 6 shards take 6 steps of 1;
    // 40 shards take 15 steps of about 2.67.
    const std::int32_t count = std::min(amount, MaxCount());
    // The lower bound of 1 avoids a division by zero for an amount of 0, for which the loop does
    // not run at all.
    const float perTick = static_cast<float>(amount) / static_cast<float>(std::max(count, 1));
    co_await engine::seconds(delay);
    // Counts down from count - 1, because the first pass already shows one step. The last pass has
    // nothing remaining and so ends on the exact standing, whatever the rounding of perTick.
    for (std::int32_t stepsLeft = count - 1; stepsLeft >= 0; --stepsLeft) {
      anim->play(ANIM_PULSE, 0);
      AudioSystem::instance->playEffectClip(AudioEffectClips::SFX_Collect_Bottle, isForceAudio);
      FillProgress(perTick * static_cast<float>(stepsLeft));
      co_await engine::seconds(interval);
    }
  }

  // Draws the bar without the `remaining` shards, which are added later.
  void FillProgress(float remaining) {
    const float shown = static_cast<float>(standing.expLeft) - remaining;
    const auto needed = static_cast<float>(standing.expNext());
    canLevel->setActive(!standing.IsMaxed() && shown >= needed);
    bar->setMax(needed);
    bar->setValue(shown);
    // The shares can be fractions, so the text uses a whole number while the bar takes the exact
    // value.
    const std::int32_t whole = engine::toInt32(shown);
    expText->setText(standing.IsMaxed() ? NumberText::grouped(whole)
                                        : GadgetLevelUpCostConfig::ExpFormat(whole, standing.expNext()));
  }

  // Seconds before the first step, between two steps, and for all steps at most.
  float delay = 0.2f, interval = 0.1f, maxDur = 1.5f;
  bool isForceAudio = true;
  engine::Asset<GadgetSpritesAsset> asset;
  engine::Asset<FrameSpriteAsset> frameSpriteAsset;
  engine::Ref<engine::Label> nameText, typeText, expText, amountText;
  engine::Ref<engine::Image> image, frame;
  engine::Ref<engine::SceneObject> newLabel, canLevel;
  engine::Ref<engine::Slider> bar;
  engine::Ref<engine::Animator> anim;  // has the state ANIM_PULSE

  RewardGetGUIPanelHelper p;
  GadgetStanding standing;  // including the reward
};

COMPONENT(UiCanvas_GetGadget, GUIPanel);
OPERATION(UiCanvas_GetGadget, NextItem);
