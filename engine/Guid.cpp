#include "engine/Guid.h"
#include "engine/Crypto.h"
#include <random>

std::string NewGuid()
{
    std::random_device chance; // never the seeded source: two runs must not share their ids
    std::string bytes;
    while (bytes.size() < 16)
        bytes += static_cast<char>(chance());
    bytes[6] = static_cast<char>((bytes[6] & 0x0F) | 0x40); // marks it as a random one
    bytes[8] = static_cast<char>((bytes[8] & 0x3F) | 0x80);
    return Crypto::ToHex(bytes);
}

std::string NewGuidWithHyphens()
{
    std::string id = NewGuid();
    for (const int place : { 20, 16, 12, 8 })
        id.insert(place, "-");
    return id;
}
