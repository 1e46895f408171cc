#pragma once

#include "engine/net/Certificate.hpp"

#include <span>
#include <vector>

namespace Network {

// Decides whether a server is ours: its certificate bears the name, and either the system trusts its chain or every
// authority in that chain has a pinned key. Every refusal is logged. Any thread.
struct CertificateCheck {
  std::vector<engine::Certificate> pinned;
  bool alwaysUsePinned = false;  // the system's trust is not enough

  // The hook of engine::TlsClient, whatever the version of TLS.
  bool certValidation_tls1_0(const std::vector<engine::Certificate>& presented, int policyErrors) const;
  // The server's own certificate comes first.
  bool ValidateCertificateChain(std::span<const engine::Certificate> presented) const;
};

}  // namespace Network
