/*
 * Compares SHA-256 and HMAC-SHA-256 with known digests, and hashing in pieces with hashing at
 * once.
 */
#include <gtest/gtest.h>

#include "hashing/Sha256.h"

TEST(Sha256, AgreesWithTheStandard) {
  EXPECT_EQ(sha256("").hex(), "e3b0c44298fc1c149afbf4c8996fb92427ae41e4649b934ca495991b7852b855");
  EXPECT_EQ(sha256("abc").hex(), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
}

TEST(Sha256, GivesTheSameInPiecesAndCanStartAnew) {
  // Pieces of 777 bytes don't line up with the 64-byte blocks (777 = 12 * 64 + 9), and the last
  // holds just 544.
  const std::string bytes(100'000, '\xA5');
  Sha256 hash;
  for (int round = 0; round < 2; ++round) {
    for (size_t at = 0; at < bytes.size(); at += 777) hash.add(std::string_view(bytes).substr(at, 777));
    // The second round uses the same object, so finish() must also reset it.
    EXPECT_EQ(hash.finish(), sha256(bytes));
  }
}

TEST(Sha256, AuthenticatesWithKeysOfAnyLength) {
  // From RFC 4231: a short key, and one longer than a block of the hash.
  EXPECT_EQ(hmacSha256("Jefe", "what do ya want for nothing?").hex(),
            "5bdcc146bf60754e6a042426089575c75a003f089d2739839dec58b964ec3843");
  // A key of 131 bytes exceeds the block of 64 and is itself hashed first.
  EXPECT_EQ(
      hmacSha256(std::string(131, '\xAA'), "Test Using Larger Than Block-Size Key - Hash Key First").hex(),
      "60e431591ee0b67f0d8a26aacbf5b77f8e0bc6213728c5140546040f0ee37f54");
  EXPECT_EQ(hmacSha256("", "").hex(), "b613679a0814d9ec772f95d778c35fc5ff1697c493715653c6c712144292c5ad");
}
