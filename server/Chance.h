#pragma once
#include <random>

namespace GameServer {

// What the server draws. Nobody can foretell it.
inline std::mt19937_64& Chance()
{
    static std::mt19937_64 chance{ std::random_device{}() };
    return chance;
}

// The place of one of these shares.
template<class Shares>
std::size_t Draw(const Shares& shares)
{
    return std::discrete_distribution<std::size_t>(std::begin(shares), std::end(shares))(Chance());
}

}
