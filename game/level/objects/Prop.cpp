/*
 * Hides the prop's shadow if the placement asks for it and passes the optional renderer to
 * `LaneObject::RandomizeColor`; either reference may be unset.
 */
#include "game/level/objects/Prop.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/Renderer.hpp"
#include "game/level/blocks/BlockInfo.hpp"
#include "game/level/objects/LaneObject.hpp"

COMPONENT(Prop, engine::Behaviour);

void Prop::Init(const PropPlacement& placement) {
  if (placement.DisableShadow && Shadow) Shadow->object().setActive(false);
  if (RandomizeColorRenderer) LaneObject::RandomizeColor(RandomizeColorRenderer);
}
