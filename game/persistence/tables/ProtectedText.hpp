#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace Quennet::Database {

// Encrypts a secret for storage. The random key is created at the first use, in a file of its own that only its owner
// may read. Returns nullopt if there is no key and none can be stored. An empty text stays empty.
std::optional<std::string> protectText(const std::filesystem::path& keyFile, std::string_view text);
// Decrypts the secret. If that fails, returns an empty text and logs an error. Returns unencrypted text as it is.
std::string unprotectText(const std::filesystem::path& keyFile, std::string stored);

}  // namespace Quennet::Database
