/*
 * Shows the victory road and, after a race, plays the change in trophies on it. Rebuild takes a
 * RoadPlan and makes cells, league backgrounds, bar and scroll position from it. Opened without
 * arguments, the panel stays still and offers a home button; with arguments, afterRace moves the
 * bar from the old number of trophies to the new one, celebrates a row passed on the way, and ends
 * in collect, which saves and shows the reward or goes home.
 */
#include "game/meta/screens/road/UiCanvas_VictoryRoad.hpp"

#include "engine/base/Registration.hpp"
#include "engine/time/Routine.hpp"
#include "engine/time/Time.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Layout.hpp"
#include "engine/ui/RectTransform.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/meta/progress/GadgetProgressModule.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/meta/progress/RaceUnlocker.hpp"
#include "game/meta/progress/VictoryRoadTransactor.hpp"
#include "game/meta/rewards/PictureOfReward.hpp"
#include "game/meta/screens/home/NavigationBar.hpp"
#include "game/meta/screens/rewards/AnimatedBackground.hpp"
#include "game/meta/screens/rewards/RewardGetGUIPanelHelper.hpp"
#include "game/meta/screens/road/RoadRewards.hpp"
#include "game/meta/screens/road/UiContent_VictoryRoadTierBackground.hpp"
#include "game/meta/tables/SkinsAsset.hpp"
#include "game/meta/tables/SpriteCatalogues.hpp"
#include "game/opponents/race/RacesAsset.hpp"
#include "game/presentation/audio/AudioSystem.hpp"
#include "game/ui/cells/UiContent_VictoryRoadCell.hpp"
#include "game/ui/particles/UiConfettiSystem.hpp"
#include "game/ui/text/Loc.hpp"
#include "game/ui/text/TextIds.hpp"
#include "game/util/Tools.hpp"
#include "game/util/text/NumberText.hpp"

#include <algorithm>
#include <utility>

COMPONENT(UiCanvas_VictoryRoad, GUIPanel);
OPERATION(UiCanvas_VictoryRoad, ToHome);

namespace {
const VictoryRoadAsset& theRoad() { return *PlayerProgressModule::instance()->VictoryRoadAsset(); }
const VictoryRoadTierAsset& theLeagues() { return *PlayerProgressModule::instance()->VictoryRoadTierAsset(); }
const GadgetConfigAsset& theGadgets() { return *GadgetProgressModule::instance()->gadgetConfigAsset; }
}  // namespace

void UiCanvas_VictoryRoad::init(const PanelArgs& args, const LinkedLoads&) {
  trophies = VictoryRoadTransactor::Instance()->TrophiesBeforeRun();
  // Set before Rebuild, because the scroll position already allows for the trophies to come.
  toMove = VictoryRoadTransactor::Instance()->RuntTimeThrophies();
  homeButton->setActive(args.empty());
  if (!args.empty()) scrollViewRectT->setOffsetMin({});  // the road takes the place of the button
  Rebuild(trophies);
  AnimatedBackground::ChangeColor(Rarity::Rare);
  NavigationBar::SetVisible(false);
  if (args.empty()) return;

  toNext = GetToNext(trophies);
  // With 90 trophies, 15 to add and the next row at 100, the row counts as passed. The flag is
  // fixed before the animation, and both the celebration and the payout depend on it.
  isRewardCollected = toMove != 0 && trophies + toMove >= toNext;
  if (toMove > 0) AudioSystem::instance->playEffectClip(AudioEffectClips::SFX_Victoryroad_Progress, false);
  startRoutine(afterRace());
}

void UiCanvas_VictoryRoad::ToHome() { RewardGetGUIPanelHelper::ToHome(); }

std::int32_t UiCanvas_VictoryRoad::GetToNext(std::int32_t points) {
  const std::vector<VictoryRoadReward>& rows = theRoad().rewards;
  // The number of rows reached is also the index of the next row. With rows at 0, 50 and 100, 60
  // points have reached two, so the result is 100. Beyond the last row the index is held at the
  // last one, and the result then lies at or below the points.
  return rows.empty() ? 0 : rows[std::min(theRoad().GetReached(points).size(), rows.size() - 1)].unlock;
}

