/*
 * Builds a podium scene from character models and lets a timeline play it. Opening the panel
 * borrows the scene's camera, fills the slots with characters and then starts the timeline, whose
 * signals make each character dance. The player takes a slot only if the last recorded placement
 * reaches the podium; otherwise a label shows that placement. The panel's two own cameras are
 * detached from it, so enabling, disabling and closing have to handle them explicitly.
 */
#include "game/ui/race/UiCanvas_MultiplayerPodiumScreen.hpp"

#include "engine/animation/Animator.hpp"
#include "engine/animation/SignalReceiver.hpp"
#include "engine/animation/Timeline.hpp"
#include "engine/base/Registration.hpp"
#include "engine/graphics/Camera.hpp"
#include "engine/time/Time.hpp"
#include "engine/ui/Label.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/level/LevelController.hpp"
#include "game/opponents/race/MultiplayerController.hpp"
#include "game/persistence/save/DataHandler.hpp"
#include "game/presentation/characters/CharacterRenderer.hpp"
#include "game/presentation/world/CurveController.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/ui/screens/GUIPanels.hpp"
#include "game/ui/text/Loc.hpp"
#include "game/ui/text/TextIds.hpp"

COMPONENT(UiCanvas_MultiplayerPodiumScreen, GUIPanel);

namespace {

// Used when no placement is recorded. It is larger than the place of any slot on a podium with
// fewer than 100 slots, so the player then gets none.
constexpr std::int32_t unknownPlacement = 100;

std::int32_t lastPlacement() {
  const std::vector<std::uint8_t>& placements = Main::instance->RuntimeStatisticsValues->multiplayerPlacements;
  return placements.empty() ? unknownPlacement : placements.back();
}

// Inserts the player among the placed opponents, and removes the last one. Returns false if they have no such slot.
bool takeSlotFromOpponents(std::size_t slot) {
  const engine::Ref<LevelController> level = LevelController::instance;
  if (!level || !level->multiplayerController) return false;
  auto& placed = level->multiplayerController->placements;
  if (slot >= placed.size()) return false;
  // The new entry pushes the later ones back, and pop_back restores the length: A, B, C with slot
  // 1 becomes A, new entry, B. The range check above has to come first, as it also rules out an
  // empty list.
  placed.emplace(placed.begin() + static_cast<std::ptrdiff_t>(slot));
  placed.pop_back();
  return true;
}

// Returns the number of the dance: the player's choice, or that of the place.
std::int32_t podiumDance(const MainCharacterController& character, std::int32_t place) {
  // Without a renderer or its asset there is no choice to read, so the dance follows the place.
  if (!character.characterRenderer || !character.characterRenderer->rendererAsset) return place;
  const CharacterRendererAsset& looks = *character.characterRenderer->rendererAsset;
  const auto& dances = looks.FindCustomizationSlot(CustomatizationType::WinAnimation);
  // An equipped value equal to an empty IntValues counts as no choice made.
  if (dances.choiceIndexEquippedSaveValue == IntValues{}) return place;
  // Dance numbers are one higher than the saved choice: choice 2 gives dance 3.
  const std::int32_t chosen = dances.savedChoice() + 1;
  return chosen < std::ssize(looks.customizationSlots) ? chosen : place;
}

}  // namespace

void UiCanvas_MultiplayerPodiumScreen::init(const PanelArgs&, const LinkedLoads&) {
  // Has to be matched by giveBack, which closing calls.
  camera.take(cullingMask, cameraDepth);
  // Once detached, the cameras no longer follow the panel's transform, its active state or its
  // destruction.
  for (const auto own : {PanelCamera, ModelCamera})
    if (own) own->transform().setParent({});
  ModelCamera->transform().setLocalScale(engine::Vector3::one);

  // The slots are filled before the timeline plays, because this step replaces the reactions to
  // the timeline's signals.
  const bool onPodium = fillSlots();
  NotOnPodiumText->object().setActive(!onPodium);
  // The text is set even if the player is on the podium; the label is merely inactive then. A last
  // placement of 5 gives a text that starts with "5. ".
  NotOnPodiumText->setText(
      std::to_string(lastPlacement()) + ". " + Loc::getString(Loc::ID::txt_you_without_exclamation));
  CameraLoan::bindTo(*director);
  director->play();
}

