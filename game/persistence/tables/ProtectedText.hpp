#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace Quennet::Database {

// A secret as it may stand in a stored file: encrypted with a random key, which is made at the first use and lies in a
// file of its own that only its user may read. None when there is no key and none can be stored. Empty text stays so.
std::optional<std::string> protectText(const std::filesystem::path& keyFile, std::string_view text);
// The secret again; empty when it cannot be read any more. A text that isn't protected is taken as it is.
std::string unprotectText(const std::filesystem::path& keyFile, std::string stored);

}  // namespace Quennet::Database
