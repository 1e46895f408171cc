/*
 * Enters a sun in the RenderWorld for as long as it is enabled, whereas an ambient light only
 * writes its two values into Graphics and takes nothing back.
 */
#include "engine/graphics/Light.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/Graphics.hpp"
#include "engine/graphics/RenderWorld.hpp"

namespace engine {

COMPONENT(Light, Behaviour);
COMPONENT(AmbientLight, Behaviour);

void Light::onEnable() { RenderWorld::add(*this); }
void Light::onDisable() { RenderWorld::remove(*this); }

void AmbientLight::onEnable() {
  Graphics::setAmbientColor(color);
  Graphics::setAmbientIntensity(intensity);
}

}  // namespace engine
