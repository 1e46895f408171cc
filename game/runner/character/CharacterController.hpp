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

// The body of a character: its model, accessories, weapon and vehicle. It does not move by itself.
class CharacterController : public engine::Behaviour {
public:
  using TransformRef = engine::Ref<engine::Transform>;
  using Choices = std::vector<std::int32_t>;  // empty: the character's own choices
  static constexpr std::size_t MaterialSlots = 7;

  engine::Ref<engine::Animator> MyAnimator;  // the animator of the model
  TransformRef MyTransform;
  Character currentCharacter{};
  CharacterType characterType{};  // set by the code that creates the character
  AccessoryType currentAccessoryType{};
  VehicleType currentVehicleType{};
  TransformRef Visuals;    // the root of the model
  TransformRef MainModel;  // its first child
  // The places marked in the model; null if the model does not have them.
  TransformRef BackpackBone, Antenna, HeadAccessory, LeftHand, RightHand, GasMaskParent, CapeParent, VehicleParent,
      GunParent, SwordParent, ziplineHanger;
  TransformRef CharacterWeapon;
  engine::Ref<engine::Animator> CapeAnimator, ItemHighJumpLeft, ItemHighJumpRight, VehicleAnimator;
  // A separate object, assigned by the code that creates the character. Its first child is the visible part.
  engine::Ref<engine::SceneObject> Shadow;
  TransformRef CurrentAccessory, CurrentAccessoryRenderer;
  std::array<engine::Asset<engine::Material>, MaterialSlots> materials, originalMaterials;
  engine::Asset<CharacterModelAsset> characterModelAsset;
  engine::Ref<CharacterRenderer> characterRenderer;
  engine::RoutineHandle AccessoryLoaderHandle;

  // --- creating the body

  // Creates the model below the character's transform. The caller must destroy an existing model.
  void InitCharacterController(Character selectedChar);
  // Combines the mesh of the model and adds the accessory.
  void InitCharacterVisuals(AccessoryType accessoryToAdd,
      bool clearPreviousAtlases = false,
      bool asyncMeshCombine = false,
      const Choices& slotChoices = {},
      const Choices& colorChoices = {},
      std::int32_t overrideBodyColorIndex = -1,
      std::int32_t overrideSkinIndex = -1,
      const GadgetItem* gadget = nullptr);
  // Combines the mesh before it returns or, with `asyncMeshCombine`, in the jobs of the level.
  void TryCombineCharacterMesh(const Choices& overrideSlotChoices,
      const Choices& overrideColorChoices,
      bool clearPreviousAtlases,
      bool asyncMeshCombine,
      std::int32_t overrideBodyColorIndex,
      std::int32_t overrideSkinIndex,
      const GadgetItem* gadget);
  void SetScale(float scale);

  // --- the shadow

  // Shows the shadow on the ground below `shadowPos`.
  void EnableShadow(const engine::Vector3& shadowPos);
  void DisableShadow();
  void LerpShadowFromMenu(float /*elapsed*/) { SetShadowMenu(); }
  void SetShadowMenu();

  // --- accessories and materials

  // Loads the accessory, which appears some frames later; `None` removes it immediately. A new call cancels the
  // previous one.
  void LoadAccessory(AccessoryType type);
  void CharacterAppearanceAboutToChange() { AccessoryLoaderHandle.kill(); }
  void SetAnimatorStatesForAccessory(AccessoryType type);
  virtual void SetItemHighJumpEnabled(bool enabled);

  // Gives the body its own copies of the materials. Parts that shared a material share its copy.
  void InitMaterials();
  void GetMaterialFromTransform(std::size_t index, TransformRef tr);
  engine::Asset<engine::Material> TryGetAlreadyInstantiatedMaterial(
      const engine::Asset<engine::Material>& originalMaterial) const;

  // --- vehicles

  // Loads the vehicle and puts the character on it. With a `parent`, the vehicle is only placed there, with a shine
  // effect.
  void LoadVehicle(VehicleType vehicleType, TransformRef parent, const engine::Vector3& position);
  static TransformRef GetVehicleFromHolder(TransformRef holder);
  void EquipVehicle(TransformRef vehicle, VehicleType vehicleType);
  void HandleVehicleAppearance(TransformRef vehicle, VehicleType vehicleType);
  virtual void DestroyVehicle();

  // --- animation; parts that the body does not have are skipped

  // Returns the length of the clip in seconds, or 0 if there is no clip with this name.
  float PlayAnimation(std::string_view stateName, std::string_view clipName);
  void SetCapeTrigger(std::int32_t triggerID);
  void SetCapeTrigger(std::string_view triggerName);
  void SetCapeBool(std::int32_t boolID, bool boolValue);
  void SetItemHighJumpAnimTrigger(std::int32_t triggerId);
  // Replaces the clips "Stunt0", "Stunt1" and so on.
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
