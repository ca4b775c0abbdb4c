#pragma once
#include <optional>
#include <string>
#include <string_view>

// Ciphers and hashes. All take and give plain bytes; wrong input gives nothing.
namespace Crypto {
// AES in CBC mode with PKCS#7 padding: a key of 16, 24 or 32 bytes and a vector of 16.
std::optional<std::string> Encipher(std::string_view bytes, std::string_view key, std::string_view vector);
// Nothing as well when the text was made with another key, as far as its padding tells.
std::optional<std::string> Decipher(std::string_view bytes, std::string_view key, std::string_view vector);

std::string ToBase64(std::string_view bytes); // without line breaks
std::optional<std::string> FromBase64(std::string_view text);

std::string Sha256(std::string_view bytes);
std::string ToHex(std::string_view bytes); // small letters
}
