#pragma once

#include "engine/net/Certificate.hpp"

#include <span>
#include <vector>

namespace Network {

// Checks a server's certificate: it must bear the expected host name, and either the system trusts its chain or every
// authority in the chain has a key in `pinned`. Logs every refusal. Callable from any thread.
struct CertificateCheck {
  std::vector<engine::Certificate> pinned;
  bool alwaysUsePinned = false;  // true: the system's trust is not enough

  // The verify hook for `engine::TlsClient`, used for every version of TLS.
  bool certValidation_tls1_0(const std::vector<engine::Certificate>& presented, int policyErrors) const;
  // Checks the chain against `pinned`. `presented[0]` must be the server's own certificate.
  bool ValidateCertificateChain(std::span<const engine::Certificate> presented) const;
};

}  // namespace Network
