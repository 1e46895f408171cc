#pragma once

#include "engine/content/Asset.hpp"

// An asset without content. Level layouts refer to one, and only compare which one it is.
class RenderSettingsAsset : public engine::ConfigAsset {};
