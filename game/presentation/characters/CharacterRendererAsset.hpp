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
// The numbers are places in recorded runs.
ENUM(CustomatizationType, std::uint8_t,
     None, Torso, Antenna, Eyes, Teeth, Outfit, Accessory, WinAnimation, Gloves, Shoes, Skin, COUNT)

ENUM(CustomizationPartCategory, std::int32_t,
     None, Body, Outfit, Antenna, Tiara, Sunglasses, Hat, GloveHat, HelmetFull, Pupils, EyeLashes, EyeBalls, EyeLids,
     Teeth, FootL, FootR, ShoeL, ShoeR, HandL, HandR, GloveL, GloveR, Glove_LR, Shoe_LR, Goggles, MAX)

// One bit for each category, at its number.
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

// What a character is put together from: slots, each with choices of body parts and of colours.
class CharacterRendererAsset : public engine::ConfigAsset {
public:
  // The three colours stand for the red, green and blue of a part's texture.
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
    bool sharedSkinColor = false;  // its parts take the body's colour as their third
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

    // What the player has equipped; 0 where it is not saved.
    std::int32_t savedChoice() const;
    std::int32_t savedColor() const;
  };
  struct CustomizationSlotConflicts {
    CustomizationPartCategory category{};
    CustomizationPartCategoryFlags conflicts{};  // what cannot be worn with it
    FIELDS(category, conflicts)
  };
  struct MeshLods {
    engine::Asset<engine::Mesh> lod0, lod1;
    FIELDS(lod0, lod1)
  };

  Character targetCharacter{};
  engine::Asset<engine::Material> overrideMaterial;                    // none: the renderer's own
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

  // None and -1 for a mesh that has no pair.
  const MeshLods* FindMeshLod(const engine::Asset<engine::Mesh>& mesh, std::int32_t& index) const;
  // An empty slot when there is none.
  const CustomizationSlot& FindCustomizationSlot(CustomatizationType type) const;
  // Bits of CustomizationPartCategoryFlags.
  std::int32_t GetConflictsForCategory(std::int32_t category) const;
  std::int32_t GetConflictsForChoice(const CustomizationSlotChoice& choice) const;

  // The player's saved choices as a recorded run holds them: the slot of type t at t - 1. Other bytes stay.
  void FillCustomizationChoicesToBytes(std::int8_t* slotIndexes,
      std::int8_t* colorIndexes,
      std::int32_t maxCount,
      std::int32_t maxErrorsToPrint = 1) const;
  // Back to one choice and one colour for each slot, as CharacterRenderer::Init takes them.
  void CustomizationBytesToChoicesArrays(const std::int8_t* slotIndexes,
      const std::int8_t* colorIndexes,
      std::int32_t maxCount,
      std::vector<std::int32_t>& slotChoiceIndexes,
      std::vector<std::int32_t>& colorChoiceIndexes,
      std::int32_t maxErrorsToPrint = 1) const;
};
