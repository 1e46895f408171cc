#pragma once

#include <filesystem>
#include <string_view>

class FeatureOnOffAssetBase;
class GeneralAssetsSettings;

// Settings from a file, which README.md describes. Values that the file does not name keep their shipped values.
namespace SettingsFile {

// Call this before the boot scene. Throws std::runtime_error with a one-line message for an unreadable file, an unknown
// name or a wrong type.
void read(const std::filesystem::path& file);
// Does the same for the text of such a file. If a value is named several times, the last one is used. Files that the
// text names are searched for in `folder` first.
void take(std::string_view json, const std::filesystem::path& folder = {});

void applyTo(FeatureOnOffAssetBase& features);
void applyTo(GeneralAssetsSettings& settings);

}  // namespace SettingsFile
