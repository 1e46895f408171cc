/*
 * Maps a row of dots onto the races, which wrap round at both ends, with the selected race in the
 * middle. Move stores the step and starts the animation; GetRaceIndex subtracts that step, and
 * SetSprite uses the result to choose each dot's sprite.
 */
#include "game/ui/widgets/UiContent_Breadcrumbs.hpp"

#include "engine/animation/Animator.hpp"
#include "engine/base/Registration.hpp"
#include "engine/ui/Image.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/meta/progress/RaceUnlocker.hpp"

COMPONENT(UiContent_Breadcrumbs, engine::Behaviour);
COMPONENT(UiContent_BreadCrumb, engine::Behaviour);

std::int32_t UiContent_Breadcrumbs::GetRaceIndex(std::int32_t cell) const {
  const RaceModule& module = *RaceModule::Instance();
  const std::int32_t races = module.RacesCount();
  // With 5 cells, 10 races, race 0 selected and no move, cell 0 gives -2, which the next line
  // wraps to 8. After a move of 1 the middle cell gives -1, thus race 9, the previous one. At
  // least one race must exist.
  const std::int32_t race = cell + module.RaceIndex() - _move % races - static_cast<std::int32_t>(cells.size()) / 2;
  return (race % races + races) % races;
}

void UiContent_Breadcrumbs::SetSprite(std::int32_t likesOffset) {
  const std::int32_t selected = RaceModule::Instance()->RaceIndex();
  const std::int32_t unlocked = RaceUnlocker::GetUnlockedRaceCount(likesOffset);
  for (std::int32_t cell = 0; cell < std::ssize(cells); ++cell) {
    const std::int32_t race = GetRaceIndex(cell);
    // Locked takes precedence over selected. With 3 unlocked races, the indexes 0 to 2 are open.
    cells[cell]->setSprite(race >= unlocked ? _locked : race == selected ? _selected : _default);
  }
}

void UiContent_Breadcrumbs::Move(std::int32_t move) {
  _move = move;
  _anim->play(std::string_view(move > 0 ? "Breadcrumbs_Next" : "Breadcrumbs_Prev"), 0);
}

void UiContent_BreadCrumb::Set(std::int32_t state) {
  getComponent<engine::Image>()->setSprite(state < 0 ? _locked : state > 0 ? _selected : _default);
}

void UiContent_BreadCrumb::SetSize(float scale) { transform().setLocalScale(engine::Vector3::one * scale); }
