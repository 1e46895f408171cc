#pragma once

#include "engine/base/Math.hpp"
#include "engine/content/Asset.hpp"

// The measurements of a model, for code that places it.
class ObjectModelInfoAsset : public engine::ConfigAsset {
public:
  engine::Vector3 localBottomCenter_absolute;
  engine::Vector3 modelSize_absolute;

  FIELDS(localBottomCenter_absolute, modelSize_absolute)
};
