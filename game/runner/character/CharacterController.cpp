/*
 * Builds a character's body from a model asset and then dresses, colours and animates it.
 * InitCharacterController must run first: it copies the model and fills the fields for the marked
 * places, which later methods use as parents or parts. Accessories and vehicles are loaded by
 * routines that wait for their template before they attach a copy. These steps meet in shared
 * fields: the accessory's renderer fills the last material slot, and a change of vehicle swaps the
 * animator controller and then sets the accessory's animator states again.
 */
#include "game/runner/character/CharacterController.hpp"

#include "engine/animation/Animator.hpp"
#include "engine/base/Registration.hpp"
#include "engine/graphics/MeshRenderer.hpp"
#include "engine/graphics/SkinnedMeshRenderer.hpp"
#include "engine/time/Scheduler.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/core/ObjectGlobalInfoBase.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/LevelController.hpp"
#include "game/level/effects/EffectPlayer.hpp"
#include "game/presentation/characters/AccessoriesAsset.hpp"
#include "game/presentation/characters/CharacterInfoAsset.hpp"
#include "game/presentation/characters/CharacterModelAsset.hpp"
#include "game/presentation/characters/CharacterRenderer.hpp"
#include "game/presentation/characters/RuntimeTextureAtlaser.hpp"
#include "game/runner/character/AnimationClipOverrides.hpp"
#include "game/runner/movement/RunnerAnimatorIds.hpp"
#include "game/util/scene/AnimatorExtensions.hpp"
#include "game/util/scene/TransformExtensions.hpp"

#include <algorithm>

using engine::Animator;
using engine::Asset;
using engine::Ref;
using engine::Transform;
using engine::Vector3;
using TransformExtensions::ResetTransform;

