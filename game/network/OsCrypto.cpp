#include "network/OsCrypto.h"
#include "engine/Crypto.h"
#include "engine/Settings.h"
#include <stdexcept>

namespace {
std::string_view KeyOr(std::string_view key)
{
    static const std::string localKey = Setting("QUORVANE_REQUEST_KEY", "QbTuVhGzRyLcFeNxWmJkPdSoHgZtUaEv");
    return key.empty() ? localKey : key;
}
std::string_view Bytes(const Ostrelle::OsCrypto::Vector& iv) { return { reinterpret_cast<const char*>(iv.data()), iv.size() }; }

std::string OrThrow(std::optional<std::string> result, const char* error)
{
    if (!result)
        throw std::runtime_error(error);
    return *std::move(result);
}
std::string FromBase64(std::string_view text) { return OrThrow(Crypto::FromBase64(text), "this is no Base64 text"); }
}

namespace Ostrelle {
void OsCrypto::CheckKey()
{
    if (!Crypto::Encipher("", KeyOr({}), Bytes(Kv)))
        throw std::runtime_error("QUORVANE_REQUEST_KEY needs 16, 24 or 32 bytes");
}

std::string OsCrypto::Encrypt(std::string_view data, std::string_view key, const Vector& iv)
{
    return OrThrow(Crypto::Encipher(data, KeyOr(key), Bytes(iv)), "a key has 16, 24 or 32 bytes");
}
std::string OsCrypto::DecryptBytes(std::string_view encrypted, std::string_view key, const Vector& iv)
{
    return OrThrow(Crypto::Decipher(encrypted, KeyOr(key), Bytes(iv)), "the text was not enciphered with this key");
}

std::string OsCrypto::EncryptData(std::string_view dataText) { return Crypto::ToBase64(Encrypt(dataText)); }
std::string OsCrypto::DecryptData(std::string_view base64Encrypted) { return DecryptBytes(FromBase64(base64Encrypted)); }
std::string OsCrypto::DecryptDataUseKey(std::string_view base64Encrypted, std::string_view key) { return DecryptBytes(FromBase64(base64Encrypted), key); }
}
