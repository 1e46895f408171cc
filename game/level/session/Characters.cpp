// Creates all characters: for the menu, for other screens and for the race.

#include "engine/animation/Animator.hpp"
#include "engine/scene/SceneObject.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/LevelController.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/opponents/bots/AutopilotController.hpp"
#include "game/opponents/ghosts/GhostDataReader.hpp"
#include "game/opponents/ghosts/GhostDataRecorder.hpp"
#include "game/opponents/ghosts/GhostPlaybackController.hpp"
#include "game/opponents/ghosts/Multiplayer.hpp"
#include "game/persistence/save/DataHandler.hpp"
#include "game/presentation/characters/CharacterInfoAsset.hpp"
#include "game/presentation/characters/CharacterRendererAsset.hpp"
#include "game/presentation/characters/ShadowController.hpp"
#include "game/presentation/characters/SimpleTargetFollower.hpp"
#include "game/presentation/world/ViewPoint.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "game/ui/menus/MainMenuCamera.hpp"
#include "game/ui/menus/MenuCharController.hpp"
#include "game/ui/screens/GUIPanels.hpp"
#include "game/util/gameplay/Gval.hpp"

namespace {

engine::Ref<engine::SceneObject> copyOfTemplate(const std::string& name) {
  return engine::instantiate(
      &ResLoad::LoadBundleAsset<engine::Transform>("Templates/" + name, ResLoad::TemplateExtension)->object());
}

// Returns the one player body, which is created on the first call and then kept across scenes.
// Because the body outlives a level, the current level is given the reference on every call.
MainCharacterController& selectedCharacter() {
  if (!Gval::playerTransform) {
    Gval::SetPlayerTransform(&copyOfTemplate("MainCharacter")->transform());
    engine::keepAcrossScenes(&Gval::playerTransform->object());
  }
  MainCharacterController& brain = *Gval::playerTransform->getComponent<MainCharacterController>();
  if (LevelController::instance) LevelController::instance->MainCharacterController_ = brain;
  return brain;
}

// Unlike `selectedCharacter`, makes a new copy on every call and does not register it with the
// level, so the player's reference stays untouched.
MainCharacterController& otherCharacter() {
  MainCharacterController& brain = *copyOfTemplate("MainCharacter")->getComponent<MainCharacterController>();
  brain.setEnabled(false);
  // The curve of the world follows only the player.
  brain.getComponent<ViewPoint>()->setEnabled(false);
  return brain;
}

void placeInMenu(MainCharacterController& brain, bool isSelected) {
  const engine::Ref<MenuCharController> stage = MainMenuCamera::instance->MenuCharacterController;
  // Only the selected character is put on the stage, and only while the home panel is active or
  // loading. In other cases its parent stays as it was.
  if (isSelected && stage && GUIPanels::instance->isPanelActiveOrLoading(GUIPANEL::UiCanvas_Home))
    brain.transform().setParent(&stage->characterTeleportSlots->transform());
  brain.MyAnimator->setTrigger(MovementController::IdleId);
  brain.SetCapeTrigger(MovementController::IdleId);
  brain.DisableCharacter();
}

}  // namespace

// Takes a body, settles which character it shows, replaces its visuals and then adds stats and
// shadow. The menu and bot steps come last because they switch the finished character off or on.
// For a character that is not selected, a `character` of None is passed on as it is, since the
// saved choice is read only for the selected one.
LevelController::TransformRef LevelController::InstantiatePlayer(Character character,
    AccessoryType /*accessoryOverride*/,
    bool isSelected,
    CharacterType characterType,
    bool clearPreviousAtlases,
    bool asyncMeshCombine,
    std::int32_t overrideBodyColorIndex,
    std::int32_t overrideSkinIndex,
    std::string_view /*gadget*/,
    bool /*forceGadgetDisplay*/) {
  MainCharacterController& brain = isSelected ? selectedCharacter() : otherCharacter();
  brain.characterType = characterType;
  brain.BasicRunner->IsPlayerController = characterType == CharacterType::Player;
  if (isSelected) {
    DataHandler& save = *DataHandler::instance;
    // Runs before the fallback below, so with None both saved and passed, Mabbet is stored and
    // then used. A character that was passed in is used without being written to the save here.
    if (save.SelectedCharacter() == Character::None) save.setSelectedCharacter(Character::Mabbet);
    if (character == Character::None) character = save.SelectedCharacter();
  }

  // The selected body is reused, so it may still carry the visuals of an earlier call; they would
  // otherwise remain beside the new ones.
  if (brain.Visuals) engine::destroy(&brain.Visuals->object());
  brain.InitCharacterController(character);
  brain.InitCharacterVisuals(ResLoad::instance->GetCharacterInfo(character).defaultAccessory,
      clearPreviousAtlases,
      asyncMeshCombine,
      {},
      {},
      overrideBodyColorIndex,
      overrideSkinIndex);
  brain.SetStat();
  attachShadow(brain);

  if (MainMenuCamera::instance) placeInMenu(brain, isSelected);
  // Must follow the menu step, which disables the character, so that a bot in a level ends up
  // enabled. The component test keeps a body from getting a second autopilot.
  if (characterType == CharacterType::Bot && instance && !brain.getComponent<AutopilotController>()) {
    brain.object().addComponent<AutopilotController>();
    brain.EnableCharacter();
    brain.ActiveController->ControlState = CONTROLSTATE::FullControl;
  }
  return &brain.transform();
}

