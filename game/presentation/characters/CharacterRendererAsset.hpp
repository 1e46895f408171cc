#pragma once

#include "engine/content/Asset.hpp"
#include "engine/graphics/Color32.hpp"
#include "game/persistence/save/SaveValues.hpp"
#include "game/presentation/characters/Character.hpp"
#include "game/util/gameplay/Value.hpp"

#include <cstdint>
#include <span>
#include <string>
#include <vector>

namespace engine {
class Material;
class Mesh;
class Sprite;
class Texture;
}  // namespace engine

namespace Enums {

// clang-format off
// Recorded runs store a slot's choice at the position that its number tells.
ENUM(CustomatizationType, std::uint8_t,
     None, Torso, Antenna, Eyes, Teeth, Outfit, Accessory, WinAnimation, Gloves, Shoes, Skin, COUNT)

ENUM(CustomizationPartCategory, std::int32_t,
     None, Body, Outfit, Antenna, Tiara, Sunglasses, Hat, GloveHat, HelmetFull, Pupils, EyeLashes, EyeBalls, EyeLids,
     Teeth, FootL, FootR, ShoeL, ShoeR, HandL, HandR, GloveL, GloveR, Glove_LR, Shoe_LR, Goggles, MAX)

// One bit for each category: the bit with the category's number.
ENUM(CustomizationPartCategoryFlags, std::int32_t,
     None, Body = 2, Outfit = 4, Antenna = 8, Tiara = 16, Sunglasses = 32, Hat = 64, GloveHat = 128, HelmetFull = 256,
     Pupils = 512, EyeLashes = 1024, EyeBalls = 2048, EyeLids = 4096, Teeth = 8192, FootL = 16384, FootR = 32768,
     ShoeL = 65536, ShoeR = 131072, HandL = 262144, HandR = 524288, GloveL = 1048576, GloveR = 2097152,
     Glove_LR = 4194304, Shoe_LR = 8388608, Goggles = 16777216)
// clang-format on

}  // namespace Enums

using Enums::CustomatizationType;
using Enums::CustomizationPartCategory;
using Enums::CustomizationPartCategoryFlags;

// The parts of which a character can consist: slots, each with a choice of body parts and colours.
class CharacterRendererAsset : public engine::ConfigAsset {
public:
  // The colours that replace red, green and blue in the texture of a part.
  struct Colors {
    Value unlockPrice;
    IntValueFlag unlockedSaveValue{};
    engine::Color32 color1{0, 0, 0, 0}, color2{0, 0, 0, 0}, color3{0, 0, 0, 0};
    FIELDS(unlockPrice, unlockedSaveValue, color1, color2, color3)

    Colors() = default;
    Colors(engine::Color32 first, engine::Color32 second, engine::Color32 third)
        : color1(first),
          color2(second),
          color3(third) {}
    explicit Colors(engine::Color32 all) : Colors(all, all, all) {}
    bool operator==(const Colors&) const = default;
  };
  struct BodyPart {
    CustomizationPartCategory category{};
    engine::Asset<engine::Mesh> mesh;
    engine::Asset<engine::Texture> texture;
    Colors colors;
    FIELDS(category, mesh, texture, colors)

    bool operator==(const BodyPart&) const = default;
  };
  struct CustomizationSlotChoice {
    std::int32_t iconEnum = 0;
    bool sharedSkinColor = false;  // the parts use the colour of the body as `color3`
    std::vector<Colors> colorChoices;
    std::vector<BodyPart> combineSkinnedMeshes;
    FIELDS(iconEnum, sharedSkinColor, colorChoices, combineSkinnedMeshes)
  };
  struct CustomizationSlot {
    CustomatizationType slot{};
    IntValues choiceIndexEquippedSaveValue{}, colorIndexEquippedSaveValue{};  // 0: not saved
    std::int32_t iconEnum = 0;
    std::vector<CustomizationSlotChoice> choices;
    FIELDS(slot, choiceIndexEquippedSaveValue, colorIndexEquippedSaveValue, iconEnum, choices)

    // The index of the player's choice; 0 if it is not saved.
    std::int32_t savedChoice() const;
    std::int32_t savedColor() const;
  };
  struct CustomizationSlotConflicts {
    CustomizationPartCategory category{};
    CustomizationPartCategoryFlags conflicts{};  // categories that cannot be worn together with this one
    FIELDS(category, conflicts)
  };
  struct MeshLods {
    engine::Asset<engine::Mesh> lod0, lod1;
    FIELDS(lod0, lod1)
  };

  Character targetCharacter{};
  engine::Asset<engine::Material> overrideMaterial;                    // null: the renderer's own material
  std::vector<CustomizationSlotConflicts> customizationSlotConflicts;  // by category
  std::vector<CustomizationSlot> customizationSlots;
  std::vector<MeshLods> meshLods;
  std::vector<engine::Asset<engine::Sprite>> customizationSpriteSlots;
  std::string gadgetID;
  FIELDS(targetCharacter,
      overrideMaterial,
      customizationSlotConflicts,
      customizationSlots,
      meshLods,
      customizationSpriteSlots,
      gadgetID)

  // Returns null, and sets `index` to -1, if there is no simpler version of the mesh.
  const MeshLods* FindMeshLod(const engine::Asset<engine::Mesh>& mesh, std::int32_t& index) const;
  // Returns an empty slot if there is none of this type.
  const CustomizationSlot& FindCustomizationSlot(CustomatizationType type) const;
  // Returns bits of CustomizationPartCategoryFlags.
  std::int32_t GetConflictsForCategory(std::int32_t category) const;
  std::int32_t GetConflictsForChoice(const CustomizationSlotChoice& choice) const;

  // Writes the player's saved choices as recorded runs store them: the slot of type t at byte t - 1. Other bytes are
  // not changed.
  void FillCustomizationChoicesToBytes(std::int8_t* slotIndexes,
      std::int8_t* colorIndexes,
      std::int32_t maxCount,
      std::int32_t maxErrorsToPrint = 1) const;
  // Converts these bytes to one choice and one colour for each slot, as CharacterRenderer::Init expects them.
  void CustomizationBytesToChoicesArrays(const std::int8_t* slotIndexes,
      const std::int8_t* colorIndexes,
      std::int32_t maxCount,
      std::vector<std::int32_t>& slotChoiceIndexes,
      std::vector<std::int32_t>& colorChoiceIndexes,
      std::int32_t maxErrorsToPrint = 1) const;
};
