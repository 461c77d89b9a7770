/*
 * Signs and verifies files with Ed25519 and hashes passwords with Argon2id, both through
 * libsodium. Keys, salts and hashes travel as hexadecimal text, which FromDigits and Digits turn
 * into bytes and back. Each public function that calls libsodium first makes sure that sodium_init
 * has succeeded, directly or by way of KeyPair. Failures come back as false, an empty string or no
 * value.
 */
#include "platform/trust.h"

#include <sodium.h>

#include <cstdint>
#include <vector>

#include "platform/files.h"

namespace platform {
namespace {

using Bytes = std::vector<unsigned char>;

constexpr int64_t kLargestUpdate = 1 << 28;  // bytes; the check needs the whole file in memory

// No key of the unit types ":", so no plain password looks like this.
const std::string kMark = "argon2id:";
// Part of the stored format: with another size, CheckPassword would refuse the hashes stored so
// far.
constexpr size_t kHashBytes = 32;

bool ReadAll(const std::string& path, int64_t most, Bytes& bytes) {
  const int64_t length = Length(path);  // opening alone would create a missing file
  Binary file;
  // The limit is tested before the buffer is sized, so an oversized file costs no memory.
  if (length < 0 || length > most || !file.Open(path)) return false;
  bytes.resize(length);
  return file.Read(1, bytes.data(), bytes.size()) == bytes.size();
}

// False unless the digits give exactly size bytes.
bool FromDigits(const std::string& digits, size_t size, Bytes& bytes) {
  bytes.resize(size);
  size_t got = 0;
  // With no characters to ignore and no end pointer, sodium_hex2bin fails on anything but digits.
  // It takes both cases.
  return digits.size() == 2 * size &&
         sodium_hex2bin(bytes.data(), size, digits.data(), digits.size(), nullptr, &got, nullptr) == 0 && got == size;
}

std::string Digits(const Bytes& bytes) {
  // sodium_bin2hex also writes a closing zero, so 32 bytes need 65 characters, of which 64 remain.
  std::string digits(2 * bytes.size() + 1, '\0');
  sodium_bin2hex(digits.data(), digits.size(), bytes.data(), bytes.size());
  digits.pop_back();
  return digits;
}

bool KeyPair(const std::string& secretKey, Bytes& publicPart, Bytes& secretPart) {
  Bytes seed;
  publicPart.resize(crypto_sign_PUBLICKEYBYTES);
  secretPart.resize(crypto_sign_SECRETKEYBYTES);
  // The secret key in text form is just the seed, from which the same pair arises each time.
  // sodium_init gives 1 when it has run before, hence the test for >= 0.
  return sodium_init() >= 0 && FromDigits(secretKey, crypto_sign_SEEDBYTES, seed) &&
         crypto_sign_seed_keypair(publicPart.data(), secretPart.data(), seed.data()) == 0;
}

bool Hash(const std::string& text, const Bytes& salt, Bytes& hash) {
  hash.resize(kHashBytes);
  // The limits and the algorithm are not stored with the hash, so changing them makes existing
  // hashes fail. The salt must have crypto_pwhash_SALTBYTES bytes, as libsodium takes no length
  // for it.
  return crypto_pwhash(hash.data(), hash.size(), text.data(), text.size(), salt.data(),
                       crypto_pwhash_OPSLIMIT_INTERACTIVE, crypto_pwhash_MEMLIMIT_INTERACTIVE,
                       crypto_pwhash_ALG_ARGON2ID13) == 0;
}

}  // namespace

std::optional<std::string> Signed(const std::string& path, const std::string& publicKey) {
  Bytes key, signature, content;
  // The order matters: libsodium has to be ready first, and the key and signature need their exact
  // sizes before the verification reads them through bare pointers. ReadAll only sets an upper
  // limit, so a short signature is caught by the size test.
  const bool sound = sodium_init() >= 0 && FromDigits(publicKey, crypto_sign_PUBLICKEYBYTES, key) &&
                     ReadAll(path + ".sig", crypto_sign_BYTES, signature) && signature.size() == crypto_sign_BYTES &&
                     ReadAll(path, kLargestUpdate, content) &&
                     crypto_sign_verify_detached(signature.data(), content.data(), content.size(), key.data()) == 0;
  if (!sound) return {};
  // Made from the buffer that was verified, without reading the file again.
  return std::string(content.begin(), content.end());
}

std::string NewSecretKey() {
  if (sodium_init() < 0) return "";
  Bytes seed(crypto_sign_SEEDBYTES);
  randombytes_buf(seed.data(), seed.size());
  return Digits(seed);
}

std::string PublicKey(const std::string& secretKey) {
  Bytes publicPart, secretPart;
  return KeyPair(secretKey, publicPart, secretPart) ? Digits(publicPart) : "";
}

bool Sign(const std::string& path, const std::string& secretKey) {
  Bytes publicPart, secretPart, content, signature(crypto_sign_BYTES);
  if (!KeyPair(secretKey, publicPart, secretPart) || !ReadAll(path, kLargestUpdate, content)) return false;
  crypto_sign_detached(signature.data(), nullptr, content.data(), content.size(), secretPart.data());
  Binary file;
  // Signed accepts exactly 64 bytes, so the length is set in case a longer file stood there.
  return file.Open(path + ".sig") && file.Write(1, signature.data(), signature.size()) &&
         file.SetLength(crypto_sign_BYTES);
}

std::string HashPassword(const std::string& text) {
  if (sodium_init() < 0) return "";
  Bytes salt(crypto_pwhash_SALTBYTES), hash;
  randombytes_buf(salt.data(), salt.size());
  // The salt is new each time, so equal passwords give different texts. Behind the mark stand 32
  // digits of salt and 64 of hash.
  return Hash(text, salt, hash) ? kMark + Digits(salt) + Digits(hash) : "";
}

bool IsHash(const std::string& stored) {
  return stored.starts_with(kMark);
}

bool CheckPassword(const std::string& text, const std::string& stored) {
  Bytes known, hash;
  if (sodium_init() < 0 || !IsHash(stored)) return false;
  // IsHash looks at the mark alone; a cut, lengthened or otherwise malformed rest is refused here.
  if (!FromDigits(stored.substr(kMark.size()), crypto_pwhash_SALTBYTES + kHashBytes, known)) return false;
  const Bytes salt(known.begin(), known.begin() + crypto_pwhash_SALTBYTES);
  // sodium_memcmp takes the same time wherever the first difference lies, unlike memcmp.
  return Hash(text, salt, hash) && sodium_memcmp(hash.data(), known.data() + salt.size(), kHashBytes) == 0;
}

}  // namespace platform
