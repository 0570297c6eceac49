#pragma once

#include <memory>
#include <string_view>

#include "foundation/Data.h"

struct evp_md_ctx_st;

/// SHA-256 of bytes that arrive piece by piece.
///
///     Sha256 hash;
///     while (auto piece = next()) hash.add(*piece);
///     hash.finish().hex();
class Sha256 {
 public:
  Sha256();

  void add(std::string_view bytes);
  /// The 32 bytes of the digest over all that was added. The next piece starts a new one.
  Data finish();

 private:
  struct Free {
    void operator()(evp_md_ctx_st* context) const;
  };
  std::unique_ptr<evp_md_ctx_st, Free> context_;
};

Data sha256(std::string_view bytes);

/// The code by which someone with the same `key`, of whatever length, can tell that `message` is genuine.
Data hmacSha256(std::string_view key, std::string_view message);
