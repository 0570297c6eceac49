#include "hashing/Sha256.h"

#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <stdexcept>

namespace {

/// These calls fail only without memory or with a broken installation.
void require(bool hasWorked) {
  if (!hasWorked) throw std::runtime_error("OpenSSL can't compute SHA-256");
}

/// Looked up once. `EVP_sha256()` would have OpenSSL look for it at each hash, in a table that all threads
/// share and that some versions read without a lock.
const EVP_MD* algorithm() {
  static const EVP_MD* const found = EVP_MD_fetch(nullptr, "SHA256", nullptr);
  require(found);
  return found;
}

Data emptyDigest() {
  return {std::string(32, '\0')};
}

unsigned char* writable(Data& data) {
  return reinterpret_cast<unsigned char*>(data.bytes.data());
}

}  // namespace

void Sha256::Free::operator()(evp_md_ctx_st* context) const {
  EVP_MD_CTX_free(context);
}

Sha256::Sha256() : context_(EVP_MD_CTX_new()) {
  require(context_ && EVP_DigestInit_ex(context_.get(), algorithm(), nullptr));
}

void Sha256::add(std::string_view bytes) {
  require(EVP_DigestUpdate(context_.get(), bytes.data(), bytes.size()));
}

Data Sha256::finish() {
  Data digest = emptyDigest();
  require(EVP_DigestFinal_ex(context_.get(), writable(digest), nullptr)
          && EVP_DigestInit_ex(context_.get(), nullptr, nullptr));
  return digest;
}

Data sha256(std::string_view bytes) {
  Data digest = emptyDigest();
  require(EVP_Digest(bytes.data(), bytes.size(), writable(digest), nullptr, algorithm(), nullptr));
  return digest;
}

Data hmacSha256(std::string_view key, std::string_view message) {
  Data code = emptyDigest();
  require(HMAC(algorithm(), key.data(), static_cast<int>(key.size()),
               reinterpret_cast<const unsigned char*>(message.data()), message.size(), writable(code),
               nullptr));
  return code;
}
