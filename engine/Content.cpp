#include "engine/Content.h"
#include "engine/Context.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include <filesystem>
#include <fstream>
#include <sstream>
#include <unordered_map>

namespace {
struct ContentState {
    std::unordered_map<std::string, std::string> replaced;
};

// Beside the program or in one of the folders above it; a build folder lies inside the project.
std::filesystem::path FindFolder(const char* name)
{
    std::error_code error;
    for (auto at = std::filesystem::read_symlink("/proc/self/exe", error).parent_path(); at.has_relative_path(); at = at.parent_path())
        if (std::filesystem::is_directory(at / name, error))
            return at / name;
    return name;
}
}

std::string Content::Path(std::string_view file)
{
    static const std::filesystem::path written = FindFolder("content"), made = FindFolder("made");
    std::error_code error;
    const std::filesystem::path result = made / file;
    return std::filesystem::exists(result, error) ? result : written / file;
}

static const std::string* Replaced(std::string_view file)
{
    const auto& replaced = State<ContentState>().replaced;
    const auto found = replaced.find(std::string(file));
    return found == replaced.end() ? nullptr : &found->second;
}

std::unique_ptr<std::istream> Content::Open(std::string_view file)
{
    if (const std::string* text = Replaced(file))
        return std::make_unique<std::istringstream>(*text);
    auto opened = std::make_unique<std::ifstream>(Path(file), std::ios::binary);
    return *opened ? std::move(opened) : nullptr;
}

std::optional<std::string> Content::ReadText(std::string_view file)
{
    if (const std::string* text = Replaced(file))
        return *text;
    const std::filesystem::path path = Path(file);
    std::error_code missing;
    const std::uintmax_t size = std::filesystem::file_size(path, missing);
    if (missing)
        return std::nullopt;
    std::string text(size, '\0');
    if (!std::ifstream(path, std::ios::binary).read(text.data(), static_cast<std::streamsize>(size)))
        return std::nullopt;
    return text;
}

void Content::Replace(std::string_view file, std::string text) { State<ContentState>().replaced.insert_or_assign(std::string(file), std::move(text)); }

Json Content::ReadJson(std::string_view file)
{
    const auto text = ReadText(file);
    std::string error = "there is no such file";
    const auto json = text ? Json::TryParse(*text, &error) : std::nullopt;
    if (json && json->IsObject())
        return *json;
    Log::ErrorOnce("[Content] " + std::string(file) + ": " + (json ? "it holds no object" : error));
    return {};
}
