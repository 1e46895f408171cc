#pragma once

#include "engine/content/Asset.hpp"
#include "engine/ui/Image.hpp"
#include "game/ui/events/InputListener.hpp"

// A button for a rewarded video is grey and takes no press while there is none.
inline void setVideoAvailable(engine::Image& button, bool available, const engine::Asset<engine::Material>& grey) {
  button.setMaterial(available ? nullptr : grey);
  button.getComponent<InputListener>()->setEnabled(available);
}
