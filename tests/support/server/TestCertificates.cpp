/*
 * Makes a small set of certificates in memory: two separate roots, authorities below them, and
 * server certificates that are either good or wrong in one particular way. `issue` builds and
 * signs each one, and `makeAll` passes earlier results in as issuers, so authorities have to be
 * made before what they sign. The set is made at the first `get` and then shared.
 */
#include "tests/support/server/TestCertificates.hpp"

#include <openssl/pem.h>
#include <openssl/x509v3.h>

#include <memory>

namespace {

// Keeps the key next to the PEM texts, because signing a further certificate needs it.
struct Issued {
  std::shared_ptr<EVP_PKEY> key;
  std::shared_ptr<X509> certificate;
  TestCertificates::Identity pem;
};

template <class Write> std::string toPem(Write write) {
  const std::shared_ptr<BIO> memory(BIO_new(BIO_s_mem()), BIO_free_all);
  write(memory.get());
  char* text = nullptr;
  const long size = BIO_get_mem_data(memory.get(), &text);
  // The text belongs to the BIO, so it is copied here before `memory` frees it.
  return {text, static_cast<std::size_t>(size)};
}

// Issues the certificate of an authority if `names` is null, and signs it with its own key if `issuer` is null.
Issued issue(const char* subject, const char* names, const Issued* issuer, long days = 1, EVP_PKEY* key = nullptr) {
  static long serial = 0;
  // Takes ownership of a `key` that is passed in, and frees it with the last copy.
  Issued made{{key ? key : EVP_EC_gen("P-256"), EVP_PKEY_free}, {X509_new(), X509_free}};
  X509* const own = made.certificate.get();
  X509* const above = issuer ? issuer->certificate.get() : own;
  X509_set_version(own, X509_VERSION_3);
  ASN1_INTEGER_set(X509_get_serialNumber(own), ++serial);
  // Starts ten days back, so that `days` = -1 still gives a proper period, which ended yesterday.
  X509_gmtime_adj(X509_getm_notBefore(own), -10 * 86'400);
  X509_gmtime_adj(X509_getm_notAfter(own), days * 86'400);
  X509_set_pubkey(own, made.key.get());
  X509_NAME_add_entry_by_txt(
      X509_get_subject_name(own), "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>(subject), -1, -1, 0);
  X509_set_issuer_name(own, X509_get_subject_name(above));
  X509_EXTENSION* const extension =
      names ? X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, names)
            : X509V3_EXT_conf_nid(nullptr, nullptr, NID_basic_constraints, "critical,CA:TRUE");
  X509_add_ext(own, extension, -1);
  X509_EXTENSION_free(extension);
  // The signature covers all fields and the extension, so nothing may change after this.
  X509_sign(own, (issuer ? *issuer : made).key.get(), EVP_sha256());

  made.pem.key =
      toPem([&](BIO* to) { PEM_write_bio_PrivateKey(to, made.key.get(), nullptr, nullptr, 0, nullptr, nullptr); });
  made.pem.chain = toPem([&](BIO* to) { PEM_write_bio_X509(to, own); });
  // An authority's chain holds just itself, so a server's chain becomes "Server, Intermediate" and
  // leaves out the root.
  if (issuer && names) made.pem.chain += issuer->pem.chain;
  return made;
}

TestCertificates makeAll() {
  const char* const ours = "IP:127.0.0.1,IP:127.0.0.2,IP:::1,DNS:game.test,DNS:next.game.test";
  const Issued root = issue("Root", nullptr, nullptr, 1, EVP_RSA_gen(2048));
  const Issued intermediate = issue("Intermediate", nullptr, &root), branch = issue("Branch", nullptr, &root);
  // Has the same name as the first root but another key, so only the signature tells them apart.
  const Issued foreignRoot = issue("Root", nullptr, nullptr);
  const Issued foreignIntermediate = issue("Intermediate", nullptr, &foreignRoot);
  const Issued stranger = issue("Stranger", "DNS:other.test", &intermediate);
  TestCertificates all{.root = root.pem.chain,
      .intermediate = intermediate.pem.chain,
      .good = issue("Server", ours, &intermediate).pem,
      .wrongName = stranger.pem,
      .expired = issue("Server", ours, &intermediate, -1).pem,
      .selfSigned = issue("Server", ours, nullptr).pem,
      .foreign = issue("Server", ours, &foreignIntermediate).pem,
      .otherBranch = issue("Server", ours, &branch).pem,
      .signedByLeaf = issue("Server", ours, &stranger).pem};
  // Sends the foreign root along as well, which makes this chain "Server, Intermediate, Root".
  all.foreign.chain += foreignRoot.pem.chain;
  return all;
}

}  // namespace

const TestCertificates& TestCertificates::get() {
  static const TestCertificates all = makeAll();
  return all;
}
