/*
 * Compares encryption and decryption with fixed ciphertexts in both directions, then expects an
 * exception for damaged input and for other keys.
 */
#include "network/OsCrypto.h"
#include <doctest/doctest.h>

using namespace Ostrelle;

TEST_CASE("Enciphered texts are those that the game's servers expect")
{
    // Made with another program: openssl enc -aes-256-cbc -base64.
    struct {
        const char *text, *enciphered;
    } cases[] = {
        { "", "MDzlIlwfZKQkEux30mWkwQ==" },
        { R"({"os":0})", "uXbKhAKcmhOUBoxDskGsEg==" },
        { "검은 비 \xF0\x9F\x8C\xA7", "VlH+qEGYslXsDPO0NRd5TA==" },
    };
    for (const auto& [text, enciphered] : cases) {
        CAPTURE(text);
        CHECK(OsCrypto::EncryptData(text) == enciphered);
        CHECK(OsCrypto::DecryptData(enciphered) == text);
    }
}

TEST_CASE("What cannot be deciphered is an error, never a wrong text")
{
    const std::string good = OsCrypto::EncryptData("a save of many rows");
    // In order: first character lost, last four lost, first one replaced by a sign outside Base64,
    // and a word that is valid Base64 but gives 3 bytes, less than an AES block of 16.
    for (const std::string& broken : { good.substr(1), good.substr(0, good.size() - 4), "?" + good.substr(1), std::string("null") }) {
        CAPTURE(broken);
        CHECK_THROWS(OsCrypto::DecryptData(broken));
    }
    // This key has the 32 bytes that AES-256 takes, so its length can't be the reason for the
    // refusal.
    CHECK_THROWS(OsCrypto::DecryptDataUseKey(good, "0123456789abcdef0123456789abcdef"));
    CHECK_THROWS(OsCrypto::DecryptDataUseKey(good, "a key of another length"));
}
