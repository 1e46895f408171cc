#pragma once

#include "engine/base/Math.hpp"
#include "engine/content/Asset.hpp"
#include "engine/scene/Behaviour.hpp"
#include "game/presentation/characters/Character.hpp"

#include <array>
#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

class CharacterModelAsset;
class CharacterRenderer;
class ObjectGlobalInfoBase;
struct GadgetItem;
namespace engine {
class AnimationClip;
class Animator;
class Material;
}  // namespace engine

namespace MabbetRozadev {

// The body of a character: its model and what it wears, holds and rides. It does not move by itself.
class CharacterController : public engine::Behaviour {
public:
  using TransformRef = engine::Ref<engine::Transform>;
  using Choices = std::vector<std::int32_t>;  // empty: the character's own
  static constexpr std::size_t MaterialSlots = 7;

  engine::Ref<engine::Animator> MyAnimator;  // the model's
  TransformRef MyTransform;
  Character currentCharacter{};
  CharacterType characterType{};  // set by whoever makes the character
  AccessoryType currentAccessoryType{};
  VehicleType currentVehicleType{};
  TransformRef Visuals;    // the root of the model
  TransformRef MainModel;  // its first child
  // Where the model's markers stood; none for those that it lacks.
  TransformRef BackpackBone, Antenna, HeadAccessory, LeftHand, RightHand, GasMaskParent, CapeParent, VehicleParent,
      GunParent, SwordParent, ziplineHanger;
  TransformRef CharacterWeapon;
  engine::Ref<engine::Animator> CapeAnimator, ItemHighJumpLeft, ItemHighJumpRight, VehicleAnimator;
  // An object of its own, which whoever makes the character gives to it; its first child is what is seen.
  engine::Ref<engine::SceneObject> Shadow;
  TransformRef CurrentAccessory, CurrentAccessoryRenderer;
  std::array<engine::Asset<engine::Material>, MaterialSlots> materials, originalMaterials;
  engine::Asset<CharacterModelAsset> characterModelAsset;
  engine::Ref<CharacterRenderer> characterRenderer;
  engine::RoutineHandle AccessoryLoaderHandle;

  // --- building it

  // Makes the model below the own transform. A model that is there already is the caller's to destroy.
  void InitCharacterController(Character selectedChar);
  // Assembles the model's mesh and puts on the accessory.
  void InitCharacterVisuals(AccessoryType accessoryToAdd,
      bool clearPreviousAtlases = false,
      bool asyncMeshCombine = false,
      const Choices& slotChoices = {},
      const Choices& colorChoices = {},
      std::int32_t overrideBodyColorIndex = -1,
      std::int32_t overrideSkinIndex = -1,
      const GadgetItem* gadget = nullptr);
  // Done on return, or with `asyncMeshCombine` by the level's jobs.
  void TryCombineCharacterMesh(const Choices& overrideSlotChoices,
      const Choices& overrideColorChoices,
      bool clearPreviousAtlases,
      bool asyncMeshCombine,
      std::int32_t overrideBodyColorIndex,
      std::int32_t overrideSkinIndex,
      const GadgetItem* gadget);
  void SetScale(float scale);

  // --- the shadow

  // On the ground below this place.
  void EnableShadow(const engine::Vector3& shadowPos);
  void DisableShadow();
  void LerpShadowFromMenu(float /*elapsed*/) { SetShadowMenu(); }
  void SetShadowMenu();

  // --- what it wears

  // Worn some frames later; None takes it off at once. The last call holds.
  void LoadAccessory(AccessoryType type);
  void CharacterAppearanceAboutToChange() { AccessoryLoaderHandle.kill(); }
  void SetAnimatorStatesForAccessory(AccessoryType type);
  virtual void SetItemHighJumpEnabled(bool enabled);

  // Gives the body materials of its own; parts that shared one still do.
  void InitMaterials();
  void GetMaterialFromTransform(std::size_t index, TransformRef tr);
  engine::Asset<engine::Material> TryGetAlreadyInstantiatedMaterial(
      const engine::Asset<engine::Material>& originalMaterial) const;

  // --- vehicles

  // Rides it once it is loaded; with a parent it only stands there, shining.
  void LoadVehicle(VehicleType vehicleType, TransformRef parent, const engine::Vector3& position);
  static TransformRef GetVehicleFromHolder(TransformRef holder);
  void EquipVehicle(TransformRef vehicle, VehicleType vehicleType);
  void HandleVehicleAppearance(TransformRef vehicle, VehicleType vehicleType);
  virtual void DestroyVehicle();

  // --- animation; what the body does not have is skipped

  // Returns the seconds of the clip, 0 when there is none of this name.
  float PlayAnimation(std::string_view stateName, std::string_view clipName);
  void SetCapeTrigger(std::int32_t triggerID);
  void SetCapeTrigger(std::string_view triggerName);
  void SetCapeBool(std::int32_t boolID, bool boolValue);
  void SetItemHighJumpAnimTrigger(std::int32_t triggerId);
  // In place of the clips "Stunt0", "Stunt1" …
  void OverrideStuntClips(std::span<const engine::Asset<engine::AnimationClip>> stuntClips);
  void OverrideAnim(std::string_view clipToOverride, const engine::Asset<engine::AnimationClip>& newClip);

  void onCreate() override;

  FIELDS(MyAnimator)

private:
  void takeMarker(const ObjectGlobalInfoBase& marker);
  engine::Routine loadAccessory(AccessoryType type);
  engine::Routine loadVehicle(VehicleType vehicleType, TransformRef parent, engine::Vector3 position);

  bool materialsInitialized = false;
};

}  // namespace MabbetRozadev
