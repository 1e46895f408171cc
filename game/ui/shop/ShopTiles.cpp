/*
 * Registers the components of the shop tiles and loads their pictures through the shared job
 * queue.
 */
#include "game/ui/shop/ShopTiles.hpp"

#include "engine/animation/ClipPlayer.hpp"
#include "engine/base/Registration.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/framework/resources/ResourceJobs.hpp"
#include "game/ui/events/InputListener.hpp"

COMPONENT(ShopItemTemplate, engine::Behaviour);
COMPONENT(RewardTemplate, engine::Behaviour);
COMPONENT(PowerUpIndicator, engine::Behaviour);
COMPONENT(PowerUpUpgradeTemplate, engine::Behaviour);

void showImageWhenLoaded(ResourceNames::Images picture, engine::Image& image, engine::Ref<engine::SceneObject> shown) {
  // Without a picture no job is queued, and `shown` keeps its current state.
  if (picture == ResourceNames::Images::None) return;
  if (!shown) shown = &image.object();
  ResLoad::instance->myJobQueue.AddToQueue(
      std::make_shared<SpriteLoad>(ResLoad::GetImageAsync(picture), &image, nullptr, shown));
}

void PowerUpIndicator::SetupIndicator(ResourceNames::Images icon) {
  iconValue = icon;
  // Gives the indicator a material instance of its own, so that changing its fill does not change
  // other indicators.
  if (FillImage->material()) FillImage->setMaterial(ResLoadBase::InstantiateMaterial(FillImage->material()));
  showImageWhenLoaded(icon, *PowerUpIcon, &object());
  // The queued job activates the indicator again once the icon is there. With the icon `None`
  // there is no job, so it stays hidden.
  object().setActive(false);
}
