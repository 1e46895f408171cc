/*
 * Plays a cutscene as a fresh copy of a template, set on the ground at the hero's distance along
 * the track. The first mission does more: it hides the mission ending, lends the hero's model to a
 * rig inside the copy, and starts a routine that waits beside the playing cutscene. Near the end,
 * that routine hides the first child of the copy and tilts the whole copy.
 */
#include "game/runner/cutscenes/TimelineController.hpp"

#include "engine/animation/Animator.hpp"
#include "engine/animation/Timeline.hpp"
#include "engine/base/Registration.hpp"
#include "engine/scene/Transform.hpp"
#include "engine/time/Scheduler.hpp"
#include "game/framework/core/ObjectGlobalInfoBase.hpp"
#include "game/level/LevelController.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/cutscenes/MissionEnding.hpp"
#include "game/util/gameplay/GameUtil.hpp"

using engine::Animator;
using engine::Ref;
using engine::TimelinePlayer;

COMPONENT(MissionEnding, engine::Behaviour);

namespace TimelineController {

namespace {

// The swap has to come before the rig is switched off and on, so that its search for bones finds
// the hero's. The hero's own animator and object are switched off last, because the rig now plays
// the hero's controller.
void moveIntoRig(Animator& hero, Animator& rig) {
  GameUtil::SwapChildren(hero.transform(), rig.transform(), true);
  rig.setController(hero.controller());
  // The rig searches for its bones again when it is activated.
  rig.object().setActive(false);
  rig.object().setActive(true);
  hero.setEnabled(false);
  hero.object().setActive(false);
}

}  // namespace

Ref<TimelinePlayer> PlayTimeline(TimelineType timelineType, Ref<engine::SceneObject> cutscene) {
  const LevelController& level = *LevelController::instance;
  const MainCharacterController& hero = *level.MainCharacterController_;
  const Ref<TimelinePlayer> director = engine::instantiate(cutscene)->getComponent<TimelinePlayer>();
  // Must happen before the hero's model is moved into the rig, because the model moves with it.
  director->transform().setPosition({0, level.CurrentGroundY, hero.transform().position().z});

  if (timelineType == TimelineType::Mission_1_Saving_Zurorav) {
    if (MissionEnding::instance) MissionEnding::instance->object().setActive(false);
    // The two clip lengths form the lead time. With clips of 2 s and 4 s, a cutscene of 20 s runs
    // its end events after 14 s. They are read before `moveIntoRig` disables this animator.
    const float dance = hero.MyAnimator->clipLength("Super_Brinmo_Complete_Mission_Phase_1_Airings") +
                        hero.MyAnimator->clipLength("Super_Brinmo_Complete_Mission_Phase_2_Dance_Loop");
    if (const auto marker = director->getComponentInChildren<ObjectGlobalInfoBase>())
      moveIntoRig(*hero.MyAnimator, *marker->getComponent<Animator>());
    engine::Scheduler::shared().start(TimelineEndEvents(timelineType, director, dance));
  }
  director->play();
  return director;
}

engine::Routine TimelineEndEvents(TimelineType timelineType, Ref<TimelinePlayer> director, float delayModifier) {
  co_await engine::seconds(director->duration() - delayModifier);
  // The cutscene can be destroyed during the wait, so the reference is tested again here.
  if (!director || timelineType != TimelineType::Mission_1_Saving_Zurorav) co_return;
  if (const auto scenery = director->transform().child(0)) scenery->object().setActive(false);
  director->transform().rotate({15, 0, 0});
}

}  // namespace TimelineController
