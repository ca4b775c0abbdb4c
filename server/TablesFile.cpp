#include "server/TablesFile.h"
#include "engine/Content.h"
#include <filesystem>
#include <fstream>
#include <iterator>

using namespace GameServer;

static std::filesystem::path Find()
{
    std::error_code error;
    for (const auto& file : std::filesystem::directory_iterator(Content::Path("download"), error))
        if (file.path().filename().string().starts_with("data"))
            return file.path();
    return {};
}

std::string TablesFile::Name() { return Find().filename(); }

std::optional<std::string> TablesFile::Read(std::string_view name)
{
    const auto path = Find();
    std::ifstream file(path, std::ios::binary);
    if (path.filename() != name || !file)
        return std::nullopt;
    return std::string{ std::istreambuf_iterator<char>(file), {} };
}
