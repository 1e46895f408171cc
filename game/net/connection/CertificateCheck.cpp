/*
 * Decides whether a TLS server's certificate is accepted. The hook accepts a handshake without
 * policy errors at once, unless pinned keys are always required. Otherwise it refuses name
 * mismatches and unknown errors itself and leaves chain errors to the pinned check, which builds a
 * chain from the presented and the pinned certificates and compares the keys of its authorities.
 */
#include "game/net/connection/CertificateCheck.hpp"

#include "engine/net/TlsClient.hpp"
#include "game/framework/core/Log.hpp"

#include <algorithm>

namespace Network {

using engine::Certificate;

bool CertificateCheck::certValidation_tls1_0(const std::vector<Certificate>& presented, int policyErrors) const {
  using engine::TlsClient;
  if (policyErrors == 0 && !alwaysUsePinned) return true;
  const auto refuse = [&](const std::string& why) {
    Log::WriteError(why + (presented.empty() ? " subject null issuer null expires null"
                                             : " subject " + presented[0].subject() + " issuer " +
                                                   presented[0].issuer() + " expires " + presented[0].expiry()));
    return false;
  };
  // Errors in the chain itself refuse nothing here, because `pinned` decides on them.
  const int others = policyErrors & ~(TlsClient::NotAvailable | TlsClient::ChainErrors);
  // The pinned check compares keys and never sees the host name, so a wrong name must be refused
  // here.
  if (others & TlsClient::NameMismatch) return refuse("RemoteCertificateNameMismatch");
  if (others != 0) return refuse("Unhandled certificate errors " + std::to_string(others));
  // `ValidateCertificateChain` reads `presented[0]`, so an empty list must not get there.
  if (presented.empty()) return refuse("null chain");
  return ValidateCertificateChain(presented);
}

bool CertificateCheck::ValidateCertificateChain(std::span<const Certificate> presented) const {
  if (pinned.empty()) {
    Log::WriteError("bad input. null False countCerts 0");
    return false;
  }
  std::vector<Certificate> candidates = pinned;
  // The server's own certificate is passed to `build` separately, so only the others join the
  // candidates.
  candidates.insert(candidates.end(), presented.begin() + 1, presented.end());
  engine::CertificateChain chain = engine::CertificateChain::build(presented[0], candidates);

  const auto isPinned = [this](const Certificate& element) {
    const auto key = element.publicKeyBytes();
    // Without the test for an empty key, two certificates that yield no key bytes would count as
    // equal.
    return !key.empty() && std::ranges::any_of(pinned,
                               [key](const Certificate& own) { return std::ranges::equal(own.publicKeyBytes(), key); });
  };
  // The server's own certificate is skipped: of three elements, the last two must be pinned. A
  // chain of one element keeps it, so a lone certificate must be pinned itself.
  const auto authorities = std::span(chain.elements).subspan(chain.elements.size() > 1 ? 1 : 0);
  // `all_of` is true for an empty range, so that case needs its own test.
  if (authorities.empty() || !std::ranges::all_of(authorities, isPinned)) chain.errors.emplace_back("unknown_cert");
  if (chain.errors.empty()) return true;

  std::string text = "Certificate chain failed " + std::to_string(chain.elements.size()) + " errors ";
  for (const std::string& error : chain.errors) text += error + (&error == &chain.errors.back() ? "" : ",");
  for (const Certificate& element : chain.elements)
    text += "\nsubject '" + element.subject() + "' issuer '" + element.issuer() + "' serial '" + element.serial() +
            "' expires '" + element.expiry() + "'";
  Log::WriteError(text);
  return false;
}

}  // namespace Network
