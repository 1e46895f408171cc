#pragma once

#include <filesystem>

// The folder of the running test program. The build puts all programs there, and the packed content in `content`.
inline std::filesystem::path programFolder() { return std::filesystem::read_symlink("/proc/self/exe").parent_path(); }
inline std::filesystem::path contentFolder() { return programFolder() / "content"; }