// Returns true if the player is on the podium.
bool UiCanvas_MultiplayerPodiumScreen::fillSlots() {
  engine::SignalReceiver& signals = *director->getComponent<engine::SignalReceiver>();
  // Slots and signals are matched by index, so with unequal counts no slot is filled, and the
  // label for a player off the podium appears.
  if (signals.reactionCount() != std::ssize(animatorsToChange)) {
    Log::WriteError("Mismatch between animators to change count and Signal receiver count");
    return false;
  }
  bool playerPlaced = false;
  std::int32_t place = 0;
  for (std::size_t slot = 0; slot < animatorsToChange.size(); ++slot) {
    const std::vector<engine::SignalCall>& calls = signals.reaction(static_cast<int>(slot)).calls;
    // A slot is used only if its signal makes a single call, and that to the slot's own object. A
    // skipped slot does not use up a place, so the place can be lower than slot + 1.
    if (calls.size() != 1 || calls[0].target != animatorsToChange[slot]) continue;
    // The place is raised for each slot that gets here, before the comparison. With a last
    // placement of 2, place 1 fails the comparison, place 2 takes its slot, and place 3 is stopped
    // by playerPlaced. takeSlotFromOpponents comes last because it changes the opponents' list and
    // must run only when the other conditions hold.
    const bool isPlayer = ++place >= lastPlacement() && !playerPlaced && takeSlotFromOpponents(slot);
    playerPlaced |= isPlayer;
    placeCharacter(signals, slot, place, isPlayer);
  }
  return playerPlaced;
}

void UiCanvas_MultiplayerPodiumScreen::placeCharacter(
    engine::SignalReceiver& signals, std::size_t slot, std::int32_t place, bool isPlayer) {
  if (isPlayer) {
    PlacementTexts.at(slot)->setText(Loc::getString(Loc::ID::txt_you_without_exclamation));
    PlacementTexts.at(slot)->setColor({1, 0.9254902f, 0, 1});
  }
  // Slots without the player all get the same model.
  const Character model = isPlayer ? DataHandler::instance->SelectedCharacter() : Character::CustomBrinmo;
  engine::Transform& body =
      *LevelController::InstantiatePlayer(model, AccessoryType::None, false, CharacterType::Ghost);
  MainCharacterController& character = *body.getComponent<MainCharacterController>();
  // The model is a runner made for the level. Its controllers and its main component are switched
  // off, since here it only stands in its slot and is moved by the animator.
  character.DisableAllControllers();
  character.setEnabled(false);
  character.DisableShadow();
  body.setParent(characterPositions.at(slot), false);
  // Position and rotation are cleared after the change of parent, so that they are relative to the
  // slot and the character stands exactly on it.
  body.setLocalPosition({});
  body.setLocalRotation({});

  const engine::Ref<engine::Animator> animator = character.MyAnimator;
  animator->resetTriggers();
  animator->setController(customBrinmoRuntimeController);
  // The reaction runs later, when the timeline sends the signal, so it holds its own reference to
  // the animator and a dance number worked out now. It takes the place of the call that fillSlots
  // checked.
  signals.replaceReaction(static_cast<int>(slot), [animator, dance = isPlayer ? podiumDance(character, place) : place] {
    animator->setInt("Position", dance);
    animator->setTrigger("Start");
  });
}

void UiCanvas_MultiplayerPodiumScreen::show() {
  CurveController::Reset();
  if (CurveController::Instance) CurveController::Instance->setEnabled(false);
}

void UiCanvas_MultiplayerPodiumScreen::onFrame() {
  constexpr float enableCloseTime = 5;
  // Unscaled time lets the five seconds pass even if the game's time is slowed or stopped.
  activeTimer += engine::Time::unscaledFrameTime();
  if (activeTimer >= enableCloseTime) TapToCloseRect->setActive(true);
}

void UiCanvas_MultiplayerPodiumScreen::onEnable() {
  for (const auto own : {PanelCamera, ModelCamera})
    if (own) own->object().setActive(true);
}

void UiCanvas_MultiplayerPodiumScreen::onDisable() {
  // While the application quits, the cameras are left alone.
  for (const auto own : {PanelCamera, ModelCamera})
    if (own && !MainBase::quitting) own->object().setActive(false);
}

void UiCanvas_MultiplayerPodiumScreen::closing() {
  // The scene's camera gets its settings back, and the panel's own cameras are destroyed here
  // because they would outlive the panel as detached objects.
  camera.giveBack();
  for (const auto own : {PanelCamera, ModelCamera})
    if (own) engine::destroy(&own->object());
}

void UiCanvas_MultiplayerPodiumScreen::closeButton_Clicked() {
  GUIPanels& screens = *GUIPanels::instance;
  if (Main::instance->gameState() == GAMESTATE::Game) {
    screens.TryChangeBackgroundToOverlayCamera();
    screens.ShowGUIPanel(GUIPANEL::UiCanvas_MultiplayerRewardScreen);
  } else {
    screens.DestroyBackground();
    screens.ShowGUIPanel(GUIPANEL::UiCanvas_Home);
  }
}
