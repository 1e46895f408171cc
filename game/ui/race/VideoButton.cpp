/*
 * Keeps a button's look and its input in step with whether an advert can be shown, by asking again
 * every frame. setAvailable is static, so screens that control their own button can use it too.
 */
#include "game/ui/race/VideoButton.hpp"

#include "engine/base/Registration.hpp"
#include "engine/ui/Image.hpp"
#include "game/framework/config/FeatureOnOffAssetBase.hpp"
#include "game/framework/config/SettingsBase.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/ui/events/InputListener.hpp"

COMPONENT(VideoButton, engine::Behaviour);

void VideoButton::setAvailable(engine::Image& button, bool available, const engine::Asset<engine::Material>& grey) {
  const engine::Asset<engine::Material> material = available ? nullptr : grey;
  // As this runs every frame, the material is set only when it changes.
  if (button.material() != material) button.setMaterial(material);
  button.getComponent<InputListener>()->setEnabled(available);
}

void VideoButton::onEnable() {
  if (!SettingsBase::_instance->featuresAssetBase->showAdsEnabled) object().setActive(false);
}

void VideoButton::onFrame() { setAvailable(*getComponent<engine::Image>(), MainBase::instance->IsAdAvailable(), grey); }
