#include "network/OsCrypto.h"
#include "engine/Settings.h"
#include <memory>
#include <openssl/evp.h>
#include <stdexcept>

namespace {
const std::string& LocalKey()
{
    static const std::string localKey = Setting("QUORVANE_REQUEST_KEY", "QbTuVhGzRyLcFeNxWmJkPdSoHgZtUaEv");
    return localKey;
}

std::string RunCipher(bool isEnciphering, std::string_view input, std::string_view key, const Ostrelle::OsCrypto::Vector& iv)
{
    if (key.empty())
        key = LocalKey();
    const EVP_CIPHER* cipher = key.size() == 32 ? EVP_aes_256_cbc() : key.size() == 24 ? EVP_aes_192_cbc() : key.size() == 16 ? EVP_aes_128_cbc() : nullptr;
    if (!cipher)
        throw std::invalid_argument("a key has 16, 24 or 32 bytes");
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(), &EVP_CIPHER_CTX_free);
    const auto bytes = [](std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); };
    std::string output(input.size() + 16, '\0');
    auto* out = reinterpret_cast<unsigned char*>(output.data());
    int length = 0, rest = 0;
    if (!EVP_CipherInit_ex(context.get(), cipher, nullptr, bytes(key), iv.data(), isEnciphering)
        || !EVP_CipherUpdate(context.get(), out, &length, bytes(input), static_cast<int>(input.size()))
        || !EVP_CipherFinal_ex(context.get(), out + length, &rest))
        throw std::runtime_error("the text was not enciphered with this key");
    output.resize(static_cast<std::size_t>(length + rest));
    return output;
}

std::string ToBase64(std::string_view bytes)
{
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0'); // one more for the end mark
    text.resize(static_cast<std::size_t>(EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()),
        reinterpret_cast<const unsigned char*>(bytes.data()), static_cast<int>(bytes.size()))));
    return text;
}

std::string FromBase64(std::string_view text)
{
    std::string bytes(text.size() / 4 * 3, '\0');
    const int length = EVP_DecodeBlock(reinterpret_cast<unsigned char*>(bytes.data()), reinterpret_cast<const unsigned char*>(text.data()), static_cast<int>(text.size()));
    if (text.size() % 4 || length < 0)
        throw std::runtime_error("this is no Base64 text");
    const std::size_t padding = text.ends_with("==") ? 2 : text.ends_with("=") ? 1 : 0;
    bytes.resize(static_cast<std::size_t>(length) - padding);
    return bytes;
}
}

namespace Ostrelle {
std::string OsCrypto::Encrypt(std::string_view data, std::string_view key, const Vector& iv) { return RunCipher(true, data, key, iv); }
std::string OsCrypto::DecryptBytes(std::string_view encrypted, std::string_view key, const Vector& iv) { return RunCipher(false, encrypted, key, iv); }

std::string OsCrypto::EncryptData(std::string_view dataText) { return ToBase64(Encrypt(dataText)); }
std::string OsCrypto::DecryptData(std::string_view base64Encrypted) { return DecryptBytes(FromBase64(base64Encrypted)); }
std::string OsCrypto::DecryptDataUseKey(std::string_view base64Encrypted, std::string_view key) { return DecryptBytes(FromBase64(base64Encrypted), key); }
}
