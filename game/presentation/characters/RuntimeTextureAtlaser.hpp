#pragma once

#include "engine/scene/Behaviour.hpp"

// Holds the textures that assembled characters share.
class RuntimeTextureAtlaser : public engine::Behaviour {
public:
  // Nothing assembles characters yet, so there are none.
  void DestroyAllAtlases() {}
};