namespace MabbetRozadev {

COMPONENT(CharacterController, engine::Behaviour);

namespace {

Ref<Transform> copyBelow(Ref<Transform> original, Ref<Transform> parent) {
  return engine::instantiate(original->object(), parent)->transform();
}

AsyncLoadPtr loadTemplateAsync(const std::string& name) {
  return ResLoad::LoadBundleAssetAsync<Transform>("Templates/" + name, ResLoad::TemplateExtension);
}

// Prefers an item that the model already has below the marker, which keeps its own placement.
// Otherwise it loads the template for `side` before it returns and places a copy there. The item
// stays inactive until SetItemHighJumpEnabled; the result is null if the template cannot be
// loaded.
Ref<Animator> hiddenHighJumpItem(Transform& marker, const std::string& side) {
  Ref<Transform> item = marker.child(0);
  if (!item) {
    const auto original =
        ResLoad::LoadBundleAsset<Transform>("Templates/Characters/Item_High_Jump_" + side, ResLoad::TemplateExtension);
    if (!original) return {};
    item = copyBelow(original, marker);
    ResetTransform(item);
    item->rotate({0, 0, -90});
  }
  item->object().setActive(false);
  return item->getComponent<Animator>();
}

// Clears triggers that are still pending, so that an older one cannot start its transition after
// the new one.
void fireAlone(Ref<Animator> animator, std::int32_t trigger) {
  if (!animator) return;
  animator->resetTriggers();
  animator->setTrigger(trigger);
}

}  // namespace

void CharacterController::onCreate() { MyTransform = transform(); }

// --- creating the body

void CharacterController::InitCharacterController(Character selectedChar) {
  characterModelAsset = ResLoad::instance->GetCharacterInfo(selectedChar).characterModelAsset;
  currentCharacter = selectedChar;
  Visuals = copyBelow(characterModelAsset->model, transform());
  MainModel = Visuals->child(0);
  MyAnimator = Visuals->getComponent<Animator>();
  // The markers only name places. Once takeMarker has stored the transform, the marker component
  // can go, while its object stays because the fields refer to it.
  for (const auto marker : Visuals->object().getComponentsInChildren<ObjectGlobalInfoBase>(true)) {
    takeMarker(*marker);
    engine::destroy(Ref<Component>(marker));
  }
}

// Stores the place under its type. Some places also get an object at once: the high jump markers
// their items, and the hand, sword and gun markers a copy of the weapon.
void CharacterController::takeMarker(const ObjectGlobalInfoBase& marker) {
  Transform& place = marker.transform();
  // The weapon at the right hand is created hidden and keeps the placement it was copied with. The
  // one at a sword or gun marker is visible and is aligned with its place; the angles come after
  // the reset so that they are not lost.
  const auto holdWeapon = [&](bool shown) {
    if (!characterModelAsset->hitWeapon) return;
    CharacterWeapon = copyBelow(characterModelAsset->hitWeapon, place);
    CharacterWeapon->object().setActive(shown);
    if (!shown) return;
    ResetTransform(CharacterWeapon);
    CharacterWeapon->setLocalEulerAngles({0, 90, 90});
  };
  switch (marker.globalType) {
    case GLOBALTYPE::CharacterObject_Antenna: Antenna = place; break;
    case GLOBALTYPE::CharacterObject_HeadAccessory: HeadAccessory = place; break;
    case GLOBALTYPE::CharacterObject_BackpackBone: BackpackBone = place; break;
    case GLOBALTYPE::CharacterObject_LeftHand: LeftHand = place; break;
    case GLOBALTYPE::CharacterObject_GasMaskParent: GasMaskParent = place; break;
    case GLOBALTYPE::CharacterObject_CapeParent: CapeParent = place; break;
    case GLOBALTYPE::CharacterObject_VehicleParent: VehicleParent = place; break;
    case GLOBALTYPE::CharacterObject_ZiplineHanger: ziplineHanger = place; break;
    case GLOBALTYPE::CharacterObject_ItemHighJumpLeft: ItemHighJumpLeft = hiddenHighJumpItem(place, "Left"); break;
    case GLOBALTYPE::CharacterObject_ItemHighJumpRight: ItemHighJumpRight = hiddenHighJumpItem(place, "Right"); break;
    case GLOBALTYPE::CharacterObject_RightHand: RightHand = place; return holdWeapon(false);
    case GLOBALTYPE::CharacterObject_SwordParent: SwordParent = place; return holdWeapon(true);
    case GLOBALTYPE::CharacterObject_GunParent: GunParent = place; return holdWeapon(true);
    default: Log::WriteError("Unhandled character object identifier " + engine::nameOf(marker.globalType));
  }
}

void CharacterController::InitCharacterVisuals(AccessoryType accessoryToAdd,
    bool clearPreviousAtlases,
    bool asyncMeshCombine,
    const Choices& slotChoices,
    const Choices& colorChoices,
    std::int32_t overrideBodyColorIndex,
    std::int32_t overrideSkinIndex,
    const GadgetItem* gadget) {
  // Needs the `Visuals` from InitCharacterController. The renderer must be looked up before the
  // meshes are combined, since TryCombineCharacterMesh stops with an error without it.
  characterRenderer = Visuals->getComponent<CharacterRenderer>();
  TryCombineCharacterMesh(slotChoices,
      colorChoices,
      clearPreviousAtlases,
      asyncMeshCombine,
      overrideBodyColorIndex,
      overrideSkinIndex,
      gadget);
  // `None` is not passed on, so this call leaves an accessory that is already there in place.
  if (accessoryToAdd != AccessoryType::None) LoadAccessory(accessoryToAdd);
}

void CharacterController::TryCombineCharacterMesh(const Choices& overrideSlotChoices,
    const Choices& overrideColorChoices,
    bool clearPreviousAtlases,
    bool asyncMeshCombine,
    std::int32_t overrideBodyColorIndex,
    std::int32_t overrideSkinIndex,
    const GadgetItem* gadget) {
  constexpr int mostSteps = 5;
  if (!characterRenderer) return Log::WriteError("CharacterRenderer was null");
  const Ref<RuntimeTextureAtlaser> atlaser = ResLoad::instance->runtimeTextureAtlaser;
  // Must come before Init, which gets the same atlaser; afterwards it would also destroy the
  // atlases of this character.
  if (clearPreviousAtlases) atlaser->DestroyAllAtlases();

  // This queue ends with the method, so its jobs must be finished here. It takes them if no
  // asynchronous work was asked for, and also if there is no level whose queue could run them
  // later.
  JobQueue atOnce;
  characterRenderer->Init(currentCharacter,
      asyncMeshCombine && LevelController::instance ? LevelController::instance->MyJobQueue : atOnce,
      atlaser,
      overrideSlotChoices,
      overrideColorChoices,
      overrideBodyColorIndex,
      overrideSkinIndex,
      gadget);
  // Five updates at most keep a job that never finishes from blocking the game; what is left then
  // is reported as an error. When the level's queue has the jobs, this one has received none.
  for (int step = 0; step < mostSteps && !atOnce.AllDone(); ++step) atOnce.Update(JobQueue::MaxSecondsPerFrame);
  if (!atOnce.AllDone()) Log::WriteError("Endless loop");
}

void CharacterController::SetScale(float scale) {
  // Scales only the first child of `Visuals`, so objects beside it keep their size.
  if (MainModel) MainModel->setLocalScale(Vector3::one * scale);
}

// --- the shadow

void CharacterController::EnableShadow(const Vector3& shadowPos) {
  if (!Shadow) return;
  Shadow->setActive(true);
  // Only x and z follow the character: with the ground at 0, a position of (2, 3, 40) puts the
  // shadow at (2, 0, 40).
  Shadow->transform().setPosition({shadowPos.x, LevelController::GetGroundYPos(), shadowPos.z});
  ResetTransform(Shadow->transform().child(0));
}

void CharacterController::DisableShadow() {
  if (Shadow) Shadow->setActive(false);
}

void CharacterController::SetShadowMenu() {
  // Moves only the visible part back to the shadow's origin. It neither shows the shadow nor puts
  // it on the ground.
  if (Shadow) Shadow->transform().child(0)->setLocalPosition({});
}

// --- accessories and materials

void CharacterController::LoadAccessory(AccessoryType type) {
  if (type == AccessoryType::COUNT)
    return Log::WriteError("Tried to load AccessoryType.COUNT for " + engine::nameOf(currentCharacter));
  // The type is stored when a load is requested, not when it ends. So a repeated request for a
  // type that is still loading returns here if an older accessory is still worn, and the load goes
  // on; without one, the load starts again.
  if (type == currentAccessoryType && CurrentAccessory) return;
  // Forgets the old renderer at once, so that an InitMaterials during the load does not fill the
  // last slot from an accessory about to be replaced.
  CurrentAccessoryRenderer = nullptr;
  currentAccessoryType = type;
  // Without this, an earlier load that ends late could put its accessory on over the newer choice.
  AccessoryLoaderHandle.kill();
  if (type != AccessoryType::None)
    AccessoryLoaderHandle = engine::Scheduler::shared().start(loadAccessory(type));
  else if (CurrentAccessory)
    engine::destroyNow(CurrentAccessory->object());
}

engine::Routine CharacterController::loadAccessory(AccessoryType type) {
  const AsyncLoadPtr load = loadTemplateAsync("Accessories/" + engine::nameOf(type));
  co_await loaded(load);
  if (!load->transform()) co_return Log::WriteError("Accessory not found: " + engine::nameOf(type));
  if (type > AccessoryType::COUNT) Log::WriteError("Unhandled AccessoryType " + engine::nameOf(type));

  // The old accessory is removed only now, after the new one has been loaded, so the character is
  // not bare in the meantime.
  if (CurrentAccessory) engine::destroyNow(CurrentAccessory->object());
  // Only a gas mask goes to the face, and only if the model marks a place there. Everything else
  // hangs on `CapeParent`.
  const bool onFace = type == AccessoryType::Gas_Mask && GasMaskParent;
  CurrentAccessoryRenderer = CurrentAccessory = copyBelow(load->transform(), onFace ? GasMaskParent : CapeParent);
  ResetTransform(CurrentAccessory);
  // A cape has its own animator, which starts in idle. Its second child, if present, replaces the
  // root as the part that provides the material.
  if (type == AccessoryType::Cape) {
    CapeAnimator = CurrentAccessory->getComponent<Animator>();
    SetCapeTrigger(RunnerAnimatorIds::IdleId);
    if (const auto cloth = CurrentAccessory->child(1)) CurrentAccessoryRenderer = cloth;
  }
  // Before InitMaterials has run there is nothing to update, as it will pick up
  // `CurrentAccessoryRenderer` itself. Later, the last slot is emptied first, so that an accessory
  // without a material does not leave the previous one there.
  if (!materialsInitialized) co_return;
  materials.back() = originalMaterials.back() = nullptr;
  GetMaterialFromTransform(MaterialSlots - 1, CurrentAccessoryRenderer);
}

void CharacterController::SetAnimatorStatesForAccessory(AccessoryType type) {
  // Writes each flag as true or false, so the states of the previous accessory are cleared as
  // well. EquipVehicle and DestroyVehicle repeat this after they change the controller.
  const auto set = [&](std::int32_t parameter, AccessoryAppearanceFlags flag) {
    MyAnimator->setBool(parameter, ResLoad::instance->accessoriesAsset->HasAppearanceFlag(type, flag));
  };
  set(RunnerAnimatorIds::RemoveEyelidsID, AccessoryAppearanceFlags::RemoveEyelids);
  set(RunnerAnimatorIds::RemoveEyesID, AccessoryAppearanceFlags::RemoveEyes);
  set(RunnerAnimatorIds::FreezeEyelidMotionID, AccessoryAppearanceFlags::FreezeEyelidMotion);
}

void CharacterController::SetItemHighJumpEnabled(bool enabled) {
  for (const Ref<Animator> item : {ItemHighJumpLeft, ItemHighJumpRight})
    if (item) item->object().setActive(enabled);
}

void CharacterController::InitMaterials() {
  const auto secondChild = [](Ref<Animator> item) { return item ? item->transform().child(1) : nullptr; };
  // The position in this list is the material slot. The accessory must stay last, because
  // loadAccessory refreshes slot `MaterialSlots - 1`. Missing parts are null and leave their slot
  // empty.
  const TransformRef parts[MaterialSlots] = {MainModel,
      HeadAccessory,
      Antenna,
      secondChild(ItemHighJumpLeft),
      secondChild(ItemHighJumpRight),
      CharacterWeapon,
      CurrentAccessoryRenderer};
  // Both arrays are emptied together, so that the search for known originals finds only copies
  // made in this run.
  materials = originalMaterials = {};
  materialsInitialized = true;
  // Earlier slots provide the copies for later ones: if the model and the antenna share a
  // material, slot 0 creates the copy, and slot 2 finds the original in slot 0 and takes the same
  // copy.
  for (std::size_t slot = 0; slot < MaterialSlots; ++slot) GetMaterialFromTransform(slot, parts[slot]);
}

void CharacterController::GetMaterialFromTransform(std::size_t index, TransformRef tr) {
  if (!tr) return;
  // A skinned renderer is preferred and gets fixed local bounds; a plain mesh renderer is the
  // fallback and keeps its own.
  Ref<engine::Renderer> renderer = tr->getComponent<engine::SkinnedMeshRenderer>();
  if (renderer)
    renderer->setLocalBounds({Vector3::one * -2, Vector3::one * 2});
  else
    renderer = tr->getComponent<engine::MeshRenderer>();
  if (!renderer || !renderer->sharedMaterial()) return;

  const Asset<engine::Material> original = renderer->sharedMaterial();
  const Asset<engine::Material> known = TryGetAlreadyInstantiatedMaterial(original);
  // at() throws if `index` is not below `MaterialSlots`, which also protects the unchecked access
  // in the next step.
  originalMaterials.at(index) = original;
  materials[index] = known ? known : ResLoad::InstantiateMaterial(original);
  renderer->setSharedMaterial(materials[index]);
}

Asset<engine::Material> CharacterController::TryGetAlreadyInstantiatedMaterial(
    const Asset<engine::Material>& originalMaterial) const {
  // Relies on both arrays being parallel: the copy of the original in a slot lies in the same slot
  // of `materials`.
  for (std::size_t slot = 0; slot < MaterialSlots; ++slot)
    if (originalMaterials[slot] == originalMaterial) return materials[slot];
  return {};
}

// --- vehicles

void CharacterController::LoadVehicle(VehicleType vehicleType, TransformRef parent, const Vector3& position) {
  if (vehicleType == VehicleType::None) return DestroyVehicle();
  engine::Scheduler::shared().start(loadVehicle(vehicleType, parent, position));
}

// Takes `position` by value, because the routine can resume after the caller's vector is gone.
engine::Routine CharacterController::loadVehicle(VehicleType vehicleType, TransformRef parent, Vector3 position) {
  const AsyncLoadPtr load = loadTemplateAsync("Vehicles/" + engine::nameOf(vehicleType));
  co_await loaded(load);
  if (!load->transform()) co_return Log::WriteError("Unable to load VehicleType " + engine::nameOf(vehicleType));
  const TransformRef holder = copyBelow(load->transform(), parent);
  HandleVehicleAppearance(holder, vehicleType);
  // Without a parent, the holder is only packaging. EquipVehicle must run first, as it moves the
  // object with the animator below `VehicleParent`; after that the holder can be destroyed without
  // it.
  if (!parent) {
    EquipVehicle(GetVehicleFromHolder(holder), vehicleType);
    co_return engine::destroy(holder->object());
  }

  // The position is relative to `parent` and raised by 0.8: a y of 1 becomes 1.8.
  holder->setLocalPosition(position + Vector3::up * 0.8f);
  holder->setLocalRotation({});
  const Ref<EffectPlayer> shine =
      LevelController::instance->PlayEffectUnpooled(ResLoad::EffectTemplates::Effect_PowerUp_LongDistance_Shine_Yellow,
          holder->position(),
          {},
          {},
          LevelController::infinity);
  if (shine) shine->transform().setParent(holder);
}

// The template must have both levels: the vehicle is the first child of the holder's first child.
Ref<Transform> CharacterController::GetVehicleFromHolder(TransformRef holder) { return holder->child(0)->child(0); }

void CharacterController::HandleVehicleAppearance(TransformRef vehicle, VehicleType vehicleType) {
  if (vehicleType != VehicleType::Scooter)
    return Log::WriteError("Unhandled VehicleType " + engine::nameOf(vehicleType));
  const auto renderer = vehicle->getComponentInChildren<engine::SkinnedMeshRenderer>();
  // The scooter's texture belongs to the character, so `characterModelAsset` must be set before a
  // vehicle is loaded.
  if (const auto paint = renderer ? renderer->material() : nullptr)
    paint->setTexture(engine::Material::mainTexture, characterModelAsset->scooterTexture);
}

void CharacterController::EquipVehicle(TransformRef vehicle, VehicleType vehicleType) {
  // The old vehicle must go before the field is overwritten, since the field is how this class
  // reaches it.
  if (VehicleAnimator) engine::destroyNow(VehicleAnimator->object());
  if (const auto shine = vehicle->getComponentInChildren<EffectPlayer>()) engine::destroyNow(shine->object());
  VehicleAnimator = vehicle->getComponentInChildren<Animator>();
  // If the animator sits deeper in the vehicle, the outer object is left over. It is destroyed
  // after a delay of 0.1 seconds, and by then the animator's object has moved to `VehicleParent`
  // below.
  if (vehicle != &VehicleAnimator->transform()) engine::destroy(vehicle->object(), 0.1f);

  if (characterModelAsset->vehicleController) {
    // The order matters: the stunt clips are replaced in the controller that is current, so the
    // vehicle's controller must be set first. The accessory states follow once the final
    // controller is in place.
    MyAnimator->setController(characterModelAsset->vehicleController);
    OverrideStuntClips(characterModelAsset->GetStuntClipOverrides(vehicleType));
    AnimatorExtensions::ClearLists();
    SetAnimatorStatesForAccessory(currentAccessoryType);
  }
  const auto seat = ResLoad::instance->GeneralConfigs->stuntVehicleSettings.GetVehicleInfo(vehicleType);
  // Fits the character to the vehicle: the model is tilted around x and shifted in height by the
  // values configured for this type.
  Visuals->setEulerAngles({seat.characterRotationX, 0, 0});
  TransformExtensions::SetLocalY(Visuals, seat.vehicleHeightOffset);
  // The reset must follow the change of parent, so that it places the vehicle relative to
  // `VehicleParent`.
  VehicleAnimator->transform().setParent(VehicleParent);
  ResetTransform(VehicleAnimator->transform());
  currentVehicleType = vehicleType;
  if (LevelController::instance)
    LevelController::instance->PlayEffect(
        ResLoad::EffectTemplates::Effect_Trick_Get_Vehicle, transform().position(), transform());
}

void CharacterController::DestroyVehicle() {
  // Without a vehicle nothing changes, so the call may be repeated, and LoadVehicle can pass on
  // `None` at any time.
  if (!VehicleAnimator) return;
  if (characterModelAsset->runController) {
    MyAnimator->setController(characterModelAsset->runController);
    AnimatorExtensions::ClearLists();
    SetAnimatorStatesForAccessory(currentAccessoryType);
  }
  TransformExtensions::SetLocalY(Visuals, 0);
  currentVehicleType = VehicleType::None;
  // Empties the field in the same step, so that later calls already see no vehicle.
  engine::destroy(std::exchange(VehicleAnimator, nullptr)->object());
}

// --- animation

float CharacterController::PlayAnimation(std::string_view stateName, std::string_view clipName) {
  // The state is played and the clip measured independently, so the caller must pass the clip that
  // belongs to the state.
  MyAnimator->play(stateName, 0);
  return MyAnimator->clipLength(clipName);
}

void CharacterController::SetCapeTrigger(std::int32_t triggerID) { fireAlone(CapeAnimator, triggerID); }

// Hashes the name and passes the result on as the trigger id.
void CharacterController::SetCapeTrigger(std::string_view triggerName) { SetCapeTrigger(engine::hash(triggerName)); }

void CharacterController::SetCapeBool(std::int32_t boolID, bool boolValue) {
  if (CapeAnimator) CapeAnimator->setBool(boolID, boolValue);
}

void CharacterController::SetItemHighJumpAnimTrigger(std::int32_t triggerId) {
  fireAlone(ItemHighJumpLeft, triggerId);
  fireAlone(ItemHighJumpRight, triggerId);
}

void CharacterController::OverrideStuntClips(std::span<const Asset<engine::AnimationClip>> stuntClips) {
  if (stuntClips.empty()) return Log::WriteError("Missing override clips");
  // An override controller that is already in use is changed further; only a plain one is wrapped.
  // So repeated calls do not stack one wrapper on another.
  auto overrides = engine::assetCast<engine::AnimatorOverrideController>(MyAnimator->controller());
  if (!overrides) overrides = engine::AnimatorOverrideController::wrap(MyAnimator->controller());
  AnimationClipOverrides clips(*overrides);
  // The index forms the name: 3 clips replace "Stunt0", "Stunt1" and "Stunt2". Names that the
  // controller does not have are skipped, and stunts beyond the list keep their present
  // replacement.
  for (std::size_t i = 0; i < stuntClips.size(); ++i) clips.Set("Stunt" + std::to_string(i), stuntClips[i]);
  // `clips` holds its own list of pairs, so the changes reach the controller only through this
  // call.
  overrides->apply(clips.pairs);
  MyAnimator->setController(overrides);
}

void CharacterController::OverrideAnim(std::string_view clipToOverride, const Asset<engine::AnimationClip>& newClip) {
  // An empty name or a null clip is reported, and the animator keeps its controller.
  if (clipToOverride.empty() || !newClip) return Log::WriteError("Invalid clipToOverride or null animation clip");
  const auto overrides = engine::AnimatorOverrideController::wrap(MyAnimator->controller());
  overrides->replace(clipToOverride, newClip);
  MyAnimator->setController(overrides);
}

}  // namespace MabbetRozadev