// The shadow is a separate object, created once per character and then reused, so repeated calls
// on the player's body do not pile up shadows. Both of its components need the target set.
void LevelController::attachShadow(MainCharacterController& character) {
  if (!character.Shadow) character.Shadow = copyOfTemplate("MainCharacterShadow");
  character.Shadow->getComponent<SimpleTargetFollower>()->Target = &character.transform();
  character.Shadow->getComponent<ShadowController>()->Target = &character.transform();
}

void LevelController::FillCustomizationChoices(
    GhostDataRecorder& ghostDataRecorder, const engine::Asset<CharacterRendererAsset>& rendererAsset) {
  // Without an asset, the choices already in the header stay unchanged.
  if (!rendererAsset) return;
  Quennet::GhostData::MetaData& header = ghostDataRecorder.metaData;
  rendererAsset->FillCustomizationChoicesToBytes(
      header.customizationSlotChoices.data(), header.customizationSlotColors.data(), header.CustomizationSlotCount, 1);
}

// Creates ghosts that play random recordings, either on full character bodies or on copies of the
// playback template. An `amount` of zero or less gives an empty list.
std::vector<engine::Ref<engine::SceneObject>> LevelController::SpawnGhostPlaybackControllers(
    std::int32_t amount, bool isMainChar) {
  constexpr std::int32_t spotsPerCycle = Multiplayer::MULTIPLAYER_SPOTS_PER_CYCLE;
  const auto newBody = [](Character character) {
    constexpr bool isSelected = false, clearPreviousAtlases = false, asyncMeshCombine = true;
    return engine::Ref(&InstantiatePlayer(
        character, AccessoryType::None, isSelected, CharacterType::Ghost, clearPreviousAtlases, asyncMeshCombine)
                            ->object());
  };
  std::vector<engine::Ref<engine::SceneObject>> ghosts;
  std::vector<Quennet::GhostData::EventType> events;
  for (std::int32_t i = 0; i < amount; ++i) {
    // Fills every spot of one cycle before the next begins: with 4 spots per cycle, index 6 gets
    // spot 2 in cycle 1.
    const std::int32_t spot = i % spotsPerCycle, cycle = i / spotsPerCycle;
    const auto reader =
        std::make_shared<GhostDataReader>(GhostDataRecorder::CreateRandom(10, 500, events, spot, 0).Serialize(), false);
    // Read back from the recording, so that the body and the playback use the same character.
    const auto character = static_cast<Character>(reader->metaData.characterId);

    const engine::Ref<engine::SceneObject> ghost =
        isMainChar ? newBody(character) : copyOfTemplate("GhostPlaybackController");
    // A full body has no playback controller of its own, so it is added here; `Init` is called on
    // that component below. The other template has to bring one with it.
    if (isMainChar) {
      ghost->getComponent<MainCharacterController>()->DisableShadow();
      ghost->addComponent<GhostPlaybackController>();
    }
    ghost->transform().setPosition(
        GhostPlaybackController::GetStartPos(cycle, spot, RaceModule::Instance()->roundsPassed));
    ghost->getComponent<GhostPlaybackController>()->Init(reader, character, AccessoryType::None, isMainChar, 0, 0);
    ghosts.push_back(ghost);
  }
  return ghosts;
}
