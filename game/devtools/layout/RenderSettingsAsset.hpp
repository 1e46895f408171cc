#pragma once

#include "engine/content/Asset.hpp"

// Named by level layouts; it has no settings yet.
class RenderSettingsAsset : public engine::ConfigAsset {};
