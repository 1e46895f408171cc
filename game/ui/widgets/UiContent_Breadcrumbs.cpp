#include "game/ui/widgets/UiContent_Breadcrumbs.hpp"

#include "engine/animation/Animator.hpp"
#include "engine/base/Registration.hpp"
#include "engine/ui/Image.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/meta/progress/RaceUnlocker.hpp"
#include "game/opponents/race/RacesAsset.hpp"

COMPONENT(UiContent_Breadcrumbs, engine::Behaviour);

void UiContent_Breadcrumbs::SetSprite(std::int32_t likesOffset) {
  const auto races = static_cast<std::int32_t>(ResLoad::instance->races->playedRaces().size());
  const auto count = static_cast<std::int32_t>(cells.size());
  const std::int32_t selected = RaceModule::Instance()->RaceIndex();
  const std::int32_t unlocked = RaceUnlocker::GetUnlockedRaceCount(likesOffset);
  for (std::int32_t i = 0; i < count; ++i) {
    const std::int32_t race = (count * races + selected + i - count / 2) % races;
    cells[static_cast<std::size_t>(i)]->setSprite(race >= unlocked ? _locked : race == selected ? _selected : _default);
  }
}

void UiContent_Breadcrumbs::Move(std::int32_t step) {
  _anim->play(std::string_view(step > 0 ? "Breadcrumbs_Next" : "Breadcrumbs_Prev"), 0);
}
