#pragma once
#include <array>
#include <string>
#include <string_view>

// The cipher of all requests, of their replies and of the downloaded tables: AES in CBC mode with PKCS#7 padding. Client and
// server must have the same key (QUORVANE_REQUEST_KEY). What cannot be deciphered throws.
namespace Ostrelle::OsCrypto {
using Vector = std::array<unsigned char, 16>;
inline constexpr Vector Kv{};

void CheckKey(); // throws when the setting is no key: as a program starts, before it says the same of each request

// A text and the Base64 in which it travels.
std::string EncryptData(std::string_view dataText);
std::string DecryptData(std::string_view base64Encrypted);
// Bytes that were enciphered with another key, one of 16, 24 or 32 bytes.
std::string DecryptDataUseKey(std::string_view base64Encrypted, std::string_view key);

// Without Base64. An empty key stands for the usual one.
std::string Encrypt(std::string_view data, std::string_view key = {}, const Vector& iv = Kv);
std::string DecryptBytes(std::string_view encrypted, std::string_view key = {}, const Vector& iv = Kv);
}
