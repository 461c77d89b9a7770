// Signed updates and stored passwords.
#pragma once

#include <optional>
#include <string>

namespace platform {

// The bytes of path, when path + ".sig" holds their Ed25519 signature (64 raw bytes) for publicKey (64 hexadecimal
// digits). Anything missing or malformed gives none. Use these bytes: the file may hold others by now.
std::optional<std::string> Signed(const std::string& path, const std::string& publicKey);

// The other side of it, for the signing tool. Keys are 64 hexadecimal digits.
std::string NewSecretKey();
std::string PublicKey(const std::string& secretKey);               // "" for a malformed key
bool Sign(const std::string& path, const std::string& secretKey);  // writes path + ".sig"

// A fixed mark, salt and hash, with no upper-case letter: the reader of the settings lowers every line.
// Making or checking one takes about 0.1 s. "" when the system gives no memory for it.
std::string HashPassword(const std::string& text);
bool IsHash(const std::string& stored);  // false: a plain password from an older file
bool CheckPassword(const std::string& text, const std::string& stored);

}  // namespace platform
