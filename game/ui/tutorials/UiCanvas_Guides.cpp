/*
 * Plays guide scenes in place of the menu's scenery and afterwards puts the menu back. The routine
 * playGuides loads each guide, has replaceMenuScene hide the menu once the first one is ready,
 * builds the hero and waits for the director to finish. The end of the routine and the close
 * button both go through Close, and closing then stops the routine and undoes the changes.
 * menuIsReplaced tells whether there is anything to undo, since the player may leave before the
 * first guide has loaded.
 */
#include "game/ui/tutorials/UiCanvas_Guides.hpp"

#include "engine/animation/Animator.hpp"
#include "engine/animation/Timeline.hpp"
#include "engine/base/Registration.hpp"
#include "engine/graphics/CameraBrain.hpp"
#include "engine/graphics/Graphics.hpp"
#include "engine/graphics/VirtualCamera.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/LevelController.hpp"
#include "game/meta/screens/home/NavigationBar.hpp"
#include "game/persistence/save/DataHandler.hpp"
#include "game/presentation/cameras/CameraController.hpp"
#include "game/presentation/characters/CharacterRenderer.hpp"
#include "game/presentation/characters/RuntimeTextureAtlaser.hpp"
#include "game/presentation/world/CurveController.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/skills/GadgetData.hpp"
#include "game/services/analytics/Analytics.hpp"
#include "game/ui/events/EventHandlerBase.hpp"
#include "game/ui/menus/MainMenuCamera.hpp"
#include "game/ui/menus/MenuCharController.hpp"
#include "game/ui/screens/GUIPanels.hpp"
#include "game/ui/tutorials/GuideInfo.hpp"
#include "game/ui/tutorials/TutorialBlocker.hpp"
#include "game/util/gameplay/Gval.hpp"
#include "game/util/scene/SceneTools.hpp"

#include <algorithm>
#include <utility>

COMPONENT(UiCanvas_Guides, GUIPanel);
COMPONENT(GuideInfo, engine::Component);

namespace {

constexpr std::string_view pictureFog = "IMAGE_BASED_FOG_ON";

// Each part may be missing and is then skipped. The shadow is switched on its own, in addition to
// the hero's object.
void showMenuScene(bool shown) {
  if (MainMenuCamera::instance) MainMenuCamera::instance->Theme_Background->object().setActive(shown);
  if (!Gval::playerTransform) return;
  Gval::playerTransform->object().setActive(shown);
  if (const auto hero = Gval::playerTransform->getComponent<MainCharacterController>(); hero && hero->Shadow)
    hero->Shadow->setActive(shown);
}

// Runs the assembly to its end at once, so that the guide starts with a complete hero.
void assembleGuideHero(const GuideInfo& guide) {
  // Limits the loop, so that a job that never finishes cannot hang the game. If jobs are left
  // after five updates, an error is logged and the guide plays with what has been built.
  constexpr int mostSteps = 5;
  const ResLoad& resources = *ResLoad::instance;
  // This also takes the texture of the menu's hero, so replaceMenuScene must have hidden that hero
  // before.
  resources.runtimeTextureAtlaser->DestroyAllAtlases();
  const GadgetItem* const gadget =
      guide.GadgetID.empty() ? nullptr : resources.GeneralConfigs->GadgetData->GetGadget(guide.GadgetID);
  JobQueue jobs;
  guide.CharacterRenderer->Init(Character::Mabbet, jobs, resources.runtimeTextureAtlaser, {}, {}, -1, -1, gadget);
  for (int step = 0; step < mostSteps && !jobs.AllDone(); ++step) jobs.Update(JobQueue::MaxSecondsPerFrame);
  if (!jobs.AllDone()) Log::WriteError("Endless loop");
}

// The texture of the menu's hero was destroyed together with the atlases.
void rebuildMenuHero() {
  // Without a hero in the menu there is nothing to rebuild.
  if (!Gval::playerTransform || !Gval::playerTransform->getComponent<MainCharacterController>()) return;
  const engine::Ref<engine::Transform> hero = LevelController::InstantiatePlayer(
      DataHandler::instance->SelectedCharacter(), AccessoryType::None, true, CharacterType::Player);
  if (MainMenuCamera::instance) MainMenuCamera::instance->MenuCharacterController->ResetCharacters(false);
  engine::Animator& animator = *hero->getComponent<MainCharacterController>()->MyAnimator;
  animator.setTrigger("Idle");
  // A step of no time makes the trigger take effect now, so the new hero is not shown in another
  // pose first.
  animator.step(0);
}

}  // namespace

