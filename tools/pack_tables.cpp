#include "engine/Crypto.h"
#include "engine/Settings.h"
#include "engine/Zip.h"
#include "network/OsCrypto.h"
#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iterator>

// Packs the tables as players download them.
//
//     pack_tables TABLES FOLDER     the tables as TABLES/NAME.json; FOLDER is left with one file, the new one
//
// The client takes the key from the file's name: 32 characters after the first four. It downloads again when the checksum
// differs from the one it knows. The name changes with every change of a table, so it serves as the checksum, too.
namespace fs = std::filesystem;

int main(int count, char** arguments)
{
    if (count != 3) {
        std::fprintf(stderr, "usage: pack_tables TABLES FOLDER\n");
        return 2;
    }
    std::vector<Zip::Entry> tables;
    for (const auto& file : fs::directory_iterator(arguments[1]))
        if (std::ifstream stream(file.path(), std::ios::binary); file.path().extension() == ".json")
            tables.push_back({ file.path().filename(), { std::istreambuf_iterator<char>(stream), {} } });
    std::ranges::sort(tables, {}, &Zip::Entry::name);

    const std::string archive = Zip::Write(tables), hash = Crypto::ToHex(Crypto::Sha256(archive));
    const std::string key = Setting("QUORVANE_TABLES_KEY", hash.substr(0, 32));
    const auto& vector = Ostrelle::OsCrypto::Kv;
    const auto enciphered = Crypto::Encipher(archive, key, { reinterpret_cast<const char*>(vector.data()), vector.size() });
    if (key.size() != 32 || !enciphered) {
        std::fprintf(stderr, "QUORVANE_TABLES_KEY must have 32 characters\n");
        return 1;
    }

    const std::string name = "data" + key + "-" + hash.substr(32) + ".txt";
    fs::create_directories(arguments[2]);
    for (const auto& file : fs::directory_iterator(arguments[2]))
        if (file.path().filename().string().starts_with("data"))
            fs::remove(file.path());
    std::ofstream(fs::path(arguments[2]) / name, std::ios::binary) << Crypto::ToBase64(*enciphered);
    std::printf("%s: %zu tables\n", name.c_str(), tables.size());
}