// --- the road

void UiCanvas_VictoryRoad::Rebuild(std::int32_t points) {
  // The loop runs over a copy, so destroying children cannot disturb it. The bar and the fade at
  // the top belong to the panel itself and stay.
  const std::vector<engine::Transform*> children = contentLayoutGroup->transform().children();
  for (engine::Transform* const child : children)
    if (child != bar.get() && child != topFade.get()) engine::destroyNow(&child->object());

  // Has to come first: it fills the plan from which the backgrounds, the bar and the scroll
  // position are computed.
  BuildCells(points);
  BuildBackgrounds();
  // Ends the bar at the bottom of the last cell, which is as far as HeightAt can fill it.
  if (!plan.cells.empty()) bar->setOffsetMax({bar->offsetMax().x, -plan.cells.back().height});
  SetBar(static_cast<float>(points));
  scrollToThePlayer(points);
}

void UiCanvas_VictoryRoad::BuildCells(std::int32_t points) {
  plan = RoadPlan::Make({theRoad(), theLeagues(), *rewardGroupAsset, theGadgets()}, points, bigHeight, smallHeight);
  // Drops the pointers to cells of an earlier build.
  cells.clear();
  for (const RoadPlan::Cell& cell : plan.cells) BuildCell(cell);
}

void UiCanvas_VictoryRoad::BuildCell(const RoadPlan::Cell& planned) {
  UiContent_VictoryRoadCell& cell =
      *engine::instantiate(cellTemplate, &contentLayoutGroup->transform())->getComponent<UiContent_VictoryRoadCell>();
  cells.push_back(&cell);
  // The plan runs from the bottom up, so each new cell goes in front of those before it and the
  // last one ends up first.
  cell.transform().setAsFirstSibling();
  cell.SetPoints(planned.row.unlock);
  cell.SetHeight(planned.height);
  cell.isTierGadgets = planned.isTierGadgets;
  cell.hasEvent = planned.HasEvent();
  cell.SetIsChecked(planned.isUnlocked);
  cell.SetIsEvent(planned.IsEvent());
  cell.SetIsSpecialEvent(planned.IsSpecialEvent());
  InitCellMap(cell, planned);
  showReward(cell, planned.reward);
}

void UiCanvas_VictoryRoad::InitCellMap(UiContent_VictoryRoadCell& cell, const RoadPlan::Cell& planned) {
  cell.mapImage->object().setActive(planned.map != RoadPlan::Map::None);
  if (planned.map == RoadPlan::Map::None) return;

  const RacesAsset::Race race = ResLoad::instance->races->GetRace(planned.row.raceUnlocked);
  if (!race.PreviewImage.empty())
    cell.mapImage->setSprite(
        ResLoadBase::LoadBundleAsset<engine::Sprite>("Sprites/" + race.PreviewImage, ResLoadBase::ImageExtension));
  cell.mapText->setText(Loc::translated(race.location));
  cell.raceIndexText->setText(
      Tools::StringFormat(Loc::getString(Loc::ID::txt_race_number), {std::to_string(planned.raceNumber)}));
  cell.likesNote->setActive(!RaceUnlocker::IsUnlocked(race));
  if (planned.map == RoadPlan::Map::Big)
    DoBigMapCell(cell);
  else
    DoSmallMapCell(cell);
}

void UiCanvas_VictoryRoad::DoBigMapCell(UiContent_VictoryRoadCell& cell) {
  // Remembered so that TryResizeMaps can shrink this map when the next race is reached.
  cellWithBigMap = &cell;
  cell.SetSizeBig();
}

void UiCanvas_VictoryRoad::DoSmallMapCell(UiContent_VictoryRoadCell& cell) {
  // Remembered so that TryResizeMaps can compare its points and expand it.
  cellWithSmallMap = &cell;
  cell.SetSizeSmall();
}

