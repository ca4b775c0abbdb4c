#include "engine/Crypto.h"
#include "engine/Guid.h"
#include "engine/Zip.h"
#include <doctest/doctest.h>

TEST_CASE("Bytes are enciphered as the standard says, and wrong ones give nothing")
{
    // The examples of NIST SP 800-38A, F.2, without their padding.
    const std::string vector = *Crypto::FromBase64("AAECAwQFBgcICQoLDA0ODw=="), plain = *Crypto::FromBase64("a8G+4i5An5bpPX4Rc5MXKg==");
    struct {
        const char *key, *enciphered;
    } cases[] = {
        { "K34VFiiu0qar9xWICc9PPA==", "7649abac8119b246cee98e9b12e9197d" },
        { "jnOw99oOZFLIEPMrgJB55WL46tJSLGt7", "4f021db243bc633d7178183a9fa071e8" },
        { "YD3rEBXKcb4rc67whX13gR81LAc7YQjXLZgQowkU3/Q=", "f58c4c04d6e5f1ba779eabfb5f7bfbd6" },
    };
    for (const auto& [base64Key, enciphered] : cases) {
        CAPTURE(enciphered);
        const std::string key = *Crypto::FromBase64(base64Key);
        const auto text = Crypto::Encipher(plain, key, vector);
        REQUIRE(text);
        CHECK(Crypto::ToHex(text->substr(0, 16)) == enciphered);
        CHECK(Crypto::Decipher(*text, key, vector) == plain);
        CHECK_FALSE(Crypto::Decipher(text->substr(1), key, vector));
        CHECK_FALSE(Crypto::Decipher("", key, vector));
        CHECK_FALSE(Crypto::Encipher(plain, key.substr(1), vector));
        CHECK_FALSE(Crypto::Encipher(plain, key, vector.substr(1)));
    }
}

TEST_CASE("Base64 takes nothing but Base64")
{
    const std::string bytes("\0\xFF\x10 any", 7);
    for (std::size_t length = 0; length <= bytes.size(); length++)
        CHECK(Crypto::FromBase64(Crypto::ToBase64(bytes.substr(0, length))) == bytes.substr(0, length));
    for (const char* text : { "QQ=", "QQ", "====", "Q===", "Q=Q=", "QQ==QQ==", "QU\nJ", "    ", "QU-_" }) {
        CAPTURE(text);
        CHECK_FALSE(Crypto::FromBase64(text));
    }
}

TEST_CASE("Hashes and ids have their usual look")
{
    CHECK(Crypto::ToHex(Crypto::Sha256("abc")) == "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
    CHECK(NewGuid().size() == 32);
    CHECK(NewGuid() != NewGuid());
    const std::string id = NewGuidWithHyphens();
    CHECK((id.size() == 36 && id[8] == '-' && id[13] == '-' && id[14] == '4' && id[18] == '-' && id[23] == '-'));
}

TEST_CASE("An archive keeps its files and their order; a damaged one gives nothing")
{
    const std::vector<Zip::Entry> entries{ { "b/한글.json", std::string(100'000, 'x') }, { "a.json", "" }, { "b/한글2.json", std::string("\0\xEF", 2) } };
    const std::string archive = Zip::Write(entries);
    CHECK(archive.size() < 1000);
    CHECK(archive == Zip::Write(entries));
    const auto read = Zip::Read(archive);
    REQUIRE(read);
    REQUIRE(read->size() == 3);
    for (std::size_t i = 0; i < 3; i++)
        CHECK(((*read)[i].name == entries[i].name && (*read)[i].bytes == entries[i].bytes));

    for (std::size_t place = 0; place < archive.size(); place++) {
        std::string damaged = archive;
        damaged[place] ^= 0x15;
        CAPTURE(place);
        const auto found = Zip::Read(damaged);
        CHECK((!found || found->empty() || found->front().bytes == entries.front().bytes));
        CHECK_FALSE(Zip::Read(archive.substr(0, place)));
    }
    CHECK_FALSE(Zip::Read("no archive"));
}
