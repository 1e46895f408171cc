/*
 * Credits the likes of a finished race, saves them and shows the gain beside the new total. All of
 * this happens in init, so opening the panel is what pays out. From here the player goes either
 * back to the menu or on to the victory road screen.
 */
#include "engine/base/Registration.hpp"
#include "engine/ui/Label.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/level/LevelController.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/presentation/audio/AudioSystem.hpp"
#include "game/ui/screens/GUIPanels.hpp"

// Ends a race within its level. When it opens, it adds the likes of the race to the player's.
class UiCanvas_MultiplayerRewardScreen : public GUIPanel {
public:
  void init(const PanelArgs&, const LinkedLoads&) override {
    RaceModule& race = *RaceModule::Instance();
    PlayerProgress::ResourcesPlayerProgress& resources = *PlayerProgressModule::instance()->resources;
    // The gain is added before the total is read for the label: 120 likes and a gain of 15 show as
    // 15 and 135.
    resources.value.Modify("LIKE", race.likesCurrent);
    resources.Save();
    GainedLikesText->setText(std::to_string(race.likesCurrent));
    TotalLikesAmountText->setText(std::to_string(resources.value.Likes()));
    if (LevelController::instance) LevelController::instance->IsMuteFidget = true;
    // Comes after the last use of likesCurrent in this method.
    race.Flush();

    // The check gets the new total, not the gain, so the likes of this race count towards the
    // unlock.
    const bool unlocked = race.GetIsUnlockNewRace(resources.value.Likes());
    NewRaceUnlockedText->object().setActive(unlocked);
    if (unlocked) AudioSystem::instance->playEffectClip(AudioEffectClips::SFX_Unlocked, false);
  }

  void RunAgainClicked() {
    RuntimeStatistics& run = *Main::instance->RuntimeStatisticsValues;
    run.ClearCurrentMultiplayerStatistics(true);
    // Set after the statistics are cleared, so that clearing cannot overwrite it, and before the
    // menu loads.
    run.multiplayerStartedFromPanel = GUIPANEL::UiCanvas_Home;
    Main::instance->loadMenu("", GAMESTATE::MainMenu);
  }

  void closeButton_Clicked() override {
    GUIPanels::instance->ShowGUIPanel(GUIPANEL::UiCanvas_VictoryRoad, PanelArgs{true});
  }

  FIELDS(TotalLikesAmountText, GainedLikesText, NewRaceUnlockedText)

private:
  engine::Ref<engine::Label> TotalLikesAmountText, GainedLikesText, NewRaceUnlockedText;
};

COMPONENT(UiCanvas_MultiplayerRewardScreen, GUIPanel);
OPERATION(UiCanvas_MultiplayerRewardScreen, RunAgainClicked);
