/*
 * Encrypts short secrets for storage and decrypts them again, with a random key kept in a separate
 * file. Encrypting makes the key if there is none, while decrypting only reads it, since a new key
 * could not open old secrets. The mark at the front tells encrypted text from plain text. The
 * stored bytes carry their own nonce and tag, so the key file is all that is needed besides them.
 */
#include "game/persistence/tables/ProtectedText.hpp"

#include "engine/base/Files.hpp"
#include "game/framework/core/Log.hpp"
#include "game/util/bytes/Base64.hpp"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <array>
#include <memory>
#include <span>

namespace Quennet::Database {

namespace {

// A stored secret: this mark, then in base64 the nonce, the tag and the encrypted text (AES-256-GCM).
constexpr std::string_view mark = "protected-1:";
// This is the nonce length that OpenSSL assumes for GCM, so no call has to set it.
constexpr std::size_t nonceSize = 12;
constexpr std::size_t tagSize = 16;
using Key = std::array<std::uint8_t, 32>;

std::optional<Key> readKey(const std::filesystem::path& file) {
  // Like every read of the database, a failed one is tried twice more: without its password, the account is lost.
  auto bytes = engine::readFile(file);
  for (int attemptsLeft = 2; !bytes && attemptsLeft > 0; --attemptsLeft) bytes = engine::readFile(file);
  // A file of any other length counts as no key.
  if (!bytes || bytes->size() != Key().size()) return std::nullopt;
  Key key;
  std::copy(bytes->begin(), bytes->end(), key.begin());
  return key;
}

std::optional<Key> readOrMakeKey(const std::filesystem::path& file) {
  if (const auto key = readKey(file)) return key;
  // A missing file sets the error and leads on to a new key. So does a file of the wrong length,
  // which cannot be a key and is replaced.
  std::error_code error;
  // A key that exists but cannot be read at the moment still belongs to stored secrets, so it must not be replaced.
  if (std::filesystem::file_size(file, error) == Key().size() && !error) return std::nullopt;
  Key key;
  if (RAND_bytes(key.data(), static_cast<int>(key.size())) != 1) return std::nullopt;
  try {
    // The key is returned only once it is in the file; text encrypted with an unsaved key could
    // not be read after a restart.
    engine::replaceFile(file, key, 0600);
  } catch (const std::exception& exception) {
    Log::WriteException(exception);
    return std::nullopt;
  }
  return key;
}

using Context = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;

}  // namespace

std::optional<std::string> protectText(const std::filesystem::path& keyFile, std::string_view text) {
  // Comes before the key is touched, so an empty text neither needs nor creates one.
  if (text.empty()) return std::string();
  const auto key = readOrMakeKey(keyFile);
  if (!key) return std::nullopt;

  // A text of 5 bytes takes 12 + 16 + 5 = 33: the nonce at 0, the tag at 12 and the encrypted text
  // at 28. GCM does not pad, so the encrypted text is as long as the plain one.
  std::vector<std::uint8_t> stored(nonceSize + tagSize + text.size());
  std::uint8_t* const nonce = stored.data();
  std::uint8_t* const tag = nonce + nonceSize;
  std::uint8_t* const encrypted = tag + tagSize;
  const Context context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
  int length = 0;
  // The steps run in this order and stop at the first failure. Each text needs a fresh nonce,
  // because GCM loses its protection when one is used twice with the same key. The tag exists only
  // after the final step.
  if (RAND_bytes(nonce, nonceSize) != 1 ||
      EVP_EncryptInit_ex(context.get(), EVP_aes_256_gcm(), nullptr, key->data(), nonce) != 1 ||
      EVP_EncryptUpdate(context.get(),
          encrypted,
          &length,
          reinterpret_cast<const std::uint8_t*>(text.data()),
          static_cast<int>(text.size())) != 1 ||
      EVP_EncryptFinal_ex(context.get(), encrypted + length, &length) != 1 ||
      EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_GET_TAG, tagSize, tag) != 1)
    return std::nullopt;
  return std::string(mark) + toBase64(stored);
}

std::string unprotectText(const std::filesystem::path& keyFile, std::string stored) {
  if (!stored.starts_with(mark)) return stored;
  const auto key = readKey(keyFile);
  const Bytes bytes = fromBase64(std::string_view(stored).substr(mark.size()));
  // The size check also keeps the subtraction below from wrapping around.
  if (key && bytes && bytes->size() >= nonceSize + tagSize) {
    std::uint8_t* const nonce = bytes->data();
    std::uint8_t* const tag = nonce + nonceSize;
    const std::uint8_t* const encrypted = tag + tagSize;
    std::string text(bytes->size() - nonceSize - tagSize, '\0');
    auto* const plain = reinterpret_cast<std::uint8_t*>(text.data());
    const Context context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    int length = 0;
    // The tag must be set before the final step, which compares it. Until that succeeds, the
    // decrypted bytes may be forged or damaged, so they are not returned earlier.
    if (EVP_DecryptInit_ex(context.get(), EVP_aes_256_gcm(), nullptr, key->data(), nonce) == 1 &&
        EVP_DecryptUpdate(context.get(), plain, &length, encrypted, static_cast<int>(text.size())) == 1 &&
        EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_SET_TAG, tagSize, tag) == 1 &&
        EVP_DecryptFinal_ex(context.get(), plain + length, &length) == 1)
      return text;
  }
  Log::WriteError("A stored secret cannot be read any more and counts as none");
  return {};
}

}  // namespace Quennet::Database
