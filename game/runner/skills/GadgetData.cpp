/*
 * Registers the gadget list as an asset and finds a gadget by its exact id.
 */
#include "game/runner/skills/GadgetData.hpp"

#include "engine/animation/AnimatorController.hpp"
#include "engine/base/Registration.hpp"
#include "engine/graphics/Mesh.hpp"
#include "engine/graphics/Texture.hpp"
#include "engine/scene/SceneObject.hpp"

#include <algorithm>

ASSET(GadgetData, engine::ConfigAsset);

const GadgetItem* GadgetData::GetGadget(std::string_view id) const {
  const auto found = std::ranges::find(gadgetItems, id, &GadgetItem::GadgetName);
  // Points into `gadgetItems`, so changing that vector can invalidate the result.
  return found == gadgetItems.end() ? nullptr : &*found;
}
