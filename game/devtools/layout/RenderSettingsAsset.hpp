#pragma once

#include "engine/content/Asset.hpp"

// Level layouts name one; only its identity counts.
class RenderSettingsAsset : public engine::ConfigAsset {};
