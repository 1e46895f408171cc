#pragma once

#include <filesystem>
#include <string_view>

class FeatureOnOffAssetBase;
class GeneralAssetsSettings;

// Settings from outside the program, as README.md tells. What they do not name keeps its shipped value.
namespace SettingsFile {

// Before the boot scene. Throws std::runtime_error with one line for an unreadable file, an unknown name or a wrong
// type.
void read(const std::filesystem::path& file);
// The same for the text of such a file. Where several name a value, the last one counts. Files that it names are
// looked for in `folder` first.
void take(std::string_view json, const std::filesystem::path& folder = {});

void applyTo(FeatureOnOffAssetBase& features);
void applyTo(GeneralAssetsSettings& settings);

}  // namespace SettingsFile