void UiCanvas_Guides::init(const PanelArgs& args, const LinkedLoads&) {
  startRunAfterClose = panelArg<bool>(args, 0);
  singleGuide = panelArg<GUIDE>(args, 1);
  NavigationBar::SetVisible(false);
  // Without a parent, the holder stands in the scene at the origin and no longer belongs to this
  // screen, so closing has to destroy it separately.
  ModelHolder->setParent({}, false);
  ModelHolder->setLocalPosition({});
  playing = startRoutine(playGuides());
}

void UiCanvas_Guides::show() {
  CurveController::Reset();
  if (CurveController::Instance) CurveController::Instance->setEnabled(false);
}

void UiCanvas_Guides::replaceMenuScene() {
  // Only the first guide may do this. A second pass would read the fog keyword after it was
  // switched off: if the menu had fog, menuHadPictureFog would change from true to false and the
  // fog would not come back.
  if (std::exchange(menuIsReplaced, true)) return;
  camera.take(cullingMask, cameraDepth);
  menuHadPictureFog = engine::Graphics::isGlobalKeywordEnabled(pictureFog);
  engine::Graphics::setGlobalKeyword(pictureFog, false);
  showMenuScene(false);
}

void UiCanvas_Guides::bringBackMenuScene() {
  // If no guide was ever shown, the menu is untouched and its hero still has its texture, so
  // nothing is restored or rebuilt.
  if (!std::exchange(menuIsReplaced, false)) return;
  camera.giveBack();
  engine::Graphics::setGlobalKeyword(pictureFog, menuHadPictureFog);
  showMenuScene(true);
  rebuildMenuHero();
  // Cuts to the menu's camera at once: if the player has skipped the guide, this frame's cameras are placed already.
  if (CameraController::instance) CameraController::instance->cameraBrain->step(0);
}

engine::Routine UiCanvas_Guides::playGuides() {
  // None plays the guides from 1 to guideCount, here 1 and 2. A single guide with the value 2
  // makes the loop run from 2 to 2. The values of GUIDE must therefore be consecutive from 1, and
  // guideCount must grow with them.
  const bool all = singleGuide == GUIDE::None;
  const std::int32_t last = all ? guideCount : engine::toInt(singleGuide);
  for (std::int32_t number = all ? 1 : last; number <= last; ++number) {
    const auto guide = static_cast<GUIDE>(number);
    ViewBlocker->setActive(menuIsReplaced);  // until the first guide stands, the menu's scenery stays
    Tools::DestroyChildren(ModelHolder);
    Analytics::Instance->TutorialVideoShown(guide);
    const AsyncLoadPtr load = ResLoad::LoadBundleAssetAsync<engine::Transform>(
        "Templates/Menu/Guides/" + engine::nameOf(guide), ResLoad::TemplateExtension);
    co_await engine::nextFrame;
    co_await loaded(load);

    // This also applies to a guide that cannot be shown. Otherwise the race button would open this screen again and
    // again.
    GuideHolder::guide = guide;
    if (!load->transform() || !load->transform()->getComponent<GuideInfo>()) {
      // One guide that cannot be shown ends the whole series, and the race is not started.
      startRunAfterClose = false;
      break;
    }
    // Must come before assembleGuideHero, which destroys the atlases that the menu's hero is drawn
    // with.
    replaceMenuScene();
    const auto info = engine::instantiate(&load->transform()->object(), ModelHolder)->getComponent<GuideInfo>();
    assembleGuideHero(*info);
    CameraLoan::bindTo(*info->director);
    info->director->play();
    ViewBlocker->setActive(false);
    // Waits a frame before the first question, so isPlaying is not asked in the same frame as
    // play(). If the player closes the screen, closing stops the routine during one of these
    // waits.
    do co_await engine::nextFrame;
    while (info->director->isPlaying());
  }
  Close();
}

void UiCanvas_Guides::closing() {
  // Comes first, because the routine would otherwise go on using ModelHolder after it is
  // destroyed.
  stopRoutine(playing);
  // The player may have skipped the guide before it began.
  GuideHolder::guide = std::max(GuideHolder::guide, singleGuide);
  // Hidden at once, so that the guide cannot be seen together with the menu if the destruction
  // takes effect later.
  ModelHolder->object().setActive(false);
  engine::destroy(&ModelHolder->object());
  bringBackMenuScene();
  Main::instance->RuntimeStatisticsValues->isLevelStartInstant = false;
  // Sent after the menu has been restored, so the handler finds the menu's own camera and hero
  // again.
  if (startRunAfterClose) EventHandlerBase::_instance->DefaultBehaviour(Quennet::Input::ID::Button_Menu_Multiplayer);
  TutorialBlocker::SetActive(true);
}
