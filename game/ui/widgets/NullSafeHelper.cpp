/*
 * Puts a null check in front of common setters, so that callers can serve templates without
 * certain parts. Text and sprite setters log what could not be shown, while NullSafeSetActive
 * skips a missing object silently.
 */
#include "game/ui/widgets/NullSafeHelper.hpp"

#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"
#include "game/framework/core/Log.hpp"

// The message names the lost content, not the missing part: the text "Play" gives "Nothing to
// apply: Play".
static void warnNothingToApply(std::string_view what) { Log::WriteWarning("Nothing to apply: " + std::string(what)); }

void NullSafeHelper::NullSafeSetText(engine::Ref<engine::Label> label, std::string_view text) {
  if (!label) return warnNothingToApply(text);
  label->setText(text);
}

void NullSafeHelper::NullSafeSetSprite(engine::Ref<engine::Image> image, const engine::Asset<engine::Sprite>& sprite) {
  // The sprite may be null too, so its name is read only if there is one.
  if (!image) return warnNothingToApply(sprite ? sprite->name() : "");
  image->setSprite(sprite);
}

void NullSafeHelper::NullSafeSetOverrideSprite(
    engine::Ref<engine::Image> image, const engine::Asset<engine::Sprite>& sprite) {
  if (!image) return warnNothingToApply(sprite ? sprite->name() : "");
  image->setOverrideSprite(sprite);
}

void NullSafeHelper::NullSafeSetActive(engine::Ref<engine::SceneObject> object, bool active) {
  if (object) object->setActive(active);
}
