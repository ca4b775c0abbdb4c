#include "engine/Crypto.h"
#include <algorithm>
#include <climits>
#include <memory>
#include <openssl/evp.h>

static const unsigned char* Bytes(std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); }
static unsigned char* Bytes(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }

static const EVP_CIPHER* CipherFor(std::size_t keyLength)
{
    switch (keyLength) {
    case 16: return EVP_aes_128_cbc();
    case 24: return EVP_aes_192_cbc();
    case 32: return EVP_aes_256_cbc();
    default: return nullptr;
    }
}

static std::optional<std::string> RunCipher(bool isEnciphering, std::string_view input, std::string_view key, std::string_view vector)
{
    const EVP_CIPHER* cipher = CipherFor(key.size());
    if (!cipher || vector.size() != 16 || input.size() > INT_MAX - 16)
        return std::nullopt;
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(), &EVP_CIPHER_CTX_free);
    std::string output(input.size() + 16, '\0');
    int length = 0, rest = 0;
    if (!EVP_CipherInit_ex(context.get(), cipher, nullptr, Bytes(key), Bytes(vector), isEnciphering)
        || !EVP_CipherUpdate(context.get(), Bytes(output), &length, Bytes(input), static_cast<int>(input.size()))
        || !EVP_CipherFinal_ex(context.get(), Bytes(output) + length, &rest))
        return std::nullopt;
    output.resize(static_cast<std::size_t>(length + rest));
    return output;
}

std::optional<std::string> Crypto::Encipher(std::string_view bytes, std::string_view key, std::string_view vector)
{
    return RunCipher(true, bytes, key, vector);
}
std::optional<std::string> Crypto::Decipher(std::string_view bytes, std::string_view key, std::string_view vector)
{
    return RunCipher(false, bytes, key, vector);
}

std::string Crypto::ToBase64(std::string_view bytes)
{
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0'); // one more for the end mark
    text.resize(static_cast<std::size_t>(EVP_EncodeBlock(Bytes(text), Bytes(bytes), static_cast<int>(bytes.size()))));
    return text;
}

std::optional<std::string> Crypto::FromBase64(std::string_view text)
{
    const std::size_t padding = text.ends_with("==") ? 2 : text.ends_with('=');
    const bool isInAlphabet = std::all_of(text.begin(), text.end() - static_cast<std::ptrdiff_t>(padding), [](char letter) {
        return (letter >= 'A' && letter <= 'Z') || (letter >= 'a' && letter <= 'z') || (letter >= '0' && letter <= '9') || letter == '+' || letter == '/';
    });
    if (text.size() % 4 || text.size() > INT_MAX || !isInAlphabet)
        return std::nullopt;
    std::string bytes(text.size() / 4 * 3, '\0');
    EVP_DecodeBlock(Bytes(bytes), Bytes(text), static_cast<int>(text.size()));
    bytes.resize(bytes.size() - padding);
    return bytes;
}

std::string Crypto::Sha256(std::string_view bytes)
{
    std::string hash(32, '\0');
    EVP_Digest(bytes.data(), bytes.size(), Bytes(hash), nullptr, EVP_sha256(), nullptr);
    return hash;
}

std::string Crypto::ToHex(std::string_view bytes)
{
    std::string text;
    for (const unsigned char byte : bytes)
        (text += "0123456789abcdef"[byte >> 4]) += "0123456789abcdef"[byte & 15];
    return text;
}
