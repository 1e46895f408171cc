#pragma once

#include <string>

// Made once a process, all as PEM text. Servers are 127.0.0.1, 127.0.0.2, ::1, game.test and next.game.test.
struct TestCertificates {
  struct Identity {
    std::string key;
    std::string chain;  // its own certificate first
  };

  std::string root, intermediate;  // an RSA and an EC one
  Identity good, wrongName, expired, selfSigned;
  Identity foreign;       // of an authority that has the same names
  Identity otherBranch;   // of another intermediate below the root
  Identity signedByLeaf;  // by a server, which has no right to

  static const TestCertificates& get();
};
