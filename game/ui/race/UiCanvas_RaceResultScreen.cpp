/*
 * Fills a fixed list of cells with runners as they arrive at the goal. Arrivals from before the
 * screen opened are copied, later ones are appended by a listener, and a routine works through the
 * list in order. The index in the list therefore gives the place, and a cell stays off the screen
 * until its runner has arrived.
 */
#include "engine/animation/Animator.hpp"
#include "engine/base/Registration.hpp"
#include "engine/graphics/Sprite.hpp"
#include "engine/ui/Label.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/meta/screens/race/CurrentRound.hpp"
#include "game/opponents/race/RaceRankingHandling.hpp"
#include "game/opponents/race/RaceResultAsset.hpp"
#include "game/ui/cells/UiContent_RaceResultCell.hpp"
#include "game/ui/screens/GUIPanelBase.hpp"

// Lists the runners in the order in which they reach the goal, and waits for those who are still running.
class UiCanvas_RaceResultScreen : public GUIPanel {
public:
  void init(const PanelArgs&, const LinkedLoads&) override {
    for (const auto cell : cells) cell->WaitOutsideOfScreen();
    qualifyText->setText(CurrentRound::qualifyingRule());
    CurrentRound::showOn(*qualifyingGroup, "Result");
    bonuses = ResLoad::LoadBundleAsset<RaceResultAsset>("XFiles/Meta/RaceResultAsset", ResLoad::AssetExtension);
    if (const auto ranking = RaceRankingHandling::instance) {
      // The earlier arrivals have to be in the list before the listener appends to it; otherwise
      // the assignment would overwrite new entries and the places would be wrong. Without a
      // ranking the list stays empty and no cell is shown.
      goalDetails = ranking->GetGoalReachedPlayers();
      ranking->OnGoalReached.listen(this, [this](const GoalDetail& arrival) { goalDetails.push_back(arrival); });
    }
    startRoutine(showArrivals());
  }

  void closeButton_Clicked() override {
    Main::instance->RuntimeStatisticsValues->multiplayerStartedFromPanel = GUIPANEL::UiCanvas_Home;
    Main::instance->loadMenu(std::to_string(engine::toInt(GUIPANEL::UiCanvas_RaceFinished)), GAMESTATE::MainMenu);
  }

  FIELDS(qualifyText, qualifyingGroup, cells, intervalInSeconds, motionInSeconds, overshoot)

private:
  using GoalDetail = RaceRankingHandling::GoalDetail;

  // Shows at most one runner per interval. With two arrivals and five cells, two cells appear 0.25
  // seconds apart by default, and then the routine checks every frame for a third. It ends when
  // the cells run out, so later arrivals are stored but not shown.
  engine::Routine showArrivals() {
    for (std::size_t i = 0; i < cells.size(); ++i) {
      while (i >= goalDetails.size()) co_await engine::nextFrame;
      showCell(*cells[i], goalDetails[i], static_cast<std::int32_t>(i) + 1);
      co_await engine::seconds(intervalInSeconds);
    }
  }

  void showCell(UiContent_RaceResultCell& cell, const GoalDetail& runner, std::int32_t place) const {
    // Stays at -1 if the asset with the bonuses did not load. Place 1 looks up "RACE_REWARD_1".
    std::int32_t bonus = -1;
    if (bonuses) bonuses->TryGet("RACE_REWARD_" + std::to_string(place), bonus);
    cell.object().setActive(true);
    cell.SetBonusLikes(bonus);
    cell.SetRunnerName(runner.name);
    cell.SetEndTime(runner.endTime);
    cell.SetPotrait(
        runner.isPlayer ? CurrentRound::playerPortrait() : CurrentRound::opponentPortrait(runner.GetBotIndex()));
    cell.DoMotion(motionInSeconds, overshoot);
    // The limit is inclusive: with a qualifying count of 3, place 3 qualifies and place 4 does
    // not.
    cell.SetState(runner.isPlayer, place <= CurrentRound::QualifyingCount());
  }

  engine::Ref<engine::Label> qualifyText;
  engine::Ref<engine::Animator> qualifyingGroup;
  std::vector<engine::Ref<UiContent_RaceResultCell>> cells;
  float intervalInSeconds = 0.25f;
  float motionInSeconds = 0.125f;
  float overshoot = 1;

  // In order of arrival; entry 0 is the winner.
  std::vector<GoalDetail> goalDetails;
  engine::Asset<RaceResultAsset> bonuses;
};

COMPONENT(UiCanvas_RaceResultScreen, GUIPanel);
