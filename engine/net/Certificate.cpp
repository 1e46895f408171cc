/*
 * Reads certificates, describes them and checks chains with OpenSSL. Both chain functions go
 * through verify(): build() gives it an empty root store and collects errors and certificates,
 * while isTrustedBySystem() gives it the system's roots and only wants a yes or no. Neither looks
 * at the host name, which is the task of isFor(). The error queue of OpenSSL belongs to the
 * thread, so the functions that may fill it with expected errors clear it.
 */
#include "engine/net/Certificate.hpp"

#include "engine/net/IpAddress.hpp"

#include <openssl/err.h>
#include <openssl/pem.h>
#include <openssl/x509v3.h>

namespace engine {

namespace {

template <class T> using Owned = std::unique_ptr<T, void (*)(T*)>;

// Lets OpenSSL print into a memory buffer and copies the text before the buffer is freed. If
// nothing was printed, the result is empty.
template <class Print> std::string printed(Print print) {
  const Owned<BIO> memory(BIO_new(BIO_s_mem()), BIO_free_all);
  print(memory.get());
  char* text = nullptr;
  const long size = BIO_get_mem_data(memory.get(), &text);
  return size > 0 ? std::string(text, static_cast<std::size_t>(size)) : "";
}

std::string nameText(const X509_NAME* name) {
  // This format puts the most specific part first, as in "CN=example.org,O=Example,C=US".
  return printed([name](BIO* to) { X509_NAME_print_ex(to, name, 0, XN_FLAG_RFC2253); });
}

// Notes an error and continues, so that the rest of the chain is checked, too.
int noteError(int good, X509_STORE_CTX* context) {
  const int error = X509_STORE_CTX_get_error(context);
  // build() checks against an empty store, so even a perfect chain ends with one of these two
  // errors. Whether its root is acceptable is left to the caller.
  const bool onlyUnknownRoot =
      error == X509_V_ERR_SELF_SIGNED_CERT_IN_CHAIN || error == X509_V_ERR_DEPTH_ZERO_SELF_SIGNED_CERT;
  if (!good && !onlyUnknownRoot)
    static_cast<CertificateChain*>(X509_STORE_CTX_get_app_data(context))
        ->errors.emplace_back(X509_verify_cert_error_string(error));
  // 1 tells OpenSSL to go on as if the error had not occurred. The result of the check is then
  // good as well, so the notes are what counts.
  return 1;
}

// With `notes`, errors do not end the check: they are collected there, and so are the certificates of the chain.
bool verify(
    X509_STORE* roots, const Certificate& server, std::span<const Certificate> others, CertificateChain* notes) {
  // Frees only the list. The certificates in it are borrowed from `others`, which must outlive the
  // check.
  const Owned<STACK_OF(X509)> candidates(sk_X509_new_null(), [](STACK_OF(X509) * list) { sk_X509_free(list); });
  for (const Certificate& other : others) sk_X509_push(candidates.get(), other.native());
  const Owned<X509_STORE_CTX> context(X509_STORE_CTX_new(), X509_STORE_CTX_free);
  if (!context || X509_STORE_CTX_init(context.get(), roots, server.native(), candidates.get()) != 1) return false;
  // Requires certificates that may be used for a TLS server.
  X509_STORE_CTX_set_default(context.get(), "ssl_server");
  X509_VERIFY_PARAM_set_auth_level(X509_STORE_CTX_get0_param(context.get()), 2);  // no short keys, no broken digests
  if (notes) {
    // OpenSSL normally skips the signature of a self-signed root, as it proves nothing about
    // trust. Here a damaged one shall be noted.
    X509_STORE_CTX_set_flags(context.get(), X509_V_FLAG_CHECK_SS_SIGNATURE);
    X509_STORE_CTX_set_app_data(context.get(), notes);
    X509_STORE_CTX_set_verify_cb(context.get(), noteError);
  }
  const bool good = X509_verify_cert(context.get()) == 1;
  const STACK_OF(X509)* const found = X509_STORE_CTX_get0_chain(context.get());
  // The chain belongs to the context, so each Certificate takes its own reference. Without a chain
  // the count is -1 and the loop does not run.
  for (int i = 0; notes && i < sk_X509_num(found); ++i) notes->elements.emplace_back(sk_X509_value(found, i));
  // Errors left behind could be taken for those of a later TLS call on this thread.
  ERR_clear_error();
  return good;
}

}  // namespace

// The caller keeps its own reference. The one added here is released with the last copy.
Certificate::Certificate(x509_st* native) : native_(native, X509_free) { X509_up_ref(native); }

std::vector<Certificate> Certificate::fromPem(std::string_view text) {
  std::vector<Certificate> all;
  if (text.empty()) return all;
  const Owned<BIO> source(BIO_new_mem_buf(text.data(), static_cast<int>(text.size())), BIO_free_all);
  // Makes an encrypted block fail, where the default of OpenSSL would ask for a password on the
  // terminal.
  const auto noPassword = [](char*, int, int, void*) { return 0; };
  // `next` gives up its reference after each turn, and the one taken by the list remains.
  while (const Owned<X509> next{PEM_read_bio_X509(source.get(), nullptr, noPassword, nullptr), X509_free})
    all.emplace_back(next.get());
  // The loop ends at the first failure. "No start line" just means that no further block follows;
  // another reason means a damaged block, and then the whole list is dropped.
  if (ERR_GET_REASON(ERR_peek_last_error()) != PEM_R_NO_START_LINE) all.clear();
  ERR_clear_error();
  return all;
}

std::string Certificate::subject() const { return nameText(X509_get_subject_name(native())); }
std::string Certificate::issuer() const { return nameText(X509_get_issuer_name(native())); }

std::string Certificate::serial() const {
  return printed([this](BIO* to) { i2a_ASN1_INTEGER(to, X509_get0_serialNumber(native())); });
}

std::string Certificate::expiry() const {
  return printed([this](BIO* to) { ASN1_TIME_print(to, X509_get0_notAfter(native())); });
}

// The content of the key field without the name of its algorithm. The view points into the
// certificate and is valid only while a copy of it exists.
std::span<const std::uint8_t> Certificate::publicKeyBytes() const {
  const ASN1_BIT_STRING* const key = X509_get0_pubkey_bitstr(native());
  if (!key) return {};
  return {ASN1_STRING_get0_data(key), static_cast<std::size_t>(ASN1_STRING_length(key))};
}

bool Certificate::isFor(const std::string& host) const {
  // A numeric address is compared with the address entries of the certificate, not with its host
  // names.
  if (const auto address = IpAddress::parse(host))
    return X509_check_ip(native(), address->bytes().data(), address->bytes().size(), 0) == 1;
  // For the TLS library, a leading dot means "any name below".
  if (host.empty() || host.front() == '.') return false;
  return X509_check_host(native(), host.data(), host.size(), X509_CHECK_FLAG_NO_PARTIAL_WILDCARDS, nullptr) == 1;
}

CertificateChain CertificateChain::build(const Certificate& server, std::span<const Certificate> candidates) {
  CertificateChain chain;
  const Owned<X509_STORE> noRoots(X509_STORE_new(), X509_STORE_free);
  // Since noteError() lets the check continue, false means here that the check itself could not be
  // done.
  if (!verify(noRoots.get(), server, candidates, &chain)) chain.errors.emplace_back("cannot be built");
  return chain;
}

bool CertificateChain::isTrustedBySystem(const Certificate& server, std::span<const Certificate> candidates) {
  // Read by the first handshake, and never destroyed.
  static X509_STORE* const roots = [] {
    X509_STORE* const store = X509_STORE_new();
    if (store) X509_STORE_set_default_paths(store);
    return store;
  }();
  return roots && verify(roots, server, candidates, nullptr);
}

}  // namespace engine