void UiCanvas_VictoryRoad::showReward(UiContent_VictoryRoadCell& cell, const RewardGroup& reward) const {
  const engine::Asset<engine::Sprite> picture = pictureOf(reward);
  cell.rewardCard->setActive(!reward.rewardType.empty());
  // A reward without a picture hides the image, while the card itself depends only on whether
  // there is a reward.
  cell.rewardImage->object().setActive(static_cast<bool>(picture));
  cell.rewardImage->setSprite(picture);
  const bool isNamedKey = reward.IsThemeKey() && !reward.topDisplay.empty();
  cell.rewardImage->rectTransform()->setSizeDelta(reward.IsSkin() ? bigRewardSizeDelta
                                                  : isNamedKey    ? mediumRewardSizeDelta
                                                                  : smallRewardSizeDelta);
  cell.rewardTopText->setText(Loc::translated(reward.topDisplay));
  // Shards and currency show their quantity; the other kinds show the text from the table.
  cell.rewardBottomText->setText(reward.IsGadget() || reward.IsCurrency() ? "x" + NumberText::grouped(reward.quantity)
                                                                          : Loc::translated(reward.bottomDisplay));
}

engine::Asset<engine::Sprite> UiCanvas_VictoryRoad::pictureOf(const RewardGroup& reward) const {
  // Theme keys have their pictures in a table of their own, which PictureOfReward is not given.
  if (reward.IsThemeKey()) return giveThemeAsset->Get(reward.itemID).sprite;
  return PictureOfReward(reward, *currencySpritesAsset, *gachaSpriteAsset, *gadgetSpritesAsset);
}

void UiCanvas_VictoryRoad::BuildBackgrounds() {
  const std::vector<VictoryRoadTierValue>& leagues = theLeagues().tiers;
  const engine::Padding& padding = contentLayoutGroup->padding();
  std::size_t league = 0;
  // The lowest background also covers the bottom padding, as the topmost one covers the top
  // padding below.
  float y = 0, height = padding.bottom;
  for (const RoadPlan::Cell& cell : plan.cells) {
    if (league + 1 < leagues.size() && cell.row.unlock >= leagues[league + 1].required) {
      CreateBackground(league++, y, height);
      // Moves the start up by the finished height and resets the height in one step. With a bottom
      // padding of 10 and two cells of 100 before the new league, the first background is 210 high
      // and the second starts at 210.
      y += std::exchange(height, 0);
    }
    height += cell.height;
  }
  CreateBackground(league, y, height + padding.top);
}

void UiCanvas_VictoryRoad::CreateBackground(std::size_t league, float y, float height) {
  const auto made = engine::instantiate(backgroundTemplate, &contentLayoutGroup->transform());
  engine::RectTransform& rect = *made->getComponent<engine::RectTransform>();
  // Backgrounds are made after the cells and still have to come before them in the order of
  // siblings.
  rect.setAsFirstSibling();
  rect.setAnchoredPosition({0, y});
  rect.setHeight(height);

  UiContent_VictoryRoadTierBackground& background = *made->getComponent<UiContent_VictoryRoadTierBackground>();
  const std::vector<GadgetConfigValue> gadgets = theGadgets().GetAllWithTier(static_cast<VictoryRoadTier>(league));
  // at() throws if the sprite table has fewer entries than there are leagues.
  background.SetLeague(static_cast<VictoryRoadTier>(league), tierSpritesAsset->tiers.at(league));
  background.ShowUnlockedGagdets(!gadgets.empty());
  for (const GadgetConfigValue& gadget : gadgets)
    background.AddGadget(gadgetSpritesAsset->Get(gadget.iD).sprite, frameSpriteAsset->Get(gadget.rarity).sprite);
}

void UiCanvas_VictoryRoad::SetBar(float points) {
  // The bar moves by fractions during the animation, but the league and the text need whole
  // trophies.
  const std::int32_t whole = engine::toInt32(points);
  rankImage->setSprite(tierSpritesAsset->tiers.at(static_cast<std::size_t>(theLeagues().GetTierIndex(whole))));
  likes->setText(NumberText::grouped(whole));
  // heightStart is the part that is filled even at the very beginning of the road.
  fill->setHeight(heightStart + plan.HeightAt(points));
}

