/*
 * Hands out the prize the moment the screen opens, and displays it. init strikes off the
 * outstanding prize, adds the trophies to the run, gives a bag if there is room, and fills in the
 * league and the race. The close button grants no trophies or bag itself; it marks the race as
 * completed where needed and leads on. GiveBag updates both the saved bags and the cell that shows
 * the new one.
 */
#include "engine/base/Random.hpp"
#include "engine/base/Registration.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/meta/progress/TutorialPlayerProgressModule.hpp"
#include "game/meta/progress/UnclaimedWinnings.hpp"
#include "game/meta/progress/VictoryRoadTransactor.hpp"
#include "game/meta/rewards/TimedChestConfigAsset.hpp"
#include "game/meta/screens/home/UiContent_TimedChest.hpp"
#include "game/meta/tables/SpriteCatalogues.hpp"
#include "game/meta/tables/VictoryRoadAsset.hpp"
#include "game/ui/race/RaceIndexHelper.hpp"
#include "game/ui/screens/GUIPanels.hpp"
#include "game/ui/text/Loc.hpp"
#include "game/util/text/NumberText.hpp"

// Gives the prize for a won race when it opens: trophies and, if a slot is free, a training bag.
class UiCanvas_RaceRewardScreen : public GUIPanel {
public:
  void init(const PanelArgs&, const LinkedLoads&) override {
    const PlayerProgressModule& progress = *PlayerProgressModule::instance();
    VictoryRoadTransactor& road = *VictoryRoadTransactor::Instance();
    UnclaimedWinnings::StrikeOffPrize();
    road.AddRunTimeTrophies(trophies);
    trophiesText->setText("+" + NumberText::grouped(road.RuntTimeThrophies()));

    // The free slot must be tested before GiveBag fills it; the active flag of the cell keeps the
    // answer.
    chestCell->setActive(progress.timedChest->value.GetHasEmptySlot());
    if (chestCell->activeSelf()) GiveBag();

    // Uses the trophies from before the run, so the prize just added does not change the league
    // shown here.
    const std::int32_t tier = progress.VictoryRoadTierAsset()->GetTierIndex(road.TrophiesBeforeRun());
    // The tier index doubles as enum value and sprite index, so the enum, the tier table and the
    // sprite list must keep the same order.
    leagueText->setText(Loc::translated(engine::nameOf(static_cast<VictoryRoadTier>(tier))));
    leagueIcon->setSprite(tierSpritesAsset->tiers.at(static_cast<std::size_t>(tier)));
    raceText->setText(RaceIndexHelper::RaceString());
  }

  // Leads to the victory road, and from there to the home screen, which adds the likes of the race to the player's.
  void closeButton_Clicked() override {
    GUIPanels& screens = *GUIPanels::instance;
    if (screens.isPanelActive(GUIPANEL::UiCanvas_RaceFinished)) RaceModule::Instance()->IsRaceCompleted = true;
    screens.ShowGUIPanel(GUIPANEL::UiCanvas_VictoryRoad, PanelArgs{true});
  }

  // clang-format off
  FIELDS(trophies, tierSpritesAsset, spriteAsset, timedChestConfigAsset, chestCell, chestImage, chestText, trophiesText,
      raceText, leagueText, leagueIcon)
  // clang-format on

private:
  void GiveBag() {
    PlayerProgress::TimedChestPlayerProgress& bags = *PlayerProgressModule::instance()->timedChest;
    // Stored before anything is added, since the count it tests is raised below. The first bag is
    // fixed as a common run bag and activates the training bag tutorial; for later ones rarity and
    // stat are drawn.
    const bool first = bags.value.GetCommonGetCount() == 0 && bags.value.GetIsAllSlotsEmpty();
    const Rarity rarity = first ? Rarity::Common : timedChestConfigAsset->GetRarityByChance();
    const StatType stat = first ? StatType::run : static_cast<StatType>(engine::Random::range(1, 4));
    if (first) {
      bags.value.AddCommonGetCount();
      TutorialPlayerProgressModule::Instance()->SetState(TutorialType::TrainingBag, TutorialState::Active);
      TutorialPlayerProgressModule::Instance()->Save();
    }
    // One key names both the stored bag and its sprite, so the sprite table needs an entry for
    // each stat and rarity that can be drawn.
    const std::string key = PlayerProgress::TimedChestEntry::Key(stat, rarity);
    bags.value.Add(key);
    bags.Save();

    chestImage->setSprite(spriteAsset->Get(key).sprite);
    chestText->setText(UiContent_TimedChestSlot::WaitText(timedChestConfigAsset->Get(rarity).waitInSeconds));
  }

  std::int32_t trophies = 0;  // trophies for a won race
  engine::Asset<VictoryRoadTierSpritesAsset> tierSpritesAsset;
  engine::Asset<GachaSpriteAsset> spriteAsset;
  engine::Asset<TimedChestConfigAsset> timedChestConfigAsset;
  engine::Ref<engine::SceneObject> chestCell;
  engine::Ref<engine::Image> chestImage, leagueIcon;
  engine::Ref<engine::Label> chestText, trophiesText, raceText, leagueText;
};

COMPONENT(UiCanvas_RaceRewardScreen, GUIPanel);
