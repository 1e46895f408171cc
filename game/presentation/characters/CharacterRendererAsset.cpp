/*
 * Looks up slots, simpler meshes and conflicts in a character's configuration, and translates the
 * player's choices between save values and the bytes of recorded runs. One direction reads the
 * saved choice and colour of a slot and writes them at the byte that the slot's type gives; the
 * other turns such bytes into lists ordered like `customizationSlots`. Both use the same loop over
 * the slots, so they agree on the positions and on which slots are skipped.
 */
#include "game/presentation/characters/CharacterRendererAsset.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/Material.hpp"
#include "engine/graphics/Mesh.hpp"
#include "engine/graphics/Sprite.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/persistence/save/UserDataBase.hpp"

#include <algorithm>

ASSET(CharacterRendererAsset, engine::ConfigAsset);

namespace {

// An id of zero has no place in the save, so the user data is not asked for it.
std::int32_t savedIndex(IntValues id) { return id == IntValues{} ? 0 : MainBase::UserDataInstance()->getInt(id); }

// Calls visit(index of the slot, index of its byte) for every slot that has a byte in a recorded run.
template <class Visit>
void forSlotBytes(const CharacterRendererAsset& asset,
    std::int32_t maxCount,
    std::int32_t errorsLeft,
    const std::string& errorEnding,
    Visit visit) {
  for (std::size_t i = 0; i < asset.customizationSlots.size(); ++i) {
    const std::int32_t type = engine::toInt(asset.customizationSlots[i].slot);
    // Type 3 has byte 2, wherever the slot stands in the list. A type of 0 or above `maxCount` has
    // no byte and is skipped; `errorsLeft` limits the messages, not the loop.
    if (type >= 1 && type <= maxCount)
      visit(i, type - 1);
    else if (errorsLeft-- > 0)
      Log::WriteError("CustomizationSlot value oob " + std::to_string(type) + " at slot index " + std::to_string(i) +
                      " asset " + asset.name() + errorEnding);
  }
}

}  // namespace

std::int32_t CharacterRendererAsset::CustomizationSlot::savedChoice() const {
  return savedIndex(choiceIndexEquippedSaveValue);
}
std::int32_t CharacterRendererAsset::CustomizationSlot::savedColor() const {
  return savedIndex(colorIndexEquippedSaveValue);
}

const CharacterRendererAsset::MeshLods* CharacterRendererAsset::FindMeshLod(
    const engine::Asset<engine::Mesh>& mesh, std::int32_t& index) const {
  const auto found = std::ranges::find_if(meshLods, [&](const MeshLods& pair) { return pair.lod0 == mesh; });
  index = found == meshLods.end() ? -1 : static_cast<std::int32_t>(found - meshLods.begin());
  // Points into `meshLods`, so the result holds only until that list changes.
  return index < 0 ? nullptr : &*found;
}

const CharacterRendererAsset::CustomizationSlot& CharacterRendererAsset::FindCustomizationSlot(
    CustomatizationType type) const {
  // Static, because the returned reference must outlive the call.
  static const CustomizationSlot empty;
  const auto found = std::ranges::find(customizationSlots, type, &CustomizationSlot::slot);
  return found == customizationSlots.end() ? empty : *found;
}

std::int32_t CharacterRendererAsset::GetConflictsForCategory(std::int32_t category) const {
  // The category is the index, and the entry's own `category` is not compared. The list must
  // therefore follow the order of the enum, with an entry for `None` at 0: Hat, number 6, reads
  // the seventh entry.
  if (category > 0 && category < std::ssize(customizationSlotConflicts))
    return engine::toInt(customizationSlotConflicts[static_cast<std::size_t>(category)].conflicts);
  Log::WriteError("CustomizationPartCategory value oob " + std::to_string(category) + " " +
                  std::string(engine::nameOf(static_cast<CustomizationPartCategory>(category))));
  return 0;
}

std::int32_t CharacterRendererAsset::GetConflictsForChoice(const CustomizationSlotChoice& choice) const {
  std::int32_t conflicts = 0;
  // Parts that conflict with Hat (64) and with Tiara and Hat (16 + 64) give 80 together; a choice
  // without parts gives 0.
  for (const BodyPart& part : choice.combineSkinnedMeshes)
    conflicts |= GetConflictsForCategory(engine::toInt(part.category));
  return conflicts;
}

void CharacterRendererAsset::FillCustomizationChoicesToBytes(
    std::int8_t* slotIndexes, std::int8_t* colorIndexes, std::int32_t maxCount, std::int32_t maxErrorsToPrint) const {
  const std::string errorEnding = " max count " + std::to_string(maxCount);
  forSlotBytes(*this, maxCount, maxErrorsToPrint, errorEnding, [&](std::size_t slot, std::int32_t byte) {
    // Only indexes up to 127 survive the cast. If two slots have the same type, the later one
    // overwrites the byte.
    slotIndexes[byte] = static_cast<std::int8_t>(customizationSlots[slot].savedChoice());
    colorIndexes[byte] = static_cast<std::int8_t>(customizationSlots[slot].savedColor());
  });
}

void CharacterRendererAsset::CustomizationBytesToChoicesArrays(const std::int8_t* slotIndexes,
    const std::int8_t* colorIndexes,
    std::int32_t maxCount,
    std::vector<std::int32_t>& slotChoiceIndexes,
    std::vector<std::int32_t>& colorChoiceIndexes,
    std::int32_t maxErrorsToPrint) const {
  // Slots that are skipped below keep 0, the first choice, so both lists still have one entry for
  // each slot.
  slotChoiceIndexes.assign(customizationSlots.size(), 0);
  colorChoiceIndexes.assign(customizationSlots.size(), 0);
  forSlotBytes(*this, maxCount, maxErrorsToPrint, "", [&](std::size_t slot, std::int32_t byte) {
    slotChoiceIndexes[slot] = slotIndexes[byte];
    colorChoiceIndexes[slot] = colorIndexes[byte];
  });
}