float UiCanvas_VictoryRoad::GetCenterOfTwoMapCells() const {
  const float reached = plan.MiddleOf(RoadPlan::Map::Big).value_or(0);
  // Without a small map its middle falls back to that of the big one, so the result is the big map
  // itself. Middles at 300 and 500 give 400.
  return (reached + plan.MiddleOf(RoadPlan::Map::Small).value_or(reached)) / 2;
}

// Scrolls to the middle between the two maps, but keeps the end of the bar in view: the road goes on far beyond the
// last race.
void UiCanvas_VictoryRoad::scrollToThePlayer(std::int32_t points) {
  const float view = scrollViewRectT->height();
  const float bottom = contentLayoutGroup->padding().bottom;
  // Uses the number after the race, so the place where the bar will stop is in view from the
  // start.
  const float barEnd = heightStart + plan.HeightAt(static_cast<float>(points + toMove));
  // The target may lie at most an eighth of the view from the end of the bar. With a view of 800,
  // a bar end of 1000 and maps centred on 1500, the target is 1100 and the content moves to -700.
  const float middle = std::clamp(bottom + GetCenterOfTwoMapCells(), barEnd - view / 8, barEnd + view / 8);
  const float top = bottom + plan.TotalHeight() + contentLayoutGroup->padding().top;

  engine::RectTransform& content = *contentLayoutGroup->getComponent<engine::RectTransform>();
  // The upper limit is applied first and zero last, so a road shorter than the view rests at its
  // bottom. The sign is negative because the content moves down to show what lies higher.
  content.setAnchoredPosition({content.anchoredPosition().x, -std::max(0.0f, std::min(middle - view / 2, top - view))});
}

// --- after a race

engine::Routine UiCanvas_VictoryRoad::afterRace() {
  co_await engine::seconds(initialDelay);
  for (float elapsed = 0;; elapsed += engine::Time::frameTime()) {
    // The share is exactly 1 on the last pass, so the bar ends on the final number even if a frame
    // overshoots. A duration of 0 skips the division and finishes in one pass.
    const float share = elapsed < fillDuration ? elapsed / fillDuration : 1;
    const float points = static_cast<float>(trophies) + share * static_cast<float>(toMove);
    SetBar(points);
    TryDoPassNext(points);
    if (elapsed >= fillDuration) break;
    co_await engine::nextFrame;
  }
  co_await engine::seconds(delay);
  collect();
}

void UiCanvas_VictoryRoad::TryDoPassNext(float points) {
  // Called on every frame of the fill, so isPassedNext limits the celebration to one time.
  if (!isRewardCollected || isPassedNext || points < static_cast<float>(toNext)) return;
  isPassedNext = true;
  if (toMove > 0) AudioSystem::instance->playEffectClip(AudioEffectClips::SFX_Victoryroad_Cheer, false);
  for (const auto confetti : confettis) confetti->Play();
  // Compares with the row that was passed, not with the moving number of points.
  for (const auto cell : cells) cell->SetIsChecked(cell->points <= toNext);
  TryResizeMaps(points);
}

void UiCanvas_VictoryRoad::TryResizeMaps(float points) {
  // The maps change only if the race with the small map has been reached too; a passed row that
  // holds just a reward leaves them alone.
  if (!cellWithSmallMap || points < static_cast<float>(cellWithSmallMap->points)) return;
  if (cellWithBigMap) cellWithBigMap->ShrinkMap();
  cellWithSmallMap->ExpandMap();
}

// Saves trophies and reward in the same frame, so that both reach the disk together.
void UiCanvas_VictoryRoad::collect() {
  VictoryRoadTransactor::Instance()->PushToData();
  // Counts with the trophies from before the race, so the result is the index of the row that was
  // next at that time.
  const std::size_t row = theRoad().GetReached(trophies).size();
  // Once the whole road has been reached, the flag can still be set, because GetToNext then
  // returns the last row. The second test keeps the index inside the list.
  if (!isRewardCollected || row == theRoad().rewards.size()) return ToHome();
  const RewardGroup reward = rewardGroupAsset->Get(theRoad().rewards[row].rewardGroup);
  if (!RoadRewards::TryShowRewardGet(reward)) ToHome();
  RoadRewards::Track(row, reward);  // last, because an event that cannot be sent yet writes the preferences at once
}
