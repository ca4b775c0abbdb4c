#include "engine/KeptJson.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include <filesystem>

Json ReadKeptJson(std::string_view file)
{
    const auto text = Files::Read(file);
    std::string error;
    auto kept = text ? Json::TryParse(*text, &error) : std::nullopt;
    if (text && !kept) {
        Log::ErrorOnce("[Files] " + std::string(file) + " can't be read and is put aside: " + error);
        std::error_code failure;
        std::filesystem::rename(Files::Path(file), Files::Path(file) + ".broken", failure); // also on a full disk
    }
    return kept ? std::move(*kept) : Json();
}
