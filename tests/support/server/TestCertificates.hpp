#pragma once

#include <string>

// Certificates and keys as PEM text, created once in a process. Those of a server are valid for 127.0.0.1, 127.0.0.2,
// ::1, game.test and next.game.test, unless the name of the member says otherwise.
struct TestCertificates {
  struct Identity {
    std::string key;
    std::string chain;  // its own certificate first
  };

  std::string root, intermediate;  // authorities; the root has an RSA key, the other an EC key
  Identity good, wrongName, expired, selfSigned;
  Identity foreign;       // signed by other authorities with the same names
  Identity otherBranch;   // signed by another intermediate authority of the same root
  Identity signedByLeaf;  // signed with a server's certificate, which may not sign any

  static const TestCertificates& get();
};
